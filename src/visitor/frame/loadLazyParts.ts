/** Loads the lazy parts of the frame; all callers share one request. */
export const loadLazyParts = () => import('./lazyParts')
