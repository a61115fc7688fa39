const QUESTION_MS = 15_000

/**
 * Where this device is. Nothing when its user doesn't want to say, or it takes longer than `timeout`. That runs
 * from the user's answer; a question of the browser that is left open ends the wait, too.
 */
export const currentPosition = (options: PositionOptions): Promise<GeolocationCoordinates | undefined> =>
  new Promise((resolve) => {
    const giveUp = () => resolve(undefined)
    if (options.timeout) setTimeout(giveUp, QUESTION_MS + options.timeout)
    navigator.geolocation.getCurrentPosition(({ coords }) => resolve(coords), giveUp, options)
  })
