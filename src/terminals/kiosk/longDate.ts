const format = new Intl.DateTimeFormat('zh-CN', {
  year: 'numeric',
  month: 'long',
  day: 'numeric',
  weekday: 'long',
})

/** Formats a date such as "2026年1月31日星期六". */
export const longDate = (time: Date): string => format.format(time)
