/*
 * What a password must be. Each rule speaks in its own words; the service looks again with the same rules.
 *
 *     const { accepted, tip } = PASSWORD_RULES.staff.judge(password)
 */
const LEAST = 8
const MOST = 32

const CLASSES: Array<[label: string, pattern: RegExp]> = [
  ['小写字母', /[a-z]/],
  ['大写字母', /[A-Z]/],
  ['数字', /\d/],
]
const SPECIAL = /[^\w\s]/

export interface PasswordVerdict {
  accepted: boolean
  /** What is still missing, or how good it is. */
  tip: string
  /** How many kinds of characters it has, of how many that count. */
  kinds: number
  of: number
  /** 1 weak to 4 strong. */
  level: number
}

export interface PasswordRule {
  /** What a form says that refuses the password, where that isn't the tip. */
  refusal?: string
  judge: (password: string) => PasswordVerdict
}

const hasLength = ({ length }: string) => length >= LEAST && length <= MOST
const missingIn = (password: string) =>
  CLASSES.filter(([, pattern]) => !pattern.test(password)).map(([label]) => label)

/** For the accounts of a scenic area's staff: a special character makes it stronger. */
function judgeStaff(password: string): PasswordVerdict {
  const missing = missingIn(password)
  const special = SPECIAL.test(password)
  const kinds = CLASSES.length - missing.length + Number(special)
  const verdict = (accepted: boolean, level: number, tip: string) => ({ accepted, tip, kinds, of: 4, level })

  if (!hasLength(password)) return verdict(false, 1, `长度需 8–32 位（当前 ${password.length} 位）`)
  if (missing.length) return verdict(false, 2, `还缺少：${missing.join('、')}`)
  return special ? verdict(true, 4, '强度很高') : verdict(true, 3, '满足要求，加个特殊符号会更安全')
}

/** For the operator's own accounts: no blanks, which get lost when a password is passed on. */
const judgeCentre =
  (lengthTip: (password: string) => string) =>
  (password: string): PasswordVerdict => {
    const missing = missingIn(password)
    const kinds = CLASSES.length - missing.length
    const tip = /\s/.test(password)
      ? '密码不能包含空格'
      : !hasLength(password)
        ? lengthTip(password)
        : missing.length && `还缺少：${missing.join('、')}`
    const level = tip ? 1 + Math.min(kinds, 2) : 4
    return { accepted: !tip, tip: tip || '强度达标', kinds, of: CLASSES.length, level }
  }

export const PASSWORD_RULES = {
  staff: { judge: judgeStaff },
  centre: {
    refusal: '密码须为 8–32 位，且含大写字母、小写字母与数字',
    judge: judgeCentre(({ length }) => `长度需 8–32 位（当前 ${length} 位）`),
  },
  /** The centre's rule for a password that is set anew by SMS. */
  recovery: {
    refusal: '新密码须为 8–32 位，且含大写字母、小写字母与数字',
    judge: judgeCentre(() => '长度需 8–32 位'),
  },
} satisfies Record<string, PasswordRule>

/** What is wrong with a password that somebody chooses for themselves, if anything. */
export function ownPasswordProblem({ length }: string): string | undefined {
  if (length < 6) return '新密码至少 6 位'
  if (length > 64) return '新密码最多 64 位'
}
