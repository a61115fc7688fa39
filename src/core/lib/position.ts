/** Where this device is. Nothing when its user doesn't want to say, or it takes too long. */
export const currentPosition = (options: PositionOptions): Promise<GeolocationCoordinates | undefined> =>
  new Promise((resolve) =>
    navigator.geolocation.getCurrentPosition(
      ({ coords }) => resolve(coords),
      () => resolve(undefined),
      options,
    ),
  )
