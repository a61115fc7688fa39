/** The weather shown when no forecast can be had. */
export const STATIC_WEATHER = { icon: '☀️', temp: 28 }
