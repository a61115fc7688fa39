/*
 * Saves an edit form while the reply with the current record is still held back, and checks that
 * the description a colleague has changed in the demo service survives.
 */
import { expect, it } from 'vitest'
import { openClient, screen, within } from '#testing'
import { projects } from '#demo/ec/appointments/appointmentBook'
import { guideRoutes } from '#demo/ec/guide/routeBook'

it.each([
  ['/ec/admin/guide/route', '亲子观鸟线', '/api/v1/ec/guide/route/', guideRoutes, '路线已更新'],
  ['/ec/admin/appointment/project', '贝壳拓印工坊', '/api/v1/ec/appointment/project', projects, '项目已更新'],
] as const)(
  '%s keeps a colleague’s change when the form is saved before the record is reloaded',
  async (path, name, calls, book, successMessage) => {
    const { user, network, service } = await openClient(path, { as: 'manager' })
    const row = within((await screen.findByText(name, { selector: 'td *' })).closest('tr')!)
    const [record] = book(service.world.tenant(1)).where((one) => one.name === name)
    // The list has already loaded, so the row on the page still holds the old description.
    record!.description = '雨天改在室内'
    let respond = () => {}
    const wait = new Promise<void>((resolve) => (respond = resolve))
    // Requests wait until `respond()`, which comes after the click on "保存". Otherwise the form
    // could already contain the new text.
    network.intercept(calls, (pass) => wait.then(pass))
    await user.click(row.getByText('编辑'))
    await user.click(await screen.findByText('保存'))
    respond()
    await screen.findByText(successMessage)
    expect(record!.description).toBe('雨天改在室内')
  },
)
