/*
 * Runs the life of a share through the client API as visitor and as manager: publishing, approval,
 * likes, rejection and refused input. Each flow hands the service from the first callAs to the
 * next ones, so that both users work on the same records.
 */
import { expect, it } from 'vitest'
import { callAs } from '#testing'
import { ecSkinApi } from '@/core/api/ec/appearance'
import { ecDriveApi } from '@/core/api/ec/drive'
import type { DriveShareWrite } from '@/core/records/ec/drive'

const PICTURE = '/api/v1/files/8b1d'
const share: DriveShareWrite = {
  shareType: 'PHOTO',
  title: '灯塔路的晚霞',
  content: '',
  imagesJson: JSON.stringify([PICTURE]),
  routeId: null,
  locationName: '',
  lng: null,
  lat: null,
}

it('shows a share after its approval, and counts one like per visitor', async () => {
  const service = await callAs('tourist01')
  // The distinctive decimals serve as a marker that is searched for in the visitors' list below.
  await ecDriveApi.publishShare({ ...share, lng: 121.12345, lat: 30.12345 })
  const isListed = async () => (await ecDriveApi.shares()).some(({ title }) => title === share.title)
  expect(await isListed()).toBe(false)

  await callAs('manager', service)
  // The seeds contain waiting shares too. The new one is first because the office's list puts the
  // newest waiting share on top.
  const [waiting] = await ecDriveApi.adminShares({ status: 0 })
  expect(waiting).toMatchObject({ title: share.title, authorName: '叶初晴' })
  // The visitors' detail page refuses an unapproved share even to the manager.
  await expect(ecDriveApi.shareDetail(waiting!.id)).rejects.toThrow(/未通过审核/)
  await ecDriveApi.auditShare(waiting!.id, 1)

  await callAs('tourist01', service)
  expect(await isListed()).toBe(true)
  expect(JSON.stringify(await ecDriveApi.shares())).not.toContain('.12345')
  await ecDriveApi.like(waiting!.id)
  expect(await ecDriveApi.like(waiting!.id)).toEqual({ likeCount: 1 })
  const visibleShare = await ecDriveApi.shareDetail(waiting!.id)
  // One view, although the page was requested twice: the refused request before approval didn't
  // count. The name is masked here but was complete in the office's list.
  expect(visibleShare).toMatchObject({ authorName: '叶**', viewCount: 1 })
  expect(visibleShare).not.toHaveProperty('lng')
})

it('moves the pictures of a share that is taken down, so that their old addresses fail', async () => {
  const service = await callAs('tourist01')
  const photo = new File([new Uint8Array([0x89, 0x50, 0x4e, 0x47])], '晚霞.png', { type: 'image/png' })
  const { url } = (await ecSkinApi.uploadImage(photo)).original!
  await ecDriveApi.publishShare({ ...share, imagesJson: JSON.stringify([url]) })
  await callAs('manager', service)
  // Fetched anew each time because rejection changes imagesJson.
  const latest = async () => (await ecDriveApi.adminShares()).find(({ title }) => title === share.title)!
  const isThere = async (address: string) => (await fetch(address)).ok
  await ecDriveApi.auditShare((await latest()).id, 1)
  expect(await isThere(url!)).toBe(true)
  await ecDriveApi.auditShare((await latest()).id, 2)
  expect(await isThere(url!)).toBe(false)
  // The picture was moved, not deleted, so the address now in the record works.
  expect(await isThere(JSON.parse(String((await latest()).imagesJson))[0])).toBe(true)
})

// Each row spoils an otherwise valid share. Ten pictures are one over the limit, and the guide's
// text has 4 characters where 30 are needed.
it.each<[Partial<DriveShareWrite>, RegExp]>([
  [{ imagesJson: '["https://example.com/a.png"]' }, /图片地址无效/],
  [{ imagesJson: '[]' }, /至少上传一张/],
  [{ imagesJson: JSON.stringify(Array(10).fill(PICTURE)) }, /不正确/],
  [{ shareType: 'GUIDE', content: '带够水。' }, /不少于 30 字/],
])('refuses a share with %j', async (fields, sentence) => {
  await callAs('tourist01')
  await expect(ecDriveApi.publishShare({ ...share, ...fields })).rejects.toMatchObject({
    msg: expect.stringMatching(sentence),
  })
})
