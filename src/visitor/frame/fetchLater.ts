/** One request, whoever needs a part of it first. */
export const later = () => import('./later')
