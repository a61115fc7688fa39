/*
 * Tests the printed schedule from the week and the grid up to the finished HTML. Most cases go
 * through `sheetOf`, which builds a grid for two fixed days, renders it and parses the result, so
 * that they compare the cell texts a reader would see. Filling sheets is tested with plain letters
 * and numbers, because it needs no layout.
 */
import { expect, it } from 'vitest'
import type { RotaEntry } from '@/core/records/rota'
import { gridOf, weekOf } from './rotaGrid'
import { fillSheets, sheetPage, type SheetLook } from './rotaSheet'

const entry = (fields: Partial<RotaEntry> = {}): RotaEntry => ({
  scheduleId: 1,
  staffName: '周小满',
  staffNo: 'PW-101',
  scheduleDate: '2026-03-09',
  shiftName: '白班',
  ticketScope: 'ALL',
  ...fields,
})

function sheetOf(items: RotaEntry[], look: Partial<SheetLook> = {}, madeBy = '沈知远') {
  const html = String(
    sheetPage(
      gridOf({ dates: ['2026-03-08', '2026-03-09'], items }),
      { tenantName: '澄湾', madeAt: '2026-03-09 09:30:00', madeBy },
      { paper: 'a4-landscape', textSize: 'md', showScope: true, ...look },
    ),
  )
  const page = new DOMParser().parseFromString(html, 'text/html')
  // The template's line breaks and indentation end up in the cell texts, so they are removed
  // before comparing. Spaces within a line stay.
  const rows = [...page.querySelectorAll('tr')].map((row) =>
    [...row.children].map((cell) => cell.textContent.replace(/\s*\n\s*/g, '')),
  )
  return { html, page, rows }
}

// A Sunday belongs to the week that began six days earlier, and a week may cross the end of a
// year.
it.each([
  ['2026-01-07', '2026-01-05', '2026-01-11'],
  ['2026-01-11', '2026-01-05', '2026-01-11'],
  ['2027-01-01', '2026-12-28', '2027-01-03'],
])('%s lies in the week from %s to %s', (day, from, to) => {
  expect(weekOf(day)).toEqual([from, to])
})

// The third entry has the staff number and day of the first. It replaces the shift and hours, but
// the name stays 周小满, because the grid takes the name from a person's first entry.
it('prints one row per person, with the last of several entries for a day', () => {
  const { rows } = sheetOf([
    entry({ workStartTime: '08:00', workEndTime: '18:00' }),
    entry({ staffNo: 'ZD-101', staffName: '许海棠', scheduleDate: '2026-03-08' }),
    entry({ staffName: '周大满', shiftName: '晚班', workStartTime: '18:00' }),
  ])
  expect(rows).toEqual([
    ['姓名', '工号', '3/8周日', '3/9周一'],
    ['周小满', 'PW-101', '休', '晚班18:00~全类型'],
    ['许海棠', 'ZD-101', '白班~全类型', '休'],
  ])
})

it.each([
  [{ ticketScope: 'CUSTOM', ticketTypeNames: '成人票、儿童票' }, true, '白班~成人票、儿童票'],
  [{ ticketScope: 'CUSTOM' }, true, '白班~指定票型'],
  [{ ticketScope: 'CUSTOM' }, false, '白班~'],
] satisfies Array<[Partial<RotaEntry>, boolean, string]>)(
  'shows the entry %o with the option showScope %s',
  (fields, showScope, text) => {
    // Row 0 has the headings. In a row, name and number come first, so index 3 is the second day,
    // 9 March, the date of the entry.
    expect(sheetOf([entry(fields)], { showScope }).rows[1]![3]).toBe(text)
  },
)

// Heights are for a sheet of 100. 40 and 60 fill it exactly, while a third 40 doesn't fit into the
// 20 left after two. No rows still give one empty sheet.
it.each([
  ['fit exactly', [40, 60], [['a', 'b']]],
  ['need another sheet', [40, 40, 40], [['a', 'b'], ['c']]],
  ['are higher than a sheet', [120, 10], [['a'], ['b']]],
  ['do not exist', [], [[]]],
])('fills sheets with rows that %s', (_, heights, sheets) => {
  expect(fillSheets(['a', 'b', 'c'].slice(0, heights.length), heights, 100)).toEqual(sheets)
})

it('numbers the sheets, and repeats all headings on each', () => {
  const grid = gridOf({ dates: ['2026-03-09'], items: [entry(), entry({ staffNo: 'ZD-101' })] })
  const facts = { tenantName: '澄湾', madeAt: '', madeBy: '沈知远' }
  const look: SheetLook = { paper: 'a4-portrait', textSize: 'md', showScope: true }
  // Passes the sheets explicitly, one person on each. The head count must still be 2 on both, as
  // it comes from the whole grid.
  const html = String(sheetPage(grid, facts, look, [[grid.people[0]!], [grid.people[1]!]]))
  const sheets = [...new DOMParser().parseFromString(html, 'text/html').querySelectorAll('section')]
  expect(sheets.map((sheet) => sheet.textContent.match(/共 \d 人|PW-101|ZD-101|周一|第 \d 页/g))).toEqual([
    ['共 2 人', '周一', 'PW-101', '第 1 页'],
    ['共 2 人', '周一', 'ZD-101', '第 2 页'],
  ])
})

it('prints typed markup as plain text', () => {
  // Has a tag, both kinds of quotes and a ready-made entity. If `&amp;` weren't escaped again, it
  // would be read back as a plain `&`.
  const nasty = `<img src=x onerror="alert('1')">&amp;`
  const fields = { staffName: nasty, staffNo: nasty, shiftName: nasty, workStartTime: nasty }
  const custom = { ticketScope: 'CUSTOM' as const, ticketTypeNames: nasty }
  const { html, page, rows } = sheetOf([entry({ ...fields, ...custom })], {}, nasty)
  expect(html).not.toContain('<img')
  expect(rows[1]).toEqual([nasty, nasty, '休', `${nasty}${nasty}~${nasty}`])
  expect(page.querySelector('footer')!.textContent).toContain(`制表人：${nasty}`)
})
