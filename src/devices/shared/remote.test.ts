/*
 * Checks the remote control side of the device monitor: publishing app versions and sending
 * commands. Each test opens the monitor through `openMonitor`, works in the upgrade tab or the
 * command form, and reads the result from the demo service's version lines or command queue. Lost
 * responses, a cut connection and a colleague's change in between show whether the page reports
 * what really happened.
 */
import { expect, it } from 'vitest'
import { commands } from '#demo/devices/commands'
import { versionLines } from '#demo/devices/versions'
import { loseReply, openClient, screen, waitFor, within } from '#testing'

/**
 * Waits for a device in the list before handing over the client. `scope` opens the service's own
 * books for the same tenant.
 */
const openMonitor = async () => {
  const opened = await openClient('/admin/device-monitor', { as: 'manager' })
  await screen.findByText('ZJ-E01')
  return { ...opened, scope: opened.service.world.tenant(1) }
}

it('publishes a version above the current one, with a valid download address', async () => {
  const { user, scope } = await openMonitor()
  // Raises the version after the page was opened, so the row shows 5 only once the list is
  // refreshed.
  versionLines(scope).change('checker', { versionCode: 5 })
  await user.click(screen.getByText('远程升级', { selector: '[role=tab]' }))
  await user.click(screen.getByText('刷新'))
  // Looked up on every call, because a reload may replace the row.
  const row = () => within(screen.getByText('checker').closest('tr')!)
  await waitFor(() => row().getByText('5'))
  await user.click(row().getByText('发新版本'))
  await screen.findByText('必须大于当前值（5），否则设备端不会提示升级')

  await user.type(screen.getByLabelText('版本名'), 'V1.1.0')
  // A `javascript:` address would run as script if it were opened as a link, so the form has to
  // refuse it.
  await user.type(screen.getByLabelText('APK 地址'), 'javascript:alert(1)')
  await user.click(screen.getByText('发布'))
  await screen.findByText('请填写 http、https 地址或以 / 开头的站内路径')
  // The address may be left empty, and the row then shows 未配置.
  await user.clear(screen.getByLabelText('APK 地址'))
  await user.click(screen.getByText('发布'))
  await screen.findByText('已发布，设备在下次心跳后提示升级')
  await waitFor(() => row().getByText('V1.1.0'))
  // No code was typed: the form itself proposes the current value plus one, 5 + 1 = 6.
  row().getByText('6')
  row().getByText('未配置')
  expect(versionLines(scope).get('checker').force).toBe(false)
})

it('does not replace a forced version that a colleague has just published, and publishes only once when the response is lost', async () => {
  const { user, scope, network } = await openMonitor()
  await user.click(screen.getByText('远程升级', { selector: '[role=tab]' }))
  await user.click(within(screen.getByText('checker').closest('tr')!).getByText('发新版本'))
  const forced = { version: 'V2.0.0', versionCode: 2, force: true }
  // Published while the form is open, so the form still builds on the older version.
  versionLines(scope).change('checker', forced)
  await user.type(await screen.findByLabelText('版本名'), 'V1.1.0')
  await user.click(screen.getByText('发布'))
  await screen.findByText(/^刚有人发布了 V2.0.0（versionCode 2，强制升级），您的版本还没有发布/)
  expect(versionLines(scope).get('checker')).toMatchObject(forced)
  await user.click(screen.getByText('知道了'))
  // The form now counts from the colleague's version, so the next click publishes 2 + 1 = 3.
  await screen.findByText('必须大于当前值（2），否则设备端不会提示升级')

  network.intercept('/api/v1/device/version/publish', loseReply)
  await user.click(screen.getByText('发布'))
  await screen.findByText('已发布，设备在下次心跳后提示升级')
  expect(versionLines(scope).get('checker')).toMatchObject({ version: 'V1.1.0', versionCode: 3 })
})

it('does not report a version that never reached the service as published', async () => {
  const { user, network } = await openMonitor()
  await user.click(screen.getByText('远程升级', { selector: '[role=tab]' }))
  await user.click(within(screen.getByText('checker').closest('tr')!).getByText('发新版本'))
  await user.type(await screen.findByLabelText('版本名'), 'V1.1.0')
  // Here the request itself fails, unlike with `loseReply`, so the version list has nothing new to
  // find.
  network.disconnect('/api/v1/device/version/publish')
  await user.click(screen.getByText('发布'))
  await screen.findByText(/目前没有查到刚才的操作/)
  expect(screen.queryByText(/^已发布/)).toBeNull()
})

it('sends command parameters exactly as typed', async () => {
  const { user, scope } = await openMonitor()
  await user.click(within(screen.getByText('ZJ-E01').closest('tr')!).getByText('远程指令'))
  await screen.findByText('下发远程指令 · ZJ-E01')
  await user.click(screen.getByLabelText('参数'))
  // The closing brace is missing, so this isn't valid JSON. It must still arrive as the same
  // string, neither parsed nor corrected.
  await user.paste('{"delay": 5')
  await user.click(screen.getByText('下发'))
  await screen.findByText('指令已下发，等待设备执行回执')
  expect(commands(scope).all().at(-1)).toMatchObject({ cmd: 'upgrade', params: '{"delay": 5' })
})

it('queues a command only once when the response was lost and the user retries', async () => {
  const { user, scope, network } = await openMonitor()
  // The queue may already hold demo commands, so the test compares with the count before.
  const before = commands(scope).all().length
  const reconnect = network.intercept('/api/v1/device/cmd', loseReply)
  await user.click(within(screen.getByText('ZJ-E01').closest('tr')!).getByText('远程指令'))
  await user.click(await screen.findByText('下发'))
  await screen.findByText(/无法连接到服务/)
  reconnect()
  await user.click(screen.getByText('下发'))
  await screen.findByText('指令已下发，等待设备执行回执')
  // The first click had already queued the command although its response was lost, so the second
  // must not add another.
  expect(commands(scope).all()).toHaveLength(before + 1)
})
