/** The statuses that the buttons "上架" and "下架" set. `PRODUCT_STATUS` has others, such as drafts. */
export const ON_SALE = 1
export const OFF_SALE = 2
