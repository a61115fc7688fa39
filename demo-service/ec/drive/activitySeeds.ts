/*
 * Builds the demo's drive activities and their signups from one table, so that both always match.
 * Dates are relative to the scope's today, which keeps coming activities in the future and the
 * past one in the past. Activities and signups are linked by position: the first entry becomes
 * activity 1, and its signups refer to that number.
 */
import type { DriveActivityWrite } from '../../../src/core/records/ec/drive'
import { createDice } from '../../core/dice'
import { makeVisitor } from '../../core/visitors'
import type { Scope } from '../../core/world'
import type { Activity, Signup } from './driveBook'

type Seed = Pick<DriveActivityWrite, 'activityTitle' | 'quota'> &
  Partial<DriveActivityWrite> & {
    /** Days from today to the start; negative for a past activity. */
    ahead: number
    /** Number of people of each signup. */
    parties: number[]
  }

/**
 * Signups of the third entry add up to 2 + 3 + 3 = 8, its whole quota. The fourth is cancelled
 * (status 4), the last has ended (status 3).
 */
const SEEDS: Seed[] = [
  {
    activityTitle: '环岛东线追日出',
    routeId: 1,
    ahead: 5,
    quota: 30,
    feeYuan: 88,
    gatherPoint: '澄湾镇游客中心停车场 P2',
    contactName: '周启航',
    contactPhone: '13900010206',
    content:
      '费用含早餐、车队对讲机与随队摄影。\n车辆请提前加满油或充满电，出发前一晚领队会在群里发布天气与编队。',
    parties: [2, 4, 3, 1, 2, 5],
  },
  {
    activityTitle: '渔村慢行 · 亲子赶海',
    routeId: 3,
    ahead: 9,
    quota: 12,
    feeYuan: 0,
    gatherPoint: '老码头牌坊',
    contactName: '林海燕',
    contactPhone: '13900010207',
    content: '按潮汐表安排，退潮后下滩 2 小时。请给孩子带换洗衣物与防滑鞋。',
    parties: [3, 4, 2],
  },
  {
    activityTitle: '山海穿越 · 老司机专场',
    routeId: 2,
    ahead: 12,
    quota: 8,
    feeYuan: 168,
    gatherPoint: '宁波市区城东客运站',
    contactName: '高岭',
    parties: [2, 3, 3],
  },
  {
    activityTitle: '灯塔夜行与星空露营',
    ahead: 16,
    quota: 40,
    feeYuan: 58.5,
    status: 4,
    parties: [2, 2],
  },
  {
    activityTitle: '环岛东线赏潮车队',
    routeId: 1,
    ahead: -24,
    quota: 24,
    feeYuan: 88,
    status: 3,
    gatherPoint: '澄湾镇游客中心停车场 P2',
    contactName: '周启航',
    contactPhone: '13900010206',
    parties: [2, 5, 4, 3, 4, 2],
  },
]

/**
 * The entry is spread last so that its own fee and status replace the defaults. Start offset and
 * parties are taken out first, as they aren't fields of an activity.
 */
export const activitySeeds = (scope: Scope): Array<Partial<Activity>> =>
  SEEDS.map(({ ahead, parties: _people, ...activity }, index) => ({
    id: index + 1,
    feeYuan: 0,
    status: 1,
    viewCount: 60 + activity.quota * 7,
    startTime: `${scope.day(ahead)} 08:00:00`,
    endTime: `${scope.day(ahead)} 17:30:00`,
    signupDeadline: `${scope.day(ahead - 1)} 18:00:00`,
    ...activity,
  }))

/** The demo visitor joined the past activity. The newest signup of each coming one waits for confirmation. */
export function signupSeeds(scope: Scope): Array<Partial<Signup>> {
  const dice = createDice(21)
  return SEEDS.flatMap(({ ahead, feeYuan = 0, parties }, activity) =>
    parties.map((peopleCount, party): Partial<Signup> => {
      // Also drawn for the demo visitor, whose name and phone then replace the result.
      const { name, phone } = makeVisitor(dice)
      const isDemoVisitor = ahead < 0 && party === 0
      // One signup per day, ending the day before today or before a past activity. Six parties
      // give -6 to -1 for a coming activity, and -30 to -25 for the one 24 days ago.
      const dayOffset = Math.min(ahead, 0) - parties.length + party
      // User ids stay distinct as long as an activity has at most 100 parties. A car takes up to 4
      // people, so a party of 5 brings 2. The fee is per person.
      return {
        activityId: activity + 1,
        userId: isDemoVisitor ? 9 : 900_000 + activity * 100 + party,
        signupNo: `ZJ${scope.day(dayOffset).slice(2).replaceAll('-', '')}${activity + 1}${String(party + 1).padStart(4, '0')}`,
        contactName: isDemoVisitor ? '叶初晴' : name,
        contactPhone: isDemoVisitor ? '13900010009' : phone,
        peopleCount,
        carCount: Math.ceil(peopleCount / 4),
        carPlate: dice.chance(0.6) ? `闽J·${10_000 + dice.below(90_000)}` : undefined,
        remark: dice.chance(0.3) ? '有 1 位老人，希望安排在车队前段' : undefined,
        feeYuan: feeYuan * peopleCount,
        status: ahead > 0 && party === parties.length - 1 ? 0 : 1,
        signupTime: scope.time(dayOffset * 86_400_000),
      }
    }),
  )
}
