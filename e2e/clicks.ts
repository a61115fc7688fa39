import { expect, type Locator, type Page } from '@playwright/test'

/**
 * Returns a function that clicks at the button's present position, even if another element is there later. Each click
 * has a time stamp `atS` seconds after the start, however slow the machine is.
 */
export async function timedClicksOn(
  button: Locator,
): Promise<(atS: number, clickCount?: number) => Promise<void>> {
  await button.click({ trial: true }) // Waits until it has stopped moving.
  const { x, y, width, height } = (await button.boundingBox())!
  const browser = await button.page().context().newCDPSession(button.page())
  const start = Date.now() / 1000
  return async (atS, clickCount = 1) => {
    const click = { x: x + width / 2, y: y + height / 2, button: 'left', clickCount } as const
    const timestamp = start + atS
    await browser.send('Input.dispatchMouseEvent', { ...click, type: 'mousePressed', timestamp })
    await browser.send('Input.dispatchMouseEvent', { ...click, type: 'mouseReleased', timestamp })
  }
}

/** A double click whose second click hits the page that the first one has changed. */
export async function doubleClick(
  button: Locator,
  waitForChange: () => Promise<unknown>,
  apartS = 0.2,
): Promise<void> {
  const click = await timedClicksOn(button)
  for (const clickCount of [1, 2]) {
    await click((clickCount - 1) * apartS, clickCount)
    await waitForChange()
  }
}

/** Clicks a button that replaces the last one at the same position. Without the pause, the click would be ignored. */
export async function clickAfterPause(page: Page, name: string): Promise<void> {
  const button = page.getByRole('button', { name, exact: true })
  await expect(button).toBeEnabled()
  await page.waitForTimeout(1000)
  await button.click()
}
