import type { Locator } from '@playwright/test'

/**
 * A double click, whose second half finds the page that the first one has changed. The clicks bear the time
 * stamps of a hand, however long the machine takes for the change.
 */
export async function doubleClick(
  button: Locator,
  changed: () => Promise<unknown>,
  apartS = 0.2,
): Promise<void> {
  await button.click({ trial: true }) // It may still be moving into its place.
  const { x, y, width, height } = (await button.boundingBox())!
  const browser = await button.page().context().newCDPSession(button.page())
  const start = Date.now() / 1000
  for (const clickCount of [1, 2]) {
    const press = { x: x + width / 2, y: y + height / 2, button: 'left', clickCount } as const
    const timestamp = start + (clickCount - 1) * apartS
    await browser.send('Input.dispatchMouseEvent', { ...press, type: 'mousePressed', timestamp })
    await browser.send('Input.dispatchMouseEvent', { ...press, type: 'mouseReleased', timestamp })
    await changed()
  }
}
