/** Chinese keyboards can type digits and letters in full width, which no service finds: "１２Ｘ" gives "12X". */
export const halfWidth = (typed: string): string => typed.normalize('NFKC')

/** People copy their number with blanks, and write its last letter small. */
export const plainCertNo = (typed: string): string => halfWidth(typed).replace(/\s/g, '').toUpperCase()
