/*
 * Checks the edge node figures and backup text with small nodes, where missing fields matter as
 * much as given ones.
 */
import { expect, it } from 'vitest'
import type { EdgeNode } from '@/core/records/cloud'
import { backupText, edgeFigures } from './edgeFigures'

/**
 * Has no counts, flag or backup, so each test adds only the fields it is about.
 */
const node = { node_name: '东门', node_code: 'E1', app_version: '1' }
const valuesOf = (nodes: Array<Partial<EdgeNode>>) =>
  edgeFigures(
    nodes.map((one) => ({ ...node, ...one })),
    '2026-01-31',
  ).map(({ value }) => value)

it('counts online nodes, and nodes with a backup of the local day', () => {
  const nodes = [
    { order_count: 1200, last_backup_at: '2026-01-31T03:00:00' },
    { offline_flag: 0, last_backup_at: '2026-01-30T03:00:00' },
    { offline_flag: 1, order_count: 34 },
    { offline_flag: true },
  ]
  // Of four nodes, 1 and true both mean offline, leaving two online. One backup is from the given
  // day, and 1200 + 34 orders give 1,234.
  expect(valuesOf(nodes)).toEqual([4, 2, 2, 1, '1,234'])
  expect(edgeFigures([node]).at(-1)).toMatchObject({ value: '0', hint: '核销 0 次' })
})

// The file decides whether a backup is shown. A time alone is not enough, and a file without a
// time gets a dash.
it.each([
  [{ last_backup_at: '2026-01-31T03:00:12.345' }, '尚未上报备份'],
  [{ last_backup_at: '2026-01-31T03:00:12.345Z', last_backup_file: 'a.gz' }, '2026-01-31 03:00:12 · a.gz'],
  [{ last_backup_file: 'a.gz' }, '— · a.gz'],
])('shows the last backup of %j', (fields, text) => {
  expect(backupText({ ...node, ...fields })).toBe(text)
})
