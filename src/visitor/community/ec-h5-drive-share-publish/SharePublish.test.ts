/*
 * Tests publishing a drive share, first the form's functions and then the page with a demo
 * service. The page tests hold back, refuse or lose responses to see what the form does in
 * between: it uploads photos a few at a time, waits for them before publishing, and keeps its
 * content while a guest signs in. Unlike a plain retry, publishing after a lost response needs the
 * user's consent. `published` reads the stored shares, so the tests count real records and not
 * just messages.
 */
import { expect, it } from 'vitest'
import { loseReply, openClient, screen, signInTo, waitFor, within } from '#testing'
import { driveShares } from '#demo/ec/drive/driveShareBook'
import type { DemoService } from '#demo/index'
import { emptyForm, problemOf, writeOf, type ShareForm } from './shareForm'

const PATH = '/ec/h5/drive/share-publish'
const GUIDE = '五点半从澄湾镇出发，第一站千层岩崖，第二站老码头吃早饭，全程限速四十。'

// The rows start from a valid title. An untouched form is a photo post and so lacks a photo, while
// a guide needs none. Spaces around the text don't count: 29 characters with 4 spaces are still
// too few, and 30 are enough.
it.each<[Partial<ShareForm>, object | undefined]>([
  [{ title: ' ' }, { title: '请填写标题' }],
  [{}, { photos: '发布美图请至少上传一张照片' }],
  [{ shareType: 'GUIDE', content: `  ${'路'.repeat(29)}  ` }, { content: '攻略正文请不少于 30 字' }],
  [{ shareType: 'GUIDE', content: '路'.repeat(30) }, undefined],
])('problemOf a form with %o is %o', (typed, problem) => {
  expect(problemOf({ ...emptyForm(), title: '环岛一日', ...typed })).toEqual(problem)
})

// Without photos the field is null, not the text of an empty list.
it('writeOf keeps the photos when a photo post was changed into a guide', () => {
  const form: ShareForm = { ...emptyForm(), shareType: 'GUIDE', photos: [{ name: '海.png', url: '/a' }] }
  expect(writeOf(form).imagesJson).toBe('["/a"]')
  expect(writeOf({ ...form, photos: [] }).imagesJson).toBeNull()
})

/**
 * Takes ids above 1000 to be the shares created during a test; the check for an empty list before
 * publishing relies on this.
 */
const published = ({ world }: DemoService) => driveShares(world.tenant(1)).where(({ id }) => id > 1000)

/** Number 3 contains an SVG, which the service refuses. */
const photo = (index: number) => {
  const svg = [0x3c, 0x73, 0x76, 0x67]
  const png = [0x89, 0x50, 0x4e, 0x47, index]
  const content = new Uint8Array(index === 3 ? svg : png)
  // Name and type claim PNG for every number, so number 3 can be told apart by its content alone.
  return new File([content], `${index}.png`, { type: 'image/png' })
}

it('the share form accepts nine photos, removes an invalid one, and publishes only after all uploads', async () => {
  let finishUpload = () => {}
  const { user, service, network, router } = await openClient(PATH, { as: 'tourist01' })
  await user.type(await screen.findByLabelText(/^标题/), '盐田的傍晚')
  let uploads = 0
  let parallelUploads = 0
  let maxParallelUploads = 0
  network.intercept('/api/v1/ec/image/upload', async (pass) => {
    parallelUploads++
    maxParallelUploads = Math.max(maxParallelUploads, parallelUploads)
    // The first upload waits until the test calls `finishUpload`, while the others can finish.
    // This keeps the form in its uploading state for as long as the test needs.
    if (++uploads === 1) await new Promise<void>((resolve) => (finishUpload = resolve))
    // Counts down on failure too, or the refused photo would make the number of parallel uploads
    // look too high.
    return pass().finally(() => parallelUploads--)
  })
  // Offers ten files, of which the form takes nine, numbers 0 to 8.
  await user.upload(
    screen.getByLabelText('添加照片', { selector: 'input' }),
    Array.from({ length: 10 }, (_, index) => photo(index)),
  )
  await screen.findByText('3.png：不支持的文件格式')
  // Of the nine, number 3 was refused and one is still held back, which leaves 7 that can be
  // viewed.
  await waitFor(() => expect(screen.getAllByLabelText(/^查看第/)).toHaveLength(7))
  expect(maxParallelUploads).toBe(2) // Nine parallel uploads would time out on a slow mobile connection.
  // The button carries this text during an upload, and clicking it must not publish anything.
  await user.click(screen.getByText('照片上传中…'))
  expect(published(service)).toEqual([])
  finishUpload()

  await user.click(await screen.findByText('发布'))
  await waitFor(() => expect(router.currentRoute.value.path).toBe('/ec/h5/drive'))
  const [share, ...others] = published(service)
  expect(others).toEqual([])
  // The 7 finished photos and the one that was held back.
  expect(JSON.parse(String(share!.imagesJson))).toHaveLength(8)
  expect(share!.status).toBe(0)
})

type User = Awaited<ReturnType<typeof openClient>>['user']

/**
 * Ends with the click on the publish button and doesn't wait for an outcome, because that differs:
 * a guest lands on the login page, and a lost response opens a notice.
 */
async function writeGuide(user: User): Promise<void> {
  await user.click(await screen.findByText('自驾攻略'))
  await user.type(screen.getByLabelText(/^标题/), '环岛东线一日')
  await user.type(screen.getByLabelText(/^正文/), GUIDE)
  await user.click(screen.getByText('发布'))
}

it('the share form restores a guide after its author has signed in', async () => {
  const { user, auth, router, service } = await openClient(PATH)
  await writeGuide(user)
  await waitFor(() => expect(router.currentRoute.value.path).toBe('/login/h5'))
  // Makes sure the old form is gone, so that the text found below comes from the restored one.
  await waitFor(() => expect(screen.queryByText('发布')).toBeNull())
  auth.persist(await signInTo(service, 'tourist01'))
  await router.replace(String(router.currentRoute.value.query.redirect))
  expect(await screen.findByLabelText(/^正文/)).toHaveProperty('value', GUIDE)
  // The kind of share has to come back as well, not just the text.
  expect(screen.getByLabelText('自驾攻略')).toHaveProperty('checked', true)
})

it('the share form removes a photo that is uploading, and no other', async () => {
  const { user, network } = await openClient(PATH, { as: 'tourist01' })
  // A promise that never settles keeps both photos uploading for the whole test.
  network.intercept('/api/v1/ec/image/upload', () => new Promise(() => {}))
  await user.upload(await screen.findByLabelText('添加照片', { selector: 'input' }), [photo(1), photo(2)])
  const uploading = () => screen.queryAllByText('上传中…')
  await waitFor(() => expect(network.calls.filter((call) => call.includes('/image/upload'))).toHaveLength(2))
  await user.click(screen.getByLabelText('移除第 1 张照片'))
  // Lets outstanding replies arrive first, so that a wrongly removed second photo would be
  // noticed.
  await network.answered()
  expect(uploading()).toHaveLength(1)
  // The remaining photo has moved up and is now the first. Once it is removed too, no upload is
  // left and the button reads "发布" again.
  await user.click(screen.getByLabelText('移除第 1 张照片'))
  await screen.findByText('发布')
})

it('the share form uploads a guest’s photos after they have signed in', async () => {
  const { user, auth, router, service } = await openClient(PATH)
  // Choosing photos is enough to send a guest to the login page, without a click on publish.
  // Number 3 is left out because the service would refuse it.
  await user.upload(await screen.findByLabelText('添加照片', { selector: 'input' }), [1, 2, 4].map(photo))
  await waitFor(() => expect(router.currentRoute.value.path).toBe('/login/h5'))
  await waitFor(() => expect(screen.queryByText('上传中…')).toBeNull())
  auth.persist(await signInTo(service, 'tourist01'))
  await router.replace(String(router.currentRoute.value.query.redirect))
  // All three files must have survived the way through the login page, as nobody chooses them
  // again.
  await waitFor(() => expect(screen.getAllByLabelText(/^查看第/)).toHaveLength(3))
})

it('the share form asks before publishing again after a lost response, also after a new sign-in', async () => {
  const { user, auth, router, service, network } = await openClient(PATH, { as: 'tourist01' })
  // `intercept` returns a function that removes the interception, so later attempts get their
  // response.
  const restore = network.intercept('/api/v1/ec/drive/share/publish', loseReply)
  await writeGuide(user)
  await user.click(await screen.findByText('知道了'))
  restore()

  // Ends the session while the form stays open, so the next attempt fails for lack of a sign-in.
  auth.reset()
  await user.click(screen.getByText('发布'))
  // Consent given here leads to the login page, not to a second share. The form has to ask again
  // afterwards, because the outcome of the first attempt is still unknown.
  await user.click(await screen.findByText('仍要发布'))
  await waitFor(() => expect(router.currentRoute.value.path).toBe('/login/h5'))
  await waitFor(() => expect(screen.queryByText('发布')).toBeNull())
  auth.persist(await signInTo(service, 'tourist01'))
  await router.replace(String(router.currentRoute.value.query.redirect))
  await user.click(await screen.findByText('发布'))
  await user.click(within(await screen.findByRole('dialog', { name: '结果未知' })).getByText('取消'))
  // The one share is from the first attempt, which was stored although its response was lost.
  // Cancelling the dialog added nothing.
  expect(published(service)).toHaveLength(1)
  await user.click(screen.getByText('发布'))
  await user.click(await screen.findByText('仍要发布'))
  await screen.findByText('已提交，审核通过后会出现在自驾圈')
  // The second share exists because the user confirmed it, not because of a repeated request.
  expect(published(service)).toHaveLength(2)
})
