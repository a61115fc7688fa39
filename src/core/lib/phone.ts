/** Hides the middle of a phone number: "139****0007". */
export const maskPhone = (phone = ''): string => phone.replace(/^(\d{3})\d{4}/, '$1****')
