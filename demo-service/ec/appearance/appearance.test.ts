/*
 * Checks the appearance endpoints from both sides: what the office sets with the manager's token,
 * and what visitors then get with or without one. Requests go straight to the service's fetch
 * method as Request objects, so paths, headers and JSON bodies are covered without a network. Each
 * test starts its own service and can change the seeded skins, themes and modules freely.
 * Positions such as the second theme or the sixth module refer to the seeded order.
 */
import { expect, it } from 'vitest'
import { passwordOf, signInTo } from '#testing'
import type { HomeModule, MarqueeItem, OfferedSkin, Skin, VisitorTheme } from '@/core/records/ec/appearance'
import { createDemoService } from '../../index'

async function startService() {
  const service = createDemoService({ password: passwordOf })
  const { token } = await signInTo(service, 'manager')
  // Takes the method and path as one string, such as "PUT theme/apply". An empty token sends no
  // Authorization header, which makes the caller a guest.
  const call = async (access: string, name: string, body?: object) => {
    const [method, path] = name.split(' ') as [string, string]
    const headers = access ? { Authorization: `Bearer ${access}` } : undefined
    const init = { method, headers, body: body && JSON.stringify(body) }
    return (await service.fetch(new Request(`http://localhost/api/v1/ec/${path}`, init))).json()
  }
  return {
    guest: async <T>(name: string, body?: object): Promise<T> => (await call('', name, body)).data,
    refusal: async (name: string, body?: object): Promise<string> => (await call('', name, body)).message,
    managerRefusal: async (name: string, body: object): Promise<string> =>
      (await call(token, name, body)).message,
    manager: async <T>(name: string, body?: object): Promise<T> => {
      const reply = await call(token, name, body)
      // A refused call carries a message, so a failed setup step stops the test here. The guest
      // helper has no such check and returns whatever data there is.
      expect(reply.message).toBe('')
      return reply.data
    },
  }
}

it('shows visitors the skins, the theme and the modules that the office has set', async () => {
  const { guest, manager } = await startService()
  const { list: skins } = await manager<{ list: Array<{ id: number; code: string }> }>(
    'GET skin/admin/list?page=1&size=12&keyword=cartoon',
  )
  await manager('PUT skin/admin/toggle-c-end', { id: skins[0]!.id, enabled: 0 })
  expect((await guest<OfferedSkin[]>('GET skin/list')).map(({ code }) => code)).not.toContain('CARTOON')

  const [, theme] = await guest<VisitorTheme[]>('GET theme/list')
  await manager('PUT theme/apply', { id: theme!.id })
  // Only the applied theme is given a themeCode, so this filter also proves that no second theme
  // is in use.
  const restyling = (await guest<VisitorTheme[]>('GET theme/list')).filter(({ themeCode }) => themeCode)
  expect(restyling).toMatchObject([{ id: theme!.id, themeCode: 'NATURE', applied: true }])

  const modules = await manager<HomeModule[]>('GET module/admin/list')
  await manager('POST module/toggle', { id: modules[0]!.id, status: 0 })
  // The lowest seeded position is 1, so 0 moves the sixth module to the front. The first module
  // was switched off just before and is missing from the visitors' list.
  await manager('POST module/sort', { rows: [{ id: modules[5]!.id, sortOrder: 0 }] })
  const homeModules = await guest<HomeModule[]>('GET module/list')
  expect(homeModules).toHaveLength(modules.length - 1)
  expect(homeModules[0]!.moduleKey).toBe(modules[5]!.moduleKey)
})

it('clears optional fields that a form leaves out, and ignores fields that the form doesn’t have', async () => {
  const { manager } = await startService()
  const find = async () => (await manager<{ list: Skin[] }>('GET skin/admin/list?keyword=CHAOXI')).list[0]!
  const before = await find()
  // Guards the test itself: if the seeded remark were empty, clearing it would prove nothing.
  expect(before.remark).not.toBe('')
  const { name, primary, secondary, sortOrder, status, cEndEnabled } = before
  // Leaves out the remark and adds code and isSpec, which the edit form doesn't read. The
  // comparison below shows that the remark is emptied while those two keep their stored values.
  const sent = { name, primary, secondary, sortOrder, status, cEndEnabled, code: 'NATURE', isSpec: 1 }
  await manager(`PUT skin/admin/${before.id}`, { ...sent, name: '潮汐' })
  expect(await find()).toEqual({ ...before, name: '潮汐', remark: '' })
})

it('greets only signed-in visitors by name', async () => {
  const { guest, manager } = await startService()
  const texts = async (ask: typeof guest) =>
    (await ask<{ items: MarqueeItem[] }>('GET welcome/marquee')).items.map(({ content }) => content).join()
  // Looks for the greeting and for the raw placeholder, because a text that is merely left
  // unfilled would be wrong for guests too.
  expect(await texts(guest)).not.toMatch(/欢迎回到|nickname/)
  expect(await texts(manager)).toContain('沈知远，欢迎回到')
})

// "//elsewhere.example/" starts with a slash, yet browsers read it as another host. The pattern
// below fits the refusals for both types.
it.each([
  ['PAGE', 'https://elsewhere.example/'],
  ['PAGE', '//elsewhere.example/'],
  ['PAGE', ''],
  ['URL', 'javascript:alert(1)'],
  ['URL', 'weixin://pay'],
])('refuses a module of type %s with the target "%s"', async (jumpType, jumpTarget) => {
  const { manager, managerRefusal } = await startService()
  const [module] = await manager<HomeModule[]>('GET module/admin/list')
  expect(await managerRefusal('POST module/save', { ...module, jumpType, jumpTarget })).toMatch(/应以/)
  // The refusal must come before anything is stored, so the module is read again and compared
  // whole.
  expect((await manager<HomeModule[]>('GET module/admin/list'))[0]).toEqual(module)
})

it('shows the default skin again when a visitor’s own choice is withdrawn', async () => {
  const { manager } = await startService()
  const current = async () =>
    (await manager<OfferedSkin[]>('GET skin/list')).find((skin) => skin.current)?.code
  await manager('PUT skin/apply', { code: 'CARTOON' })
  expect(await current()).toBe('CARTOON')
  const { list } = await manager<{ list: Skin[] }>('GET skin/admin/list?keyword=cartoon')
  await manager('PUT skin/admin/toggle-c-end', { id: list[0]!.id, enabled: 0 })
  // The visitor's choice isn't erased, but it no longer matches an offered skin, so the default
  // applies.
  expect(await current()).toBe('NATURE')
})

it('doesn’t let guests change what other visitors see', async () => {
  const { refusal, guest } = await startService()
  // A guest may send this without being refused, but no choice is kept, as the next call shows.
  await guest('PUT skin/apply', { code: 'CARTOON' })
  expect((await guest<OfferedSkin[]>('GET skin/list')).find(({ current }) => current)?.code).toBe('NATURE')
  expect(await refusal('PUT theme/apply', { id: 1001 })).toContain('登录')
  // The body lacks most fields of the form. The answer still asks for a sign-in, so access is
  // checked before the content.
  expect(await refusal('POST module/save', { moduleKey: 'a', moduleName: 'b' })).toContain('登录')
})
