import { describe, expect, it } from 'vitest'
import type { CardStatus } from '@/core/records/cards'
import { actionsOf } from './cardActions'
import { issueKey, missingIn, newForm, requestOf } from './cardIssueForm'

it.each<[string, [activateStatus: number, refundStatus: number, status: CardStatus], string[]]>([
  ['a new card', [0, 0, 1], ['activate', 'refund', 'freeze']],
  ['a new card reported lost', [0, 0, 0], ['refund', 'unfreeze']],
  ['a new card that the service froze', [0, 0, 2], ['refund']],
  ['an activated card', [1, 0, 1], ['freeze']],
  ['an activated card reported lost', [1, 0, 0], ['unfreeze']],
  ['a refunded card', [0, 1, 3], []],
])('offers for %s what its state allows', (_name, [activateStatus, refundStatus, status], actions) => {
  expect(actionsOf({ activateStatus, refundStatus, status })).toEqual(actions)
})

it('names each press of its button, as the service reads it', () => {
  expect(issueKey()).toMatch(/^card-issue-\d{13}-[0-9a-z]{6}$/)
  expect(issueKey()).not.toBe(issueKey())
})

describe('the order for a new card', () => {
  const holder = { cardProductId: 7, memberName: ' 叶初晴 ', memberPhone: '', certNo: '110105199001010011' }
  const child = { name: '叶小满', idNo: '110105201901010011 ', phone: ' ', relation: 'CHILD' } as const
  const form = { ...newForm(), ...holder, family: [child, { ...child, idNo: ' ' }] }

  it('names the main holder first, and nobody without a name and an ID number', () => {
    const { members } = requestOf(form, 4)
    expect(members).toEqual([
      {
        name: '叶初晴',
        idNo: holder.certNo,
        phone: '',
        certType: 'idcard',
        relation: 'SELF',
        primary: true,
      },
      { name: '叶小满', idNo: '110105201901010011', phone: undefined, relation: 'CHILD' },
    ])
  })

  it('has no members when the card is for one person, or nobody else was entered', () => {
    expect(requestOf(form, 1).members).toBeUndefined()
    expect(requestOf({ ...form, family: [] }, 4).members).toBeUndefined()
  })

  it.each([
    [{ cardProductId: undefined }, '请选择卡产品'],
    [{ memberName: ' ' }, '请填写持卡人姓名'],
    [{ certNo: ' ' }, '请填写身份证号码'],
    [{}, undefined],
  ])('waits for what is missing: %o', (gap, sentence) => {
    expect(missingIn({ ...form, ...gap })).toBe(sentence)
  })
})
