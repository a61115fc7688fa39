/*
 * Sends the requests behind a visitor's own pages: coupons, membership, profile, favourites,
 * addresses and footprints, along with the office's calls for coupon templates, suggestions and
 * themes. The four objects hold no state, so after a change the caller uses the reply or loads the
 * list again. Many replies are `Partial` or may be null, which means that callers need fallbacks
 * for missing fields. Favourites and footprints are both written with a `VisitedItem` and can both
 * be filtered by `TargetType`.
 */
import { apiPath, ecHttp, type RequestOptions } from '@/core/http'
import { formOf } from '@/core/http/form'
import type { EcPage, EcPageQuery, Id } from '@/core/records/common'
import type { ThemeWrite, VisitorTheme } from '@/core/records/ec/appearance'
import type {
  Coupon,
  CouponItemLine,
  CouponPopupReply,
  CouponPreview,
  CouponsReceived,
  CouponSummary,
  UsableCoupons,
  UserCoupon,
} from '@/core/records/ec/coupons'
import type {
  AddressWrite,
  CheckinDay,
  CheckinMember,
  CheckinReply,
  DeliveryAddress,
  FavoriteItem,
  FootprintItem,
  ProfileWrite,
  SuggestionItem,
  SuggestionReply,
  SuggestionStatus,
  SuggestionType,
  SuggestionWrite,
  TargetType,
  VisitedItem,
  VisitorProfile,
} from '@/core/records/ec/visitors'

export const ecCouponApi = {
  categories: () => ecHttp.get<unknown>('/api/v1/ec/coupon/categories'),
  receivable: () => ecHttp.list<Coupon>('/api/v1/ec/coupon/receivable'),
  popup: () => ecHttp.get<Partial<CouponPopupReply>>('/api/v1/ec/coupon/popup'),
  // Takes the id of a template, while `preview` takes a `couponId`. The two are different keys and
  // travel in different places, body and path.
  receive: (templateId: Id) => ecHttp.post<unknown>('/api/v1/ec/coupon/receive', { templateId }),
  receiveAll: () => ecHttp.post<Partial<CouponsReceived>>('/api/v1/ec/coupon/receive-all'),
  mine: (status?: number) => ecHttp.get<UserCoupon[]>('/api/v1/ec/coupon/mine', { status }),
  mineSummary: () => ecHttp.get<CouponSummary>('/api/v1/ec/coupon/mine/summary'),
  // The lines are wrapped as `{ items }`, as in `preview`. Send the same lines to both calls, or
  // the preview may not match the coupons that were offered.
  usable: (items: CouponItemLine[]) =>
    ecHttp.post<Partial<UsableCoupons>>('/api/v1/ec/coupon/usable', { items }),
  preview: (couponId: Id, items: CouponItemLine[]) =>
    ecHttp.post<CouponPreview>(apiPath`/api/v1/ec/coupon/${couponId}/preview`, { items }),
  // The calls for templates and statistics reply with `unknown` and take open `object` queries and
  // bodies, so the compiler does not notice a misspelt field.
  templatePage: (query?: object) => ecHttp.get<unknown>('/api/v1/ec/coupon/template/page', query),
  templateDetail: (id: Id) => ecHttp.get<unknown>(apiPath`/api/v1/ec/coupon/template/${id}`),
  templateCreate: (body: object) => ecHttp.post<unknown>('/api/v1/ec/coupon/template', body),
  templateUpdate: (id: Id, body: object) =>
    ecHttp.put<unknown>(apiPath`/api/v1/ec/coupon/template/${id}`, body),
  templateRemove: (id: Id) => ecHttp.del<unknown>(apiPath`/api/v1/ec/coupon/template/${id}`),
  // `status` is the third argument's `params`, and the body is `undefined`.
  // `merchantTemplateStatus` follows the same form on the merchant path.
  templateStatus: (id: Id, status: number) =>
    ecHttp.put<unknown>(apiPath`/api/v1/ec/coupon/template/${id}/status`, undefined, { params: { status } }),
  statOverview: (query?: object) => ecHttp.get<unknown>('/api/v1/ec/coupon/stat/overview', query),
  statByCategory: (query?: object) => ecHttp.get<unknown>('/api/v1/ec/coupon/stat/by-category', query),
  statTemplate: (id: Id) => ecHttp.get<unknown>(apiPath`/api/v1/ec/coupon/stat/template/${id}`),
  // The merchant calls mirror the template calls above under `/ec/merchant/coupon`. They have no
  // detail and no remove call.
  merchantTemplatePage: (query?: object) =>
    ecHttp.get<unknown>('/api/v1/ec/merchant/coupon/template/page', query),
  merchantTemplateCreate: (body: object) => ecHttp.post<unknown>('/api/v1/ec/merchant/coupon/template', body),
  merchantTemplateUpdate: (id: Id, body: object) =>
    ecHttp.put<unknown>(apiPath`/api/v1/ec/merchant/coupon/template/${id}`, body),
  merchantTemplateStatus: (id: Id, status: number) =>
    ecHttp.put<unknown>(apiPath`/api/v1/ec/merchant/coupon/template/${id}/status`, undefined, {
      params: { status },
    }),
  merchantStat: () => ecHttp.get<unknown>('/api/v1/ec/merchant/coupon/stat'),
}

export const ecMemberApi = {
  account: () => ecHttp.get<Partial<CheckinMember> | null>('/api/v1/ec/member/account'),
  // Sends no body, so the server has to know the member and the day by itself. The reply may be
  // null or incomplete.
  checkin: () => ecHttp.post<Partial<CheckinReply> | null>('/api/v1/ec/member/checkin'),
  // Null is possible in place of the array, so use an empty array as a fallback before looping.
  checkinRecent: () => ecHttp.get<CheckinDay[] | null>('/api/v1/ec/member/checkin/recent'),
  submitSuggestion: (body: SuggestionWrite) => ecHttp.post<unknown>('/api/v1/ec/member/suggestion', body),
  mySuggestions: (type?: SuggestionType) =>
    ecHttp.list<SuggestionItem>('/api/v1/ec/member/suggestion/my', { type }),
  // The office's list over a page, with paging values and two optional filters. `mySuggestions`
  // takes only the type and is not paged.
  suggestionPage: (query: EcPageQuery & { type?: SuggestionType; status?: SuggestionStatus }) =>
    ecHttp.get<EcPage<SuggestionItem> | null>('/api/v1/ec/member/suggestion/page', query),
  replySuggestion: (suggestionId: Id, body: SuggestionReply) =>
    ecHttp.put<unknown>(apiPath`/api/v1/ec/member/suggestion/${suggestionId}/reply`, body),
}

export const ecProfileApi = {
  me: () => ecHttp.get<Partial<VisitorProfile> | null>('/api/v1/ec/profile/me'),
  /** Fields that are left out stay unchanged. */
  save: (body: Partial<ProfileWrite>) =>
    ecHttp.put<Partial<VisitorProfile> | null>('/api/v1/ec/profile/save', body),
  // The file goes through `formOf`, as a JSON body would lose its content. The reply has the type
  // of `me` and `save`, so the caller can refresh its profile from any of the three, after a check
  // for null.
  uploadAvatar: (file: File) =>
    ecHttp.post<Partial<VisitorProfile> | null>('/api/v1/ec/profile/avatar', formOf({ file })),
  // The current password goes along with the new name. The reply may be null, so do not count on
  // reading the name back from it.
  changeUsername: (username: string, password: string) =>
    ecHttp.put<{ username?: string } | null>('/api/v1/ec/profile/username', { username, password }),
  changePassword: (oldPassword: string, newPassword: string) =>
    ecHttp.put<unknown>('/api/v1/ec/profile/password', { oldPassword, newPassword }),
  // Relies on a phone number and an SMS code, where `changePassword` relies on the old password.
  // Nothing here asks for the code to be sent, so the caller must have it already.
  resetPassword: (phone: string, smsCode: string, newPassword: string) =>
    ecHttp.post<unknown>('/api/v1/ec/profile/password/reset', { phone, smsCode, newPassword }),
}

export const ecVisitorApi = {
  themes: () => ecHttp.list<VisitorTheme>('/api/v1/ec/theme/list'),
  // Expects an object such as `{ id }`, not a bare id like `removeTheme`.
  applyTheme: (body: { id: Id }) => ecHttp.put<unknown>('/api/v1/ec/theme/apply', body),
  createTheme: (body: ThemeWrite) => ecHttp.post<unknown>('/api/v1/ec/theme', body),
  updateTheme: (id: Id, body: ThemeWrite) => ecHttp.put<unknown>(apiPath`/api/v1/ec/theme/${id}`, body),
  removeTheme: (id: Id) => ecHttp.del<unknown>(apiPath`/api/v1/ec/theme/${id}`),
  // `Pick` lets the caller set only `isBackground`; any other request option in the literal does
  // not compile.
  favorites: (targetType?: TargetType, options?: Pick<RequestOptions, 'isBackground'>) =>
    ecHttp.list<FavoriteItem>('/api/v1/ec/favorite/list', { targetType }, options),
  addFavorite: (body: VisitedItem) => ecHttp.post<unknown>('/api/v1/ec/favorite', body),
  // A favourite is removed by its target, the pair of type and id, not by an id of the favourite
  // itself. Both parts are needed, since an id alone does not say what kind of thing it belongs
  // to.
  removeFavorite: (targetType: string, targetId: Id) =>
    ecHttp.del<unknown>('/api/v1/ec/favorite', { targetType, targetId }),
  addresses: () => ecHttp.list<DeliveryAddress>('/api/v1/ec/address'),
  createAddress: (body: AddressWrite) => ecHttp.post<unknown>('/api/v1/ec/address', body),
  updateAddress: (addressId: Id, body: AddressWrite) =>
    ecHttp.put<unknown>(apiPath`/api/v1/ec/address/${addressId}`, body),
  removeAddress: (addressId: Id) => ecHttp.del<unknown>(apiPath`/api/v1/ec/address/${addressId}`),
  // The address in the path is the whole message; the PUT has no body.
  setDefaultAddress: (addressId: Id) => ecHttp.put<unknown>(apiPath`/api/v1/ec/address/${addressId}/default`),
  // Uses a different path from `me` in `ecProfileApi` and returns `unknown`, so the result must be
  // narrowed before it can serve as a `VisitorProfile`.
  profile: () => ecHttp.get<unknown>('/api/v1/ec/visitor/profile'),
  updateProfile: (body: object) => ecHttp.put<unknown>('/api/v1/ec/visitor/profile', body),
  footprintList: (targetType?: TargetType) =>
    ecHttp.list<FootprintItem>('/api/v1/ec/footprint/list', { targetType }),
  // Marked as a background request on each call, whereas `favorites` leaves that choice to its
  // caller.
  recordFootprint: (body: VisitedItem) =>
    ecHttp.post<unknown>('/api/v1/ec/footprint', body, { isBackground: true }),
  // With no argument nothing narrows the request to one type. Pass a `targetType` when only that
  // kind is to be cleared.
  clearFootprint: (targetType?: TargetType) => ecHttp.del<unknown>('/api/v1/ec/footprint', { targetType }),
}
