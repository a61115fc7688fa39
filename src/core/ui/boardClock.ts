/*
 * Formats a moment as separate date and time texts.
 */
import { clockTime } from '@/core/lib/dates'

/**
 * Sunday comes first because `getDay()` returns 0 for it.
 */
const WEEKDAYS = ['星期日', '星期一', '星期二', '星期三', '星期四', '星期五', '星期六']

/** "2027 年 1 月 3 日 星期日" and "08:05:09". */
export const clockTexts = (now: Date) => ({
  date: `${now.getFullYear()} 年 ${now.getMonth() + 1} 月 ${now.getDate()} 日 ${WEEKDAYS[now.getDay()]}`,
  time: clockTime(now),
})
