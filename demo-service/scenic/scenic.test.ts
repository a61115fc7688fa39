/*
 * Checks the rules for saving and closing a scenic area through the client API, signed in as a
 * manager.
 */
import { expect, it } from 'vitest'
import { callAs } from '#testing'
import { scenicProfileApi } from '@/core/api/scenic'
import type { ScenicProfileWrite } from '@/core/records/scenic'

const MAIN_AREA = 1

/**
 * Loads the stored profile, takes out its lists and lays `changes` over the rest, so a test names
 * only the field it is about.
 */
const save = async (changes: Partial<ScenicProfileWrite>) => {
  const { spots: _, gates: __, staffs: ___, ...stored } = await scenicProfileApi.detail(MAIN_AREA)
  return scenicProfileApi.save({ ...stored, ...changes } as ScenicProfileWrite)
}

it.each([
  ['taken offline', () => scenicProfileApi.remove(MAIN_AREA)],
  ['switched off in its form', () => save({ status: 0 })],
])('refuses to close an area that still sells tickets when it is %s', async (_, close) => {
  await callAs('manager')
  await expect(close()).rejects.toThrow('个在售票型，请先下架')
  // Read again, to show that the refused request changed nothing.
  expect((await scenicProfileApi.detail(MAIN_AREA)).status).toBe(1)
})

it('accepts a name of the maximum length in the form', async () => {
  await callAs('manager')
  const name = '澄'.repeat(64)
  expect(await save({ name })).toMatchObject({ name })
})
