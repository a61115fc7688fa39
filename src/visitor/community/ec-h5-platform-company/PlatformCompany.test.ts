/*
 * Checks the company page against a demo service whose records are changed before the page opens,
 * and then the two text helpers of its header and certificates directly.
 */
import { expect, it, test } from 'vitest'
import { openClient, screen } from '#testing'
import { companies, profileOf } from '#demo/ec/platformInfo/companyBook'
import { shortIntro, validityText } from './company'

const PATH = '/ec/h5/platform-company'

it('the company page links only certificate pictures with a safe URL', async () => {
  const line = { name: '营业性演出许可证', no: '', issuer: '', validUntil: '有效期至 2027-12-31' }
  await openClient(PATH, {
    prepare: ({ service }) => {
      profileOf(service.world.tenant(1))!.qualList = [
        { ...line, url: 'javascript:alert(1)' },
        { ...line, url: 'https://pictures.example/permit.png' },
      ]
    },
  })
  // Both certificates are counted and show their validity, but only the https one may become a
  // link.
  await screen.findByText('资质证书（2）')
  const links = [...document.querySelectorAll<HTMLAnchorElement>('a[target=_blank]')]
  expect(links.map(({ href }) => href)).toEqual(['https://pictures.example/permit.png'])
  expect(screen.getAllByText('有效期至 2027-12-31')).toHaveLength(2)
})

it('the company page shows an empty state for a company without a name', async () => {
  await openClient(PATH, {
    prepare: ({ service }) => {
      const book = companies(service.world.tenant(1))
      // Clears every company's name, so the result doesn't depend on which one the page shows.
      book.all().forEach(({ id }) => book.change(id, { companyName: '' }))
    },
  })
  await screen.findByText('平台暂未完善公司介绍与资质')
  expect(screen.queryByText('联系方式')).toBeNull()
})

// Exactly 60 characters stay whole, while the 61st gives way to an ellipsis.
test.each([
  ['一'.repeat(60), '一'.repeat(60)],
  ['一'.repeat(61), `${'一'.repeat(60)}…`],
  [' 东海之滨\n\n的公园 ', '东海之滨 的公园'],
])('shortIntro shortens %j', (intro, short) => expect(shortIntro(intro)).toBe(short))

// The second text brings its own prefix and a full-width colon, which must go before the prefix is
// added.
test.each([
  ['2027-12-31', '有效期至 2027-12-31'],
  ['有效期至：长期', '有效期至 长期'],
])('validityText shows %j with a single "有效期至"', (until, text) => expect(validityText(until)).toBe(text))
