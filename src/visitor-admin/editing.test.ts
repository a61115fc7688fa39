import { expect, it } from 'vitest'
import { openClient, screen, within } from '#testing'
import { projects } from '#demo/ec/appointments/appointmentBook'
import { routes } from '#demo/ec/guide/routeBook'

it.each([
  ['/ec/admin/guide/route', '亲子观鸟线', '/api/v1/ec/guide/route/', routes, '路线已更新'],
  ['/ec/admin/appointment/project', '贝壳拓印工坊', '/api/v1/ec/appointment/project', projects, '项目已更新'],
] as const)(
  '%s keeps what a colleague has changed, though somebody saves before it was read',
  async (path, name, calls, book, said) => {
    const { user, network, service } = await openClient(path, { as: 'manager' })
    const row = within((await screen.findByText(name, { selector: 'td *' })).closest('tr')!)
    const [record] = book(service.world.tenant(1)).where((one) => one.name === name)
    record!.description = '雨天改在室内'
    let answer = () => {}
    const wait = new Promise<void>((resolve) => (answer = resolve))
    network.intercept(calls, (pass) => wait.then(pass))
    await user.click(row.getByText('编辑'))
    await user.click(await screen.findByText('保存'))
    answer()
    await screen.findByText(said)
    expect(record!.description).toBe('雨天改在室内')
  },
)
