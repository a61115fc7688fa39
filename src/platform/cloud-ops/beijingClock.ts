const WEEKDAYS = ['日', '一', '二', '三', '四', '五', '六']
const EIGHT_HOURS_MS = 8 * 3600_000

/** Beijing's date and time, whatever zone the machine is set to. */
export function beijingClock(now: Date): { date: string; time: string } {
  const there = new Date(now.getTime() + EIGHT_HOURS_MS)
  const [year, month, day] = [there.getUTCFullYear(), there.getUTCMonth() + 1, there.getUTCDate()]
  return {
    date: `${year} 年 ${month} 月 ${day} 日 星期${WEEKDAYS[there.getUTCDay()]}`,
    time: there.toISOString().slice(11, 19),
  }
}
