import { expect, it } from 'vitest'
import { callAs } from '#testing'
import { ecBuddyApi } from '@/core/api/ec/buddies'
import { ecDriveApi } from '@/core/api/ec/drive'
import { DEMO_TENANT_ID } from '../../core/world'
import { maskName } from '../../core/visitors'
import { posts } from './buddyBook'

const near = { page: 1, size: 10, sort: 'near', lng: 121.94, lat: 30.13 } as const

// Post 1 is somebody's trip on foot, post 5 looks for other cars, post 3 is the demo visitor's own.
it('gives phone numbers to those who travel together, as each post has promised', async () => {
  const service = await callAs('tourist01')
  const phoneOf = async (id: number) => (await ecBuddyApi.detail(id))!.contactPhone
  expect([await phoneOf(1), await phoneOf(5)]).toEqual([undefined, undefined])
  for (const postId of [1, 5]) await ecBuddyApi.join({ postId, userName: '晴天', phone: '13900010009' })
  expect([await phoneOf(1), await phoneOf(5)]).toEqual(['13700020001', '137****0004'])

  await callAs('leader01', service)
  expect(await ecBuddyApi.detail(1)).toMatchObject({
    userName: '陈**',
    joiners: [{ userName: '白*' }, { userName: '晴*' }],
  })
  expect(JSON.stringify([await ecBuddyApi.detail(1), await ecBuddyApi.list(near)])).not.toMatch(/1[3-9]\d{9}/)
  await callAs('manager', service)
  expect(await phoneOf(5)).toBe('13700020004')
})

it('hides a post from all but its author, and a blocked message from everybody', async () => {
  const service = await callAs('manager')
  const { messages } = (await ecBuddyApi.detail(3))!
  await ecBuddyApi.adminMessageStatus(messages![0]!.id, 2)
  await ecBuddyApi.adminStatus(3, 4)
  expect(await ecBuddyApi.detail(3)).toMatchObject({ msgCount: 1, messages: [{ status: 2 }] })

  await callAs('tourist01', service)
  expect(await ecBuddyApi.detail(3)).toMatchObject({ statusText: '已隐藏', msgCount: 0, messages: [] })
  expect(await ecBuddyApi.mine()).toMatchObject([{ id: 3, status: 4 }])

  await callAs('leader01', service)
  await expect(ecBuddyApi.detail(3)).rejects.toThrow('搭子帖不存在或已被删除')
  const say = ecBuddyApi.message({ postId: 3, msgType: 'TEXT', content: '还在吗' })
  await expect(say).rejects.toThrow('搭子帖不存在或已被删除')
  expect((await ecBuddyApi.list({ ...near, keyword: '日出' })).total).toBe(0)
  await expect(ecBuddyApi.adminStatus(3, 0)).rejects.toThrow()
})

it('gives the last place to one of two, and none twice', async () => {
  const service = await callAs('tourist01')
  posts(service.world.tenant(DEMO_TENANT_ID)).change(2, { expectNum: 1 })
  const join = (userName: string) => ecBuddyApi.join({ postId: 2, userName })
  const both = await Promise.allSettled([join('晴天'), join('晴天')])
  expect(both.map(({ status }) => status)).toEqual(['fulfilled', 'rejected'])
  await callAs('leader01', service)
  await expect(join('长风')).rejects.toThrow('已满员')
})

const car = {
  ...{ title: '环湾寻车友', destName: '东礁', meetPoint: '', goDate: '', days: 1, expectNum: 2 },
  ...{ budgetYuan: 0, contactPhone: '13900010009', content: '' },
}

it('shows every driver’s post, for the hub asks for no further page', async () => {
  await callAs('tourist01')
  for (let at = 0; at < 21; at++) await ecDriveApi.publishBuddy(car)
  expect(await ecDriveApi.buddies({ keyword: '车友' })).toHaveLength(21)
})

it('takes the posts of drivers among the others', async () => {
  const service = await callAs('tourist01')
  await ecDriveApi.publishBuddy(car)
  const [post] = await ecDriveApi.buddies({ keyword: '车友' })
  await callAs('leader01', service)
  await ecBuddyApi.join({ postId: Number(post!.id), userName: '长风' })
  expect(await ecBuddyApi.detail(post!.id)).toMatchObject({ title: car.title, contactPhone: '139****0009' })
})

it('keeps only recordings of its own, and no page in their place', async () => {
  await callAs('tourist01')
  const voice = { postId: 1, msgType: 'VOICE', voiceSeconds: 3 } as const
  for (const voiceUrl of ['https://example.com/a.webm', 'javascript:alert(1)'])
    await expect(ecBuddyApi.message({ ...voice, voiceUrl })).rejects.toThrow('录音地址无效')
  const page = new File(['<script>alert(1)</script>'], 'voice_1.webm', { type: 'audio/webm' })
  await expect(ecBuddyApi.uploadVoice(page)).rejects.toThrow('不支持的文件格式')
})

it('takes a recording once, from who spoke it, and hands out none that was withdrawn', async () => {
  const service = await callAs('tourist01')
  const hear = async (url: string) => (await fetch(url)).ok
  const speak = async () => {
    const sound = new File([new Uint8Array([0x1a, 0x45, 0xdf, 0xa3])], 'voice_1.webm', { type: 'audio/webm' })
    const { url: voiceUrl } = (await ecBuddyApi.uploadVoice(sound))!
    return { postId: 3, msgType: 'VOICE', voiceSeconds: 3, voiceUrl: voiceUrl! } as const
  }
  const [first, second, unsent] = [await speak(), await speak(), await speak()]
  await ecBuddyApi.message(first)
  await ecBuddyApi.message(second)
  await expect(ecBuddyApi.message(first)).rejects.toThrow('录音地址无效')
  await callAs('leader01', service)
  await expect(ecBuddyApi.message(unsent)).rejects.toThrow('录音地址无效')

  await callAs('manager', service)
  const spoken = async () => (await ecBuddyApi.detail(3))!.messages!.filter(({ voiceUrl }) => voiceUrl)
  await ecBuddyApi.adminMessageStatus((await spoken())[0]!.id, 2)
  expect([await hear(first.voiceUrl), await hear(second.voiceUrl)]).toEqual([false, true])
  await ecBuddyApi.adminStatus(3, 4)
  expect(await hear(second.voiceUrl)).toBe(false)
  for (const { voiceUrl } of await spoken()) expect(await hear(voiceUrl!)).toBe(true)
})

it('says how far a post is, and never where exactly', async () => {
  await callAs('tourist01')
  const told = [await ecBuddyApi.list(near), await ecBuddyApi.mine(), await ecBuddyApi.detail(1)]
  expect(JSON.stringify(told)).toContain('distanceText')
  expect(JSON.stringify(told)).not.toMatch(/"(longitude|latitude)"|121\.9/)
})

it('ends a post with the last day of its trip', async () => {
  const { world } = await callAs('tourist01')
  const scope = world.tenant(DEMO_TENANT_ID)
  const statusAfter = async (days: number) => {
    posts(scope).change(2, { goDate: scope.day(-2), days })
    return (await ecBuddyApi.detail(2))!.statusText
  }
  expect([await statusAfter(3), await statusAfter(2)]).toEqual(['招募中', '已结束'])
  await expect(ecBuddyApi.join({ postId: 2, userName: '晴天' })).rejects.toThrow('已结束')
  expect((await ecBuddyApi.list(near)).list!.slice(0, 4).map(({ id }) => id)).not.toContain(2)
})

it('tells the author of a post who joined, and nobody who only asked', async () => {
  const service = await callAs('leader01')
  await ecBuddyApi.message({ postId: 3, msgType: 'TEXT', content: '还有位置吗' })
  await callAs('tourist01', service)
  const { userName } = (await ecBuddyApi.detail(3))!.messages!.at(-1)!
  expect(userName).toMatch(/^.\*+$/)
  const names = async () => {
    const { joiners, messages } = (await ecBuddyApi.detail(3))!
    return [joiners![0]!.userName, messages![0]!.userName]
  }
  expect(await names()).toEqual(['许佳宁', '许佳宁'])
  await callAs('leader01', service)
  expect(await names()).toEqual(['许**', '许**'])
})

it.each([
  ['🐶豆豆妈', '🐶***'],
  ['游客9902', '游客9902'],
  ['游客甲', '游**'],
])('shows %s to others as %s', (name, shown) => {
  expect(maskName(name)).toBe(shown)
})

it('counts a reader once, however often they look', async () => {
  await callAs('tourist01')
  const views = async () => (await ecBuddyApi.detail(2))!.viewCount
  expect(await views()).toBe(await views())
})
