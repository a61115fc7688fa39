/*
 * Checks in three ways that the built client suits old browsers. One test deletes newer functions
 * before the client starts and then visits its main pages, one replaces the entry script by
 * something unreadable, and one lints the built style sheets without opening a page. The
 * exceptions that the lint accepts are collected in `harmless`.
 */
import css from '@eslint/css'
import { ESLint } from 'eslint'
import { expect, signInAs, test } from './demo'

/** Removes the functions that browsers have got since 2020: the oldest supported version doesn't have them. */
function removeNewFunctions(): void {
  // Pairs an object with the names to delete from it: prototypes for methods of instances,
  // constructors for static ones. The prototype above `Uint8Array.prototype` is shared by all
  // typed arrays. The list must stay inside the function, because `addInitScript` sends just the
  // function's source to the page.
  const newFunctions: Array<[object, string]> = [
    [Array.prototype, 'at findLast findLastIndex toSorted toReversed toSpliced with'],
    [Object.getPrototypeOf(Uint8Array.prototype), 'at findLast findLastIndex toSorted toReversed with'],
    [String.prototype, 'at isWellFormed replaceAll toWellFormed'],
    [Object, 'hasOwn groupBy'],
    [Map, 'groupBy'],
    [Promise, 'any withResolvers try'],
    [Set.prototype, 'union intersection difference isSubsetOf isSupersetOf isDisjointFrom'],
    [Response, 'json'],
    [URL, 'canParse parse'],
    [AbortSignal, 'abort timeout any'],
    [AbortSignal.prototype, 'throwIfAborted'],
    [Element.prototype, 'checkVisibility replaceChildren'],
    [HTMLDialogElement.prototype, 'close show showModal'],
    [Crypto.prototype, 'randomUUID'],
    [globalThis, 'structuredClone reportError'],
  ]
  // `Reflect.deleteProperty` returns false where `delete` would throw in strict mode, and a name
  // that the browser lacks does no harm.
  for (const [owner, names] of newFunctions)
    for (const name of names.split(' ')) Reflect.deleteProperty(owner, name)
}

test('the client works in the browser of an old terminal', async ({ page }) => {
  const problems: string[] = []
  // The listeners are added before the first page opens, so that errors during the start are
  // collected too.
  page.on('pageerror', (error) => problems.push(error.message))
  page.on('console', (line) => line.text().includes('[unhandled]') && problems.push(line.text()))
  // Runs in every new document before the page's own scripts, so the client meets the gaps from
  // its first line on.
  await page.addInitScript(removeNewFunctions)

  await page.goto('/ec/h5/ticket')
  await expect(page.getByText('成人票').first()).toBeVisible()
  await signInAs(page, 'manager')
  // Waits until the page after signing in has drawn something, before the loop leaves it.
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
  // Shows that the client has supplied the deleted functions itself: sorting gives [1, 2, 3],
  // `with(-1, 9)` gives [1, 2, 9], and `at(-1)` gives 9.
  expect(await page.evaluate(() => [3, 1, 2].toSorted().with(-1, 9).at(-1))).toBe(9)
  // Has to come before the next part, which makes scripts fail on purpose.
  expect(problems).toEqual([])

  await page.goto('/ec/h5/ticket')
  // Set after the page has loaded, so it hits just the scripts requested later, such as the one
  // for the page behind "我的". The client must then show a message that can be left again.
  await page.route('**/assets/*.js', (route) => route.abort())
  await page.getByRole('link', { name: '我的', exact: true }).click()
  await expect(page.getByText('页面没有加载成功')).toBeVisible()
  await page.getByText('返回').click()
  await expect(page.getByText('页面没有加载成功')).toBeHidden()
})

test('a browser that is too old shows a request to update it', async ({ page }) => {
  // The body is no valid JavaScript, so the entry script fails as a whole, as it would over syntax
  // that a browser doesn't know. The request to update must therefore come from somewhere else
  // than this script.
  await page.route('**/assets/index-*.js', (route) =>
    route.fulfill({ contentType: 'text/javascript', body: 'what it cannot read' }),
  )
  await page.goto('/')
  await expect(page.getByText('请升级浏览器')).toBeVisible()
})

/** Newer CSS that pages may use: without it they only look a little plainer, or the build has added an equivalent. */
const harmless = {
  allowProperties: (
    'accent-color appearance backdrop-filter backface-visibility color-scheme contain contain-intrinsic-size ' +
    'content-visibility image-rendering mask mask-image outline overscroll-behavior overscroll-behavior-x resize ' +
    'scroll-margin-bottom scroll-margin-top scroll-padding scroll-snap-stop scroll-snap-type scrollbar-color ' +
    'scrollbar-gutter scrollbar-width text-wrap user-select forced-color-adjust'
  ).split(' '),
  allowPropertyValues: {
    'align-content': ['end', 'start'],
    'align-self': ['start'],
    height: ['fit-content'],
    'overflow-wrap': ['anywhere'],
    width: ['fit-content'],
  },
  allowMediaConditions: ['forced-colors'],
  allowSelectors: ['focus-visible', 'has', 'is'],
}

test('no page needs CSS that the oldest supported browser lacks', async () => {
  // Uses the rules given here instead of the project's configuration file. `tolerant` lets the
  // parser recover from CSS it can't fully read, so that the rest of a sheet is still checked.
  const eslint = new ESLint({
    overrideConfigFile: true,
    ignore: false,
    overrideConfig: {
      files: ['**/*.css'],
      language: 'css/css',
      languageOptions: { tolerant: true },
      plugins: { css },
      rules: {
        'css/use-baseline': ['error', { available: 2020, ...harmless }],
        'no-restricted-syntax': [
          'error',
          { selector: '[name=is]:has(Combinator)', message: 'Its `:is()` takes single elements only.' },
          // Except for one selector of Element Plus, which only sets a colour under the mouse.
          {
            selector: '[name=not] [name=is]:not(:has([name=is-disabled]))',
            message: 'Its `:not()` takes no list.',
          },
        ],
      },
    },
  })
  const sheets = await eslint.lintFiles('dist/assets/*.css')
  // With no sheets the list of messages would be empty too, and the next check would pass without
  // having examined anything.
  expect(sheets.length).toBeGreaterThan(0)
  expect(sheets.flatMap(({ messages }) => messages.map(({ message }) => message))).toEqual([])
})
