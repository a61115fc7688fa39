/*
 * Describes the lists of self-drive routes and activities in one common shape, and saves a record
 * of either through the same form logic. With a row, `useDriveForm` reads the record again from
 * its list and sends the changes along with the fields the form doesn't show. Without one, it
 * creates a record and uses `isLike` to find it in the list if it isn't clear whether the request
 * succeeded. Callers get the form, `save` and `unsure`, and see the success message only when the
 * save is done.
 */
import { ecDriveApi } from '@/core/api/ec/drive'
import type { Id } from '@/core/records/common'
import type { DriveActivity, DriveActivityWrite, DriveRoute, DriveRouteWrite } from '@/core/records/ec/drive'
import type { Done } from '@/core/ui/FormDialog.vue'
import { message } from '@/core/ui/message'
import type { StatusTable } from '@/core/ui/statusTable'
import { useFreshForm } from '@/core/use/freshForm'
import { useOnce } from '@/core/use/once'

export const ROUTE_STATUS = {
  1: { text: '上架', type: 'success' },
  0: { text: '下架', type: 'info' },
} as const satisfies StatusTable

/** A list of self-drive records, and the form that makes and changes them. */
interface Kept<Row, Form> {
  formOf: (row?: Row) => Form
  list: () => Promise<Row[]>
  /**
   * A new record has no id that the form knows, so it has to be recognised by what was typed.
   */
  isLike: (row: Row, form: Form) => boolean
  /**
   * The body has an `id` when a record is changed and none when it is created.
   */
  save: (body: Form & { id?: Id }) => Promise<unknown>
}

export const driveRoutes: Kept<DriveRoute, Required<DriveRouteWrite>> = {
  // Defaults apply only to missing values: a delisted route keeps its status 0, while a new one
  // starts with 1.
  formOf: (route) => ({
    routeName: route?.routeName ?? '',
    routeCode: route?.routeCode ?? '',
    startCity: route?.startCity ?? '',
    endCity: route?.endCity ?? '',
    totalKm: route?.totalKm ?? 0,
    driveHours: route?.driveHours ?? 0,
    bestSeason: route?.bestSeason ?? '',
    difficulty: route?.difficulty ?? 'EASY',
    coverImage: route?.coverImage ?? '',
    summary: route?.summary ?? '',
    content: route?.content ?? '',
    merchantName: route?.merchantName ?? '',
    contactPhone: route?.contactPhone ?? '',
    address: route?.address ?? '',
    sortOrder: route?.sortOrder ?? 0,
    status: route?.status ?? 1,
  }),
  list: () => ecDriveApi.adminRoutes(),
  // Spaces around the typed name don't count, so 「灯塔 」 matches a stored 「灯塔」.
  isLike: (route, { routeName }) => route.routeName === routeName.trim(),
  save: ecDriveApi.saveRoute,
}

export const driveActivities: Kept<DriveActivity, Required<DriveActivityWrite>> = {
  // The route's id becomes a number, '3' turning into 3, and a missing one becomes null.
  formOf: (activity) => ({
    activityTitle: activity?.activityTitle ?? '',
    routeId: activity?.routeId ? Number(activity.routeId) : null,
    quota: activity?.quota ?? 20,
    startTime: activity?.startTime ?? '',
    endTime: activity?.endTime ?? '',
    signupDeadline: activity?.signupDeadline ?? '',
    feeYuan: activity?.feeYuan ?? 0,
    gatherPoint: activity?.gatherPoint ?? '',
    contactName: activity?.contactName ?? '',
    contactPhone: activity?.contactPhone ?? '',
    content: activity?.content ?? '',
    status: activity?.status ?? 1,
  }),
  list: ecDriveApi.adminActivities,
  // The title alone isn't enough, as the same activity may take place on several dates.
  isLike: (activity, { activityTitle, startTime }) =>
    activity.activityTitle === activityTitle.trim() && activity.startTime === startTime,
  save: ecDriveApi.saveActivity,
}

/** The form of one record of a list; without a row, of a new one. */
export function useDriveForm<Row extends { id: Id }, Form extends object>(
  row: Row | undefined,
  { formOf, list, isLike, save: send }: Kept<Row, Form>,
  reload: () => void,
) {
  const { form, save: saveFresh } = useFreshForm(row, {
    formOf,
    // Gives undefined for a new record, and also when the row is no longer in the list.
    read: async () => row && (await list()).find(({ id }) => id === row.id),
  })
  const { create, unsure } = useOnce()

  /** The service keeps all that it is sent, so what the form doesn't show goes back as it came. */
  const change = () => saveFresh(() => send({ ...row, ...form.value }), '保存失败').finally(reload)

  function add(): Promise<Done> {
    // A copy, so that typing during the request changes neither what is sent nor what `alike`
    // compares with.
    const body = { ...form.value }
    return create({
      request: body,
      send: () => send(body),
      alike: async () => (await list()).filter((one) => isLike(one, body)),
      reload,
      failed: '保存失败',
    })
  }

  async function save(): Promise<Done> {
    // The row passed at the start decides between changing and creating, not the content of the
    // form.
    const done = await (row ? change() : add())
    if (done) message.success('已保存')
    return done
  }

  return { form, save, unsure }
}
