/** Statuses of a product that can be switched with a button. Drafts and products in review have others. */
export const ON_SALE = 1
export const OFF_SALE = 2
