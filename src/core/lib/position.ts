/** Additional time for the user to answer the browser's permission dialog. */
const PERMISSION_MS = 15_000

/**
 * The device's position; undefined if the user refuses or it takes too long. The browser measures `options.timeout`
 * only from the moment when the user allows access. So this function has its own time limit, for a permission dialog
 * that stays open.
 */
export const currentPosition = (options: PositionOptions): Promise<GeolocationCoordinates | undefined> =>
  new Promise((resolve) => {
    const giveUp = () => resolve(undefined)
    if (options.timeout) setTimeout(giveUp, PERMISSION_MS + options.timeout)
    navigator.geolocation.getCurrentPosition(({ coords }) => resolve(coords), giveUp, options)
  })
