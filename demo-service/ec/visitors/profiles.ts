/*
 * Serves a visitor's profile and changes the user name, password and avatar. The profile has its
 * own table, while user name, password hash and login phone belong to the account in users.
 * Signed-in handlers work on the caller's own records and ask for the current password before they
 * change the user name or password. The reset is the one route for guests and relies on an SMS
 * code instead.
 */
import {
  GENDERS,
  NICKNAME_PATTERN,
  NICKNAME_RULE,
  PASSWORD_PATTERN,
  PASSWORD_RULE,
  USERNAME_PATTERN,
  USERNAME_RULE,
  type ProfileWrite,
  type VisitorProfile,
} from '../../../src/core/records/ec/visitors'
import { checkUnique, setPassword } from '../../accounts/accountRules'
import { phone, smsCode, takeSmsCode } from '../../accounts/smsCodes'
import { hashPassword, users, type User } from '../../accounts/users'
import { guests, signedIn, type Area } from '../../core/access'
import type { Call } from '../../core/call'
import { deleteFile, saveFile } from '../../core/files'
import {
  untrimmedText,
  matching,
  mobile,
  oneOf,
  optional,
  withMessage,
  text,
  integer,
  type Fields,
} from '../../core/input'
import { refuse } from '../../core/refusal'
import { records } from '../../core/world'

interface Profile extends ProfileWrite {
  userId: number
  avatar: string
}

/**
 * Starting values of a new profile. The type leaves out userId, so whoever creates a profile has
 * to supply it.
 */
const EMPTY: Omit<Profile, 'userId'> = {
  nickname: '',
  realName: '',
  gender: 0,
  age: null,
  interests: '',
  phone: '',
  province: '',
  city: '',
  district: '',
  address: '',
  intro: '',
  avatar: '',
}

const profiles = records<Profile>('userId', () => [
  {
    ...EMPTY,
    userId: 9,
    nickname: '晴天出发',
    realName: '叶初晴',
    gender: 2,
    age: 34,
    interests: '自然风光、亲子、美食',
    phone: '13900010009',
    province: '浙江',
    city: '宁波市',
    district: '鄞州区东胜街道',
    address: '百丈东路 28 弄 6 号 402 室',
    intro: '周末带孩子去看海。',
  },
])

/**
 * Creates the profile on first use, so even a read can add a row. Callers change the returned
 * object in place, and the next call finds those changes.
 */
const ownProfile = ({ scope, user: { userId } }: Call): Profile =>
  profiles(scope).find(userId) ?? profiles(scope).add({ ...EMPTY, userId })

const profileView = (call: Call): VisitorProfile => ({
  ...ownProfile(call),
  username: call.user.username,
})

/**
 * The nickname is trimmed after its pattern has matched. The optional fields have a default for a
 * missing value, which is why save must not read fields that weren't sent.
 */
const profile: Fields<ProfileWrite> = {
  nickname: withMessage(
    NICKNAME_RULE,
    optional((...args) => matching(NICKNAME_PATTERN)(...args).trim(), ''),
  ),
  realName: optional(text(30), ''),
  gender: oneOf(GENDERS) as Fields<ProfileWrite>['gender'],
  age: withMessage('年龄需在 1~120 之间', optional(integer(1, 120), null)),
  interests: optional(text(100), ''),
  phone: withMessage('请填写正确的 11 位手机号', optional(mobile, '')),
  province: optional(text(20), ''),
  city: optional(text(20), ''),
  district: optional(text(60), ''),
  address: optional(text(200), ''),
  intro: optional(text(300), ''),
}

/** Fields that are left out keep their value: one screen sends only the nickname. */
function save(call: Call): VisitorProfile {
  // Without this filter, a request with only a nickname would set the other optional fields back
  // to '' or null. Names that the profile rules don't list are ignored, because the loop starts
  // from the rules and not from the input.
  const sent = Object.entries(profile).filter(([name]) => name in call.input)
  Object.assign(ownProfile(call), call.read(Object.fromEntries(sent)))
  return profileView(call)
}

async function changeAvatar(call: Call): Promise<VisitorProfile> {
  // The new picture is saved first. If that fails, the old file and its url are still in place.
  const { url } = await saveFile(call, ['picture'])
  const visitorProfile = ownProfile(call)
  if (visitorProfile.avatar) deleteFile(call, visitorProfile.avatar)
  visitorProfile.avatar = url
  return profileView(call)
}

/** The user's own account, if the password is right. */
function verifiedAccount({ scope, user }: Call, password: string, refusal: string): User {
  const account = users(scope).get(user.userId)
  // The stored value is a hash, so the typed password is hashed in the same way before the
  // comparison.
  return account.passwordHash === hashPassword(scope, password) ? account : refuse(refusal)
}

const newPassword = withMessage(PASSWORD_RULE, matching(PASSWORD_PATTERN))
/**
 * Spaces are kept, because a trimmed password would give another hash.
 */
const typedPassword = untrimmedText(1, 64)

function changeUsername(call: Call): { username: string } {
  const { username, password } = call.read({
    username: withMessage(USERNAME_RULE, matching(USERNAME_PATTERN)),
    password: withMessage('请输入当前密码', typedPassword),
  })
  // The password comes before the uniqueness check, so a caller with a wrong one isn't told
  // whether a name is taken.
  const account = verifiedAccount(call, password, '当前密码不正确')
  checkUnique(call.scope, { username }, account)
  account.username = username
  return { username }
}

function changePassword(call: Call): void {
  // An empty or overlong old password gets the same message as a wrong one.
  const fields = call.read({ oldPassword: withMessage('原密码不正确', typedPassword), newPassword })
  setPassword(call, verifiedAccount(call, fields.oldPassword, '原密码不正确'), fields.newPassword)
}

/** Finds the account by its own phone number, never by the contact number of a profile. */
function resetPassword(call: Call): void {
  const fields = call.read({ phone, smsCode, newPassword })
  // The code is taken before the lookup, so an unbound number is reported only after this step has
  // passed.
  takeSmsCode(call.scope, fields.phone, fields.smsCode)
  const [account] = users(call).where((one) => one.phone === fields.phone)
  setPassword(call, account ?? refuse('该手机号未绑定账号，可直接用短信验证码登录'), fields.newPassword)
}

export const profileArea: Area = {
  ...signedIn({
    'GET /api/v1/ec/profile/me': profileView,
    'PUT /api/v1/ec/profile/save': save,
    'POST /api/v1/ec/profile/avatar': changeAvatar,
    'PUT /api/v1/ec/profile/username': changeUsername,
    'PUT /api/v1/ec/profile/password': changePassword,
  }),
  ...guests({ 'POST /api/v1/ec/profile/password/reset': resetPassword }),
}
