/*
 * Tries `useRecordForm` against plain objects that play the service: `read` returns the record,
 * `send` changes it or throws, or does both, as when a reply is lost. `save` gives a truthy value
 * when the change counts as saved. After an error only the record can tell that, so many cases are
 * about what in it proves a change. If a colleague has changed the record, a dialog comes first,
 * and the form takes over the new values. The last test saves demo records in the whole client.
 */
import { expect, it, vi } from 'vitest'
import { agencies } from '#demo/agencies/agencyBook'
import type { Scope } from '#demo/core/world'
import { devices } from '#demo/devices/deviceBook'
import { welcomeTexts } from '#demo/ec/appearance/looks'
import { projects } from '#demo/ec/appointments/appointmentBook'
import { costumes } from '#demo/ec/costumes/costumeBook'
import { facilities } from '#demo/ec/facilities/facilityBook'
import { guidePoints } from '#demo/ec/guide/pointBook'
import { guides } from '#demo/ec/tourGuides/guideBook'
import { otaChannels } from '#demo/otaChannels/otaBook'
import { repairStaff } from '#demo/repairs/staffBook'
import { ticketTypes } from '#demo/tickets/ticketTypes'
import { openClient, screen, waitFor, within } from '#testing'
import { ApiError, NO_REPLY } from '@/core/http'
import { useRecordForm } from './recordForm'

it('the form saves a line that was added to a list after `reloadUnedited`', async () => {
  const record = { lines: ['甲'] }
  const { form, save, reloadUnedited } = useRecordForm(
    { lines: [] as string[] },
    {
      // The copy matters: with the same array in form and record, the push alone would change the
      // record, and the test would pass without a save.
      formOf: ({ lines }) => ({ lines: [...lines] }),
      read: async () => record,
      send: async (typed) => Object.assign(record, typed),
      isFresh: true,
    },
  )
  await reloadUnedited()
  form.value.lines.push('乙')
  await save()
  expect(record.lines).toEqual(['甲', '乙'])
})

it('the form saves over its own change that got no response, but not over a colleague’s change', async () => {
  const record = { text: '老', phone: '1' }
  let responsesLeft = 2 // The record is read twice; then the connection is lost.
  const respond = <Reply>(reply: Reply) => {
    if (responsesLeft-- > 0) return reply
    throw new ApiError({ code: NO_REPLY })
  }
  const { form, save } = useRecordForm(record, {
    formOf: (note) => ({ ...note }),
    read: async () => respond({ ...record }),
    send: async (typed) => {
      // Written before `respond` can throw: the change arrives, and only its reply is lost. The
      // text is trimmed, so the record differs from what was typed by a blank.
      Object.assign(record, typed, { text: typed.text.trim() })
      respond(true)
    },
    successMessage: '已保存',
  })

  form.value.text = '甲 '
  expect(await save()).toBeUndefined()
  responsesLeft = Infinity
  form.value.text = '甲，请早点来'
  // The record now says 甲 instead of 老, which could look like a colleague's change; the form must
  // know it for its own.
  expect(await save()).toBeTruthy()
  expect(record).toEqual({ text: '甲，请早点来', phone: '1' })

  record.phone = '2'
  form.value.text = '乙'
  const third = save()
  ;(await screen.findByText('知道了')).click()
  expect(await third).toBeFalsy()
  // What was typed stays, and the colleague's phone number comes in beside it. Only the next save
  // writes the new text.
  expect(form.value).toEqual({ text: '乙', phone: '2' })
  await waitFor(() => expect(screen.queryByRole('dialog')).toBeNull())
  await save()
  expect(record).toEqual({ text: '乙', phone: '2' })
})

it.each([
  ['an amount with decimals', '50000.00', '70000', '70000.00'],
  ['a MAC address with other separators', '', 'a4-83-e7-11-00-01', 'A4:83:E7:11:00:01'],
  ['JSON on one line', '{"users":5}', '{\n  "users": 8\n}', '{"users":8}'],
])('the form recognises its own value when the service returns %s', async (_, old, typed, written) => {
  const record = { value: old, name: '甲' }
  const send = vi.fn(async ({ name }: typeof record) => Object.assign(record, { value: written, name }))
  const { form, save } = useRecordForm(record, {
    formOf: (one) => ({ ...one }),
    read: async () => ({ ...record }),
    send,
  })
  // The first save has to find its value in the service's notation. The second, which only changes
  // the name, must not take that notation for a colleague's change.
  send.mockImplementationOnce(async () => {
    record.value = written
    throw new ApiError({ code: NO_REPLY })
  })
  form.value.value = typed
  expect(await save()).toBeTruthy()
  form.value.name = '乙'
  expect(await save()).toBeTruthy()
  expect(record).toEqual({ value: written, name: '乙' })
})

it('a change is saved if the record shows it later, even if the second try gets no response either', async () => {
  const record = { name: '甲' }
  const { form, save } = useRecordForm(record, {
    formOf: ({ name }) => ({ name }),
    read: async () => ({ ...record }),
    send: () => Promise.reject(new ApiError({ code: NO_REPLY })),
  })
  form.value.name = '乙'
  expect(await save()).toBeFalsy()
  // The first try arrives late. The second save then counts although its own request fails as
  // well; the third changes nothing more, so the name in the record proves nothing for it.
  record.name = '乙'
  expect(await save()).toBeTruthy()
  expect(await save()).toBeFalsy()
})

it('a change without a response is saved if only a field is missing that the service never returns', async () => {
  const record = { name: '甲' }
  const { form, save } = useRecordForm(record, {
    // `formOf` gives an empty phone for whatever is read, so the typed number can never be found
    // again; the name alone has to prove the change.
    formOf: ({ name }) => ({ name, phone: '' }),
    read: async () => ({ ...record }),
    send: async ({ name }) => {
      record.name = name
      throw new ApiError({ code: NO_REPLY })
    },
  })
  Object.assign(form.value, { name: '乙', phone: '13800138000' })
  expect(await save()).toBeTruthy()
})

// The limit of accepting another notation: a 。 at the end is a difference that counts.
it('a change without a response is not saved if the record lacks it, even if it is only a full stop', async () => {
  const { form, save } = useRecordForm(
    { text: '请早点来' },
    {
      formOf: (one) => ({ ...one }),
      read: async () => ({ text: '请早点来' }),
      send: () => Promise.reject(new ApiError({ code: NO_REPLY })),
    },
  )
  form.value.text = '请早点来。'
  expect(await save()).toBeFalsy()
})

// The record stays as it was in each case. A name that differs by a blank proves nothing while the
// price is still 120, a cleared slot still says 上午 in the record, and a form that equals the
// record from the start shows no change at all.
it.each([
  ['the name has only got a blank at its end', { name: '成人票 ', price: 140 }],
  ['a choice was cleared', { slot: undefined }],
  ['no value was changed', {}],
])('a change is not taken for saved after an error of the service when %s', async (_, typed) => {
  const record = { name: '成人票', price: 120, slot: '上午' }
  const { form, save } = useRecordForm(record, {
    formOf: (one) => ({ ...one }),
    read: async () => ({ ...record }),
    send: () => Promise.reject(new ApiError({ code: 500 })),
  })
  Object.assign(form.value, typed)
  expect(await save()).toBeFalsy()
})

it('the form takes over a colleague’s new IP address after a refusal, even if only a zero was added', async () => {
  const record = { name: '甲', ip: '10.0.0.2' }
  const { form, save } = useRecordForm(record, {
    formOf: (one) => ({ ...one }),
    read: async () => ({ ...record }),
    send: () => Promise.reject(new ApiError({ code: 1001, refused: true })),
  })
  form.value.name = '乙'
  await save()
  // An added zero changes nothing in an amount like 70000.00, but it makes another address of this
  // one.
  record.ip = '10.0.0.20'
  const second = save()
  ;(await screen.findByText('知道了')).click()
  await second
  expect(form.value).toEqual({ name: '乙', ip: '10.0.0.20' })
})

it.each([null, 0])(
  'a number that was emptied to %s is found in the record without a response',
  async (none) => {
    const record: { limit?: number | null } = { limit: 5 }
    const { form, save } = useRecordForm(record, {
      // Null, 0 and an absent limit all become undefined here, so the emptied field must match a
      // record that reads back as undefined.
      formOf: ({ limit }): typeof record => ({ limit: limit || undefined }),
      read: async () => ({ ...record }),
      send: async (typed) => {
        Object.assign(record, typed)
        throw new TypeError('lost on the way back')
      },
    })
    form.value.limit = none
    expect(await save()).toBeTruthy()
  },
)

it('a change without a response is not saved if there is no record to read', async () => {
  const { save } = useRecordForm(
    { mode: 'REALNAME' },
    {
      formOf: (days) => ({ ...days }),
      // With nothing to compare, the form can't tell whether the change arrived, and must not
      // report a success.
      read: async () => undefined,
      send: () => Promise.reject(new ApiError({ code: NO_REPLY })),
      successMessage: '已保存',
    },
  )
  expect(await save()).toBeFalsy()
  expect(screen.queryByText('已保存')).toBeNull()
})

it('the form shows a long text that a colleague’s text has replaced, so that it can be copied', async () => {
  const written = '海边的老灯塔建于一九二一年，塔身用本地的青石砌成。'
  const { form, save } = useRecordForm(
    { intro: '' },
    {
      formOf: (one) => ({ ...one }),
      read: async () => ({ intro: '同事刚写的' }),
      send: async () => {},
      isFresh: true,
    },
  )
  form.value.intro = written
  const saving = save()
  // The dialog is the last place that still shows the typed text, as the form goes over to the
  // colleague's.
  await screen.findByText(new RegExp(written))
  ;(await screen.findByText('知道了')).click()
  expect(await saving).toBeFalsy()
  expect(form.value.intro).toBe('同事刚写的')
})

// `unusual` sets values that a form easily loses on the way in and out: a zero, a half, cents that
// don't make a whole hundred.
it.each<[path: string, book: (scope: Scope) => { all: () => object[] }, unusual: object]>([
  ['/admin/ticket/type', ticketTypes, {}],
  ['/admin/agency', agencies, { creditLimitCent: 50_050 }],
  ['/admin/ota', otaChannels, {}],
  ['/admin/device', devices, {}],
  ['/admin/repair-staff', repairStaff, { status: 0 }],
  ['/ec/admin/appointment/project', projects, { priceYuan: 88.5, dailyLimit: 0 }],
  ['/ec/admin/facility', facilities, { availableSpots: 0 }],
  ['/ec/admin/hanfu', costumes, { deposit: 0, status: 0 }],
  ['/ec/admin/tour-guide', guides, { price: 0, status: 0 }],
  ['/ec/admin/welcome', welcomeTexts, { loginOnly: 1, status: 0 }],
  ['/ec/admin/guide/poi', guidePoints, { status: 0 }],
])('the form on %s saves an unedited record without any change', async (path, book, unusual) => {
  const { user, service } = await openClient(path, {
    as: 'manager',
    prepare: ({ service }) => void Object.assign(book(service.world.tenant(1)).all()[0]!, unusual),
  })
  const first = () => book(service.world.tenant(1)).all()[0]!
  // A copy, as a record that the save changes in place would otherwise be compared with itself.
  const before = structuredClone(first())
  const [name] = ['name', 'content', 'channelName', 'sn'].flatMap((field) => Reflect.get(before, field) ?? [])
  const row = (await screen.findAllByText(name, { selector: 'td *' }))[0]!.closest('tr')!
  await user.click(within(row).getByText('编辑'))
  await user.click(await screen.findByText('保存'))
  // Until this message shows, the record may simply not have been written yet, and the comparison
  // would prove nothing.
  await waitFor(() => expect(document.querySelector('.el-message--success')).toBeTruthy())
  expect(first()).toEqual(before)
})
