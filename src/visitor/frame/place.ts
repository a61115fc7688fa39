/** Where the park is; the place shown as long as the visitor's own is not known. */
export const DEFAULT_PLACE = { name: '澄湾' }

/** The weather shown when no forecast can be had. */
export const STATIC_WEATHER = { icon: '☀️', temp: 28 }
