import { expect, signInAs, test } from './demo'

/** Takes from the browser what engines had learnt after Chrome 87, the oldest that terminals embed. */
function forget(): void {
  const later: Array<[object, string]> = [
    [Array.prototype, 'at findLast findLastIndex toSorted toReversed toSpliced with'],
    [Object.getPrototypeOf(Uint8Array.prototype), 'at findLast findLastIndex toSorted toReversed with'],
    [String.prototype, 'at isWellFormed toWellFormed'],
    [Object, 'hasOwn groupBy'],
    [Map, 'groupBy'],
    [Promise, 'withResolvers try'],
    [Set.prototype, 'union intersection difference isSubsetOf isSupersetOf isDisjointFrom'],
    [Response, 'json'],
    [URL, 'canParse parse'],
    [AbortSignal, 'abort timeout any'],
    [AbortSignal.prototype, 'throwIfAborted'],
    [Element.prototype, 'checkVisibility'],
    [Crypto.prototype, 'randomUUID'],
    [globalThis, 'structuredClone reportError'],
  ]
  for (const [owner, names] of later) for (const name of names.split(' ')) Reflect.deleteProperty(owner, name)
}

test('the client works on the engine of an old terminal', async ({ page }) => {
  const problems: string[] = []
  page.on('pageerror', (error) => problems.push(error.message))
  page.on('console', (line) => line.text().includes('[unhandled]') && problems.push(line.text()))
  await page.addInitScript(forget)

  await page.goto('/ec/h5/ticket')
  await expect(page.getByText('成人票').first()).toBeVisible()
  await signInAs(page, 'manager')
  await expect(page.locator('canvas').first()).toBeVisible()
  for (const [path, text] of [
    ['/admin/ticket/stock', '成人票'],
    ['/admin/ticket/schedule', '周小满'],
    ['/admin/order/list', '成人票'],
    ['/seller/sell', '成人票'],
    ['/gate', '核验'],
    ['/checker', '等待核验'],
  ] as const) {
    await page.goto(path)
    await expect(page.getByText(text).first()).toBeVisible()
  }
  expect(await page.evaluate(() => [3, 1, 2].toSorted().with(-1, 9).at(-1))).toBe(9)
  expect(problems).toEqual([])
})
