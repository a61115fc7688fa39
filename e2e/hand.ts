import { expect, type Locator, type Page } from '@playwright/test'

/**
 * Clicks at the place where a button stands now, whatever stands there later. The clicks bear the time stamps of a
 * hand, `atS` seconds after the start, however long the machine takes.
 */
export async function handOn(button: Locator): Promise<(atS: number, clickCount?: number) => Promise<void>> {
  await button.click({ trial: true }) // It may still be moving into its place.
  const { x, y, width, height } = (await button.boundingBox())!
  const browser = await button.page().context().newCDPSession(button.page())
  const start = Date.now() / 1000
  return async (atS, clickCount = 1) => {
    const press = { x: x + width / 2, y: y + height / 2, button: 'left', clickCount } as const
    const timestamp = start + atS
    await browser.send('Input.dispatchMouseEvent', { ...press, type: 'mousePressed', timestamp })
    await browser.send('Input.dispatchMouseEvent', { ...press, type: 'mouseReleased', timestamp })
  }
}

/** A double click, whose second half finds the page that the first one has changed. */
export async function doubleClick(
  button: Locator,
  changed: () => Promise<unknown>,
  apartS = 0.2,
): Promise<void> {
  const click = await handOn(button)
  for (const clickCount of [1, 2]) {
    await click((clickCount - 1) * apartS, clickCount)
    await changed()
  }
}

/** Presses what a new page shows in the place of the last button, after the look without which no press counts. */
export async function pressOn(page: Page, name: string): Promise<void> {
  const button = page.getByRole('button', { name, exact: true })
  await expect(button).toBeEnabled()
  await page.waitForTimeout(1000)
  await button.click()
}
