/*
 * Checks posts of visitors who look for company, through the client's API: who sees phone numbers,
 * full names, hidden content and positions, who can join, and what becomes of voice recordings.
 * Most tests perform an action as one user, then sign in another on the same service and compare
 * what that one sees. Where a post needs a special state, they change the stored record directly.
 */
import { expect, it } from 'vitest'
import { callAs } from '#testing'
import { ecBuddyApi } from '@/core/api/ec/buddies'
import { ecDriveApi } from '@/core/api/ec/drive'
import { DEMO_TENANT_ID } from '../../core/world'
import { maskName } from '../../core/visitors'
import { posts } from './buddyBook'

const near = { page: 1, size: 10, sort: 'near', lng: 121.94, lat: 30.13 } as const

// Post 1 is another visitor's walk, post 5 looks for other cars, post 3 belongs to the demo visitor.
it('shows an author’s phone number only after joining, and masks those of drivers', async () => {
  const service = await callAs('tourist01')
  // Loads the post again each time, since the answer depends on who is signed in and whether they
  // have joined.
  const phoneOf = async (id: number) => (await ecBuddyApi.detail(id))!.contactPhone
  expect([await phoneOf(1), await phoneOf(5)]).toEqual([undefined, undefined])
  for (const postId of [1, 5]) await ecBuddyApi.join({ postId, userName: '晴天', phone: '13900010009' })
  expect([await phoneOf(1), await phoneOf(5)]).toEqual(['13700020001', '137****0004'])

  await callAs('leader01', service)
  // This visitor hasn't joined. A name keeps its first character and gets a star for each other
  // one.
  expect(await ecBuddyApi.detail(1)).toMatchObject({
    userName: '陈**',
    joiners: [{ userName: '白*' }, { userName: '晴*' }],
  })
  // Searches the whole response as text, so a number in a nested field would be found too. Masked
  // numbers don't match, as the stars interrupt the digits.
  expect(JSON.stringify([await ecBuddyApi.detail(1), await ecBuddyApi.list(near)])).not.toMatch(/1[3-9]\d{9}/)
  await callAs('manager', service)
  // A moderator gets the driver's full number without joining.
  expect(await phoneOf(5)).toBe('13700020004')
})

it('shows a hidden post only to its author and moderators, and a blocked message only to moderators', async () => {
  const service = await callAs('manager')
  const { messages } = (await ecBuddyApi.detail(3))!
  // Status 2 blocks a message, status 4 below hides a post.
  await ecBuddyApi.adminMessageStatus(messages![0]!.id, 2)
  await ecBuddyApi.adminStatus(3, 4)
  expect(await ecBuddyApi.detail(3)).toMatchObject({ msgCount: 1, messages: [{ status: 2 }] })

  await callAs('tourist01', service)
  // The count has to follow what the viewer may see: 1 for the manager above, 0 for the author.
  expect(await ecBuddyApi.detail(3)).toMatchObject({ statusText: '已隐藏', msgCount: 0, messages: [] })
  expect(await ecBuddyApi.mine()).toMatchObject([{ id: 3, status: 4 }])

  await callAs('leader01', service)
  await expect(ecBuddyApi.detail(3)).rejects.toThrow('搭子帖不存在或已被删除')
  const message = ecBuddyApi.message({ postId: 3, msgType: 'TEXT', content: '还在吗' })
  await expect(message).rejects.toThrow('搭子帖不存在或已被删除')
  // Searching by keyword must not reveal the hidden post either.
  expect((await ecBuddyApi.list({ ...near, keyword: '日出' })).total).toBe(0)
  await expect(ecBuddyApi.adminStatus(3, 0)).rejects.toThrow()
})

it('refuses a second signup of the same visitor, and any signup once the post is full', async () => {
  const service = await callAs('tourist01')
  // The two accepted signups, 晴天 and 长风, fill these two places, so the third visitor is refused.
  posts(service.world.tenant(DEMO_TENANT_ID)).change(2, { expectNum: 2 })
  const join = (userName: string) => ecBuddyApi.join({ postId: 2, userName })
  await join('晴天')
  // One place is still free here, so the refusal comes from the repetition, not from the limit.
  await expect(join('晴天')).rejects.toThrow('你已经报名了')
  await callAs('leader01', service)
  await join('长风')
  await callAs('seller01', service)
  await expect(join('小林')).rejects.toThrow('已满员')
})

const car = {
  title: '环湾寻车友',
  destName: '东礁',
  meetPoint: '',
  goDate: '',
  days: 1,
  expectNum: 2,
  budgetYuan: 0,
  contactPhone: '13900010009',
  content: '',
}

it('returns all posts of drivers at once, because the hub loads no further pages', async () => {
  await callAs('tourist01')
  for (let at = 0; at < 21; at++) await ecDriveApi.publishBuddy(car)
  // The exact number also shows that no seeded post matches the keyword.
  expect(await ecDriveApi.buddies({ keyword: '车友' })).toHaveLength(21)
})

it('lists the posts of drivers among the other posts, where visitors can join them', async () => {
  const service = await callAs('tourist01')
  await ecDriveApi.publishBuddy(car)
  const [post] = await ecDriveApi.buddies({ keyword: '车友' })
  await callAs('leader01', service)
  await ecBuddyApi.join({ postId: Number(post!.id), userName: '长风' })
  // Joining doesn't unmask a driver's number, unlike that of other authors.
  expect(await ecBuddyApi.detail(post!.id)).toMatchObject({ title: car.title, contactPhone: '139****0009' })
})

it('refuses voice messages with a foreign address, and uploads that are not sound', async () => {
  await callAs('tourist01')
  const voice = { postId: 1, msgType: 'VOICE', voiceSeconds: 3 } as const
  for (const voiceUrl of ['https://example.com/a.webm', 'javascript:alert(1)'])
    await expect(ecBuddyApi.message({ ...voice, voiceUrl })).rejects.toThrow('录音地址无效')
  // Name and type claim to be sound, but the content is a page. The refusal shows that the content
  // is checked.
  const page = new File(['<script>alert(1)</script>'], 'voice_1.webm', { type: 'audio/webm' })
  await expect(ecBuddyApi.uploadVoice(page)).rejects.toThrow('不支持的文件格式')
})

it('accepts a recording once and only from its uploader, and moves it when its message or post is hidden', async () => {
  const service = await callAs('tourist01')
  const isAvailable = async (url: string) => (await fetch(url)).ok
  // Returns a complete message for post 3, not yet sent, so a test can send it as another user or
  // twice.
  const uploadRecording = async () => {
    const sound = new File([new Uint8Array([0x1a, 0x45, 0xdf, 0xa3])], 'voice_1.webm', { type: 'audio/webm' })
    const { url: voiceUrl } = (await ecBuddyApi.uploadVoice(sound))!
    return { postId: 3, msgType: 'VOICE', voiceSeconds: 3, voiceUrl: voiceUrl! } as const
  }
  const first = await uploadRecording()
  const second = await uploadRecording()
  // Stays unsent, so that the refusal for the other visitor below can't come from earlier use.
  const unsent = await uploadRecording()
  await ecBuddyApi.message(first)
  await ecBuddyApi.message(second)
  await expect(ecBuddyApi.message(first)).rejects.toThrow('录音地址无效')
  await callAs('leader01', service)
  await expect(ecBuddyApi.message(unsent)).rejects.toThrow('录音地址无效')

  await callAs('manager', service)
  // Reads the post anew on each call, because hiding changes the addresses.
  const voiceMessages = async () => (await ecBuddyApi.detail(3))!.messages!.filter(({ voiceUrl }) => voiceUrl)
  await ecBuddyApi.adminMessageStatus((await voiceMessages())[0]!.id, 2)
  // `first` was sent first, so it is the one blocked. Its old address stops working while the
  // other recording stays.
  expect([await isAvailable(first.voiceUrl), await isAvailable(second.voiceUrl)]).toEqual([false, true])
  await ecBuddyApi.adminStatus(3, 4)
  expect(await isAvailable(second.voiceUrl)).toBe(false)
  // The recordings aren't lost: a moderator gets new addresses that work, for both.
  for (const { voiceUrl } of await voiceMessages()) expect(await isAvailable(voiceUrl!)).toBe(true)
})

it('shows the distance to a post, but not its coordinates', async () => {
  await callAs('tourist01')
  const responses = [await ecBuddyApi.list(near), await ecBuddyApi.mine(), await ecBuddyApi.detail(1)]
  expect(JSON.stringify(responses)).toContain('distanceText')
  // The number is searched for as well, in case a coordinate appears under another name.
  expect(JSON.stringify(responses)).not.toMatch(/"(longitude|latitude)"|121\.9/)
})

it('closes a post after the last day of its trip', async () => {
  const { world } = await callAs('tourist01')
  const scope = world.tenant(DEMO_TENANT_ID)
  const statusAfter = async (days: number) => {
    // The trip began two days ago: with 3 days its last day is today, with 2 it was yesterday.
    posts(scope).change(2, { goDate: scope.day(-2), days })
    return (await ecBuddyApi.detail(2))!.statusText
  }
  // The calls run in this order, so the post stays closed for the checks that follow.
  expect([await statusAfter(3), await statusAfter(2)]).toEqual(['招募中', '已结束'])
  await expect(ecBuddyApi.join({ postId: 2, userName: '晴天' })).rejects.toThrow('已结束')
  expect((await ecBuddyApi.list(near)).list!.slice(0, 4).map(({ id }) => id)).not.toContain(2)
})

it('shows authors the full names of those who joined, but masks those who only left a message', async () => {
  const service = await callAs('leader01')
  await ecBuddyApi.message({ postId: 3, msgType: 'TEXT', content: '还有位置吗' })
  await callAs('tourist01', service)
  // The newest message comes last, so this is the one just sent by a visitor who hasn't joined.
  const { userName } = (await ecBuddyApi.detail(3))!.messages!.at(-1)!
  expect(userName).toMatch(/^.\*+$/)
  const names = async () => {
    const { joiners, messages } = (await ecBuddyApi.detail(3))!
    return [joiners![0]!.userName, messages![0]!.userName]
  }
  // 许佳宁 has joined, so the author also sees the full name on the message. Another visitor sees it
  // masked in both places.
  expect(await names()).toEqual(['许佳宁', '许佳宁'])
  await callAs('leader01', service)
  expect(await names()).toEqual(['许**', '许**'])
})

// An emoji counts as one character and isn't cut in half. 游客 with digits stays as it is, while 游客甲
// is masked like a name.
it.each([
  ['🐶豆豆妈', '🐶***'],
  ['游客9902', '游客9902'],
  ['游客甲', '游**'],
])('masks the name %s as %s', (name, shown) => {
  expect(maskName(name)).toBe(shown)
})

it('counts repeated views by the same visitor once', async () => {
  await callAs('tourist01')
  const views = async () => (await ecBuddyApi.detail(2))!.viewCount
  // The left call finishes before the right one starts, so equal numbers mean that the second view
  // added nothing.
  expect(await views()).toBe(await views())
})
