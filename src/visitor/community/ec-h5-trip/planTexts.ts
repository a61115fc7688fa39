/*
 * Turns a trip plan into two forms: a single string for the clipboard, and a list of styled lines
 * that the picture code first measures and then draws from top to bottom. Both share the summary,
 * the figures and the rounding of money, so the amounts agree. Both treat a missing itinerary or
 * missing notices as empty, and show the heading of the notices only if there are some.
 */
import type { Cents } from '@/core/lib/money'
import type { TripNotice, TripPlanRecord } from '@/core/records/ec/trips'

/**
 * Rounds to the nearest yuan, so 12_050 cents become "121". A missing amount counts as 0.
 */
export const wholeYuan = (cents: Cents | undefined): string => String(Math.round((cents ?? 0) / 100))
/**
 * Expects a fraction, not a percentage: 0.256 becomes "26%".
 */
export const wholePercent = (fraction: number | undefined): string => `${Math.round((fraction ?? 0) * 100)}%`
/**
 * An empty text also falls back, which ?? wouldn't do.
 */
export const levelTextOf = ({ levelText }: TripNotice): string => levelText || '提示'

const summaryOf = ({ startDate, dayCount, transportText, score }: TripPlanRecord) =>
  `${startDate} 出发 · ${dayCount} 天 · ${transportText} · 适配度 ${score}`

const figuresOf = ({ totalKm, estCostCent }: TripPlanRecord) =>
  `约 ${totalKm} km · 预算 ¥${wholeYuan(estCostCent)}`

/** The plan as text, for the clipboard. */
export function planAsText(plan: TripPlanRecord): string {
  // The last entry of the list below is an empty string in every case, so the text ends with a
  // line break.
  const notices = plan.notices ?? []
  return [
    `${plan.planTitle}（${plan.planNo}）`,
    summaryOf(plan),
    figuresOf(plan),
    '',
    ...(plan.itinerary ?? []).flatMap(({ day, date, weekday, theme, nodes }) => [
      `D${day} ${date} ${weekday}｜${theme}`,
      ...nodes.map(
        ({ period, title, priceCent, durationMin }) =>
          `  ${period} ${title}${priceCent ? `（¥${wholeYuan(priceCent)}）` : ''}｜${durationMin}分钟`,
      ),
      '',
    ]),
    ...(notices.length ? ['【注意事项提醒】'] : []),
    ...notices.flatMap((notice) => [
      `${notice.no}. [${levelTextOf(notice)}] ${notice.title}`,
      `   ${notice.content}`,
    ]),
    ...(notices.length ? [''] : []),
  ].join('\n')
}

/** A line of the picture. */
export interface Line {
  text: string
  /**
   * Font size in CSS pixels. It also sets the line height in the picture: 34 from size 20 up, 20
   * for size 12 or less, otherwise 26.
   */
  size: number
  bold?: boolean
  grey?: boolean
}

/**
 * Nothing is drawn for it, but its line height still moves the following lines down.
 */
const gap = (size: number): Line => ({ text: '', size })

/** A canvas doesn't wrap text, so long texts are split into lines here. */
const wrapText = (content: string): string[] => content.match(/.{1,30}/gsu) ?? ['']

/**
 * Leaves out the durations that the clipboard text has, and ends with a note on the plan's origin.
 * Only the contents of notices are wrapped; each other text is one line.
 */
export function planAsLines(plan: TripPlanRecord): Line[] {
  const notices = plan.notices ?? []
  return [
    { text: plan.planTitle, size: 22, bold: true },
    { text: summaryOf(plan), size: 14 },
    { text: `${figuresOf(plan)} · 行程单号 ${plan.planNo}`, size: 13, grey: true },
    gap(8),
    ...(plan.itinerary ?? []).flatMap(({ day, date, weekday, theme, nodes }) => [
      { text: `D${day}  ${date} ${weekday}  ${theme}`, size: 16, bold: true },
      ...nodes.map(({ period, title, priceCent }) => ({
        text: `  ${period}  ${title}${priceCent ? `  ¥${wholeYuan(priceCent)}` : ''}`,
        size: 14,
      })),
      gap(6),
    ]),
    ...(notices.length ? [{ text: '注意事项提醒', size: 16, bold: true }] : []),
    ...notices.flatMap((notice) => [
      { text: `【${levelTextOf(notice)}】${notice.title}`, size: 13, bold: true },
      ...wrapText(notice.content).map((piece) => ({ text: `  ${piece}`, size: 12 })),
      gap(4),
    ]),
    { text: '本行程由平台行程规划小模型生成，仅供参考', size: 12, grey: true },
  ]
}
