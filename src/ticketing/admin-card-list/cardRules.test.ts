/*
 * Checks the rules behind the card page without rendering it: which actions a card's state allows,
 * and how the form for a new card becomes a request. The form cases share one form with untidy
 * input, such as stray spaces and a family row without an ID number.
 */
import { describe, expect, it } from 'vitest'
import type { CardStatus } from '@/core/records/cards'
import { actionsOf } from './cardActions'
import { issueKey, missingFieldMessage, newForm, requestOf } from './cardIssueForm'

// The expected actions are compared in order, too.
it.each<[string, [activateStatus: number, refundStatus: number, status: CardStatus], string[]]>([
  ['a new card', [0, 0, 1], ['activate', 'refund', 'freeze']],
  ['a new card reported lost', [0, 0, 0], ['refund', 'unfreeze']],
  ['a new card that the service froze', [0, 0, 2], ['refund']],
  ['an activated card', [1, 0, 1], ['freeze']],
  ['an activated card reported lost', [1, 0, 0], ['unfreeze']],
  ['a refunded card', [0, 1, 3], []],
])('offers the actions that are allowed for %s', (_name, [activateStatus, refundStatus, status], actions) => {
  expect(actionsOf({ activateStatus, refundStatus, status })).toEqual(actions)
})

it('creates a new idempotency key each time, in the format of the service', () => {
  expect(issueKey()).toMatch(/^card-issue-\d{13}-[0-9a-z]{6}$/)
  // Both keys may carry the same millisecond, so the difference rests on the six random
  // characters, about 2.2 billion combinations.
  expect(issueKey()).not.toBe(issueKey())
})

describe('the request for a new card', () => {
  const holder = { cardProductId: 7, memberName: ' 叶初晴 ', memberPhone: '', certNo: '110105199001010011' }
  const child = { name: '叶小满', idNo: '110105201901010011 ', phone: ' ', relation: 'CHILD' } as const
  // The second family row has a blank ID number and must be dropped.
  const form = { ...newForm(), ...holder, family: [child, { ...child, idNo: ' ' }] }

  it('contains the main holder first, and only members with name and ID number', () => {
    // A blank phone stays an empty text for the holder but becomes undefined for family members.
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

  it('has no members if the card is for one person or no one else was entered', () => {
    // With a limit of one person, even a completely filled in family row is left out.
    expect(requestOf(form, 1).members).toBeUndefined()
    expect(requestOf({ ...form, family: [] }, 4).members).toBeUndefined()
  })

  it.each([
    [{ cardProductId: undefined }, '请选择卡产品'],
    [{ memberName: ' ' }, '请填写持卡人姓名'],
    [{ certNo: ' ' }, '请填写身份证号码'],
    [{}, undefined],
  ])('reports missing fields: %o', (gap, sentence) => {
    expect(missingFieldMessage({ ...form, ...gap })).toBe(sentence)
  })
})
