/*
 * Checks that an area survives the way into the form and back again.
 */
import { expect, it } from 'vitest'
import type { ScenicProfileWrite } from '@/core/records/scenic'
import { formOf, writeOf } from './profileForm'

/**
 * Coordinates are texts, so the trailing zeros of `120.2100` must not get lost.
 */
const full: ScenicProfileWrite = {
  scenicId: 7,
  name: '澄湾岩汐',
  province: '福建',
  city: '宁德市',
  address: '望海路 1 号',
  longitude: '120.2100',
  latitude: '26.90',
  category: 'GEOPARK',
  qualityLevel: '5A',
  manageLevel: 'NATIONAL',
  openTime: '08:00-17:30',
  contactPhone: '0593-6600001',
  multiEntryFlag: 1,
  kioskCount: 4,
  handheldCount: 6,
  status: 0,
}
/**
 * Empty fields must return as null, although the form holds them as empty texts.
 */
const bare: ScenicProfileWrite = {
  scenicId: 7,
  name: '澄湾岩汐',
  province: null,
  city: null,
  address: null,
  longitude: null,
  latitude: null,
  category: null,
  qualityLevel: null,
  manageLevel: null,
  openTime: null,
  contactPhone: null,
  multiEntryFlag: 0,
  kioskCount: 0,
  handheldCount: 0,
  status: 1,
}

// In the last case the absent fields become null or 0, and the absent status becomes 1.
it.each([
  ['with every field', full, full],
  ['with nothing but a name', bare, bare],
  ['without a status', { scenicId: 7, name: '澄湾岩汐' }, bare],
])('keeps an area %s unchanged in the form', (_name, area, expected) => {
  expect(writeOf(formOf(area), 7)).toEqual(expected)
})
