/*
 * The rules for new passwords. The service checks them as well.
 *
 *     const { accepted, tip } = PASSWORD_RULES.staff.check(password)
 */
const MIN_LENGTH = 8
const MAX_LENGTH = 32

/** Kinds of characters that every password must contain. */
const REQUIRED_KINDS: Array<[label: string, pattern: RegExp]> = [
  ['小写字母', /[a-z]/],
  ['大写字母', /[A-Z]/],
  ['数字', /\d/],
]
const SPECIAL = /[^\w\s]/

export interface PasswordCheck {
  accepted: boolean
  /** What is missing, or how strong the password is. */
  tip: string
  /** How many kinds of characters the password contains, such as digits, and how many kinds this rule counts. */
  kinds: number
  maxKinds: number
  /** From 1 (weak) to 4 (strong). */
  level: number
}

export interface PasswordRule {
  /** The message of a form for an invalid password, if it isn't `tip`. */
  refusal?: string
  check: (password: string) => PasswordCheck
}

const isLengthValid = ({ length }: string) => length >= MIN_LENGTH && length <= MAX_LENGTH
/** The labels of the required kinds that the password lacks. */
const missingKindsIn = (password: string) =>
  REQUIRED_KINDS.filter(([, pattern]) => !pattern.test(password)).map(([label]) => label)

/** For the staff of a scenic area. Special characters count as a fourth kind. */
function judgeStaff(password: string): PasswordCheck {
  const missing = missingKindsIn(password)
  const hasSpecial = SPECIAL.test(password)
  const kinds = REQUIRED_KINDS.length - missing.length + Number(hasSpecial)
  const verdict = (accepted: boolean, level: number, tip: string) => ({
    accepted,
    tip,
    kinds,
    maxKinds: 4,
    level,
  })

  if (!isLengthValid(password)) return verdict(false, 1, `长度需 8–32 位（当前 ${password.length} 位）`)
  if (missing.length) return verdict(false, 2, `还缺少：${missing.join('、')}`)
  return hasSpecial ? verdict(true, 4, '强度很高') : verdict(true, 3, '满足要求，加个特殊符号会更安全')
}

/** For the accounts of the platform's operator. Blanks are forbidden: they get lost when a password is copied. */
const judgeCentre =
  (lengthTip: (password: string) => string) =>
  (password: string): PasswordCheck => {
    const missing = missingKindsIn(password)
    const kinds = REQUIRED_KINDS.length - missing.length
    let problem = ''
    if (/\s/.test(password)) problem = '密码不能包含空格'
    else if (!isLengthValid(password)) problem = lengthTip(password)
    else if (missing.length) problem = `还缺少：${missing.join('、')}`
    return {
      accepted: !problem,
      tip: problem || '强度达标',
      kinds,
      maxKinds: REQUIRED_KINDS.length,
      level: problem ? 1 + Math.min(kinds, 2) : 4,
    }
  }

export const PASSWORD_RULES = {
  staff: { check: judgeStaff },
  centre: {
    refusal: '密码须为 8–32 位，且含大写字母、小写字母与数字',
    check: judgeCentre(({ length }) => `长度需 8–32 位（当前 ${length} 位）`),
  },
  /** The same rule with other messages, for a password that is reset by SMS. */
  recovery: {
    refusal: '新密码须为 8–32 位，且含大写字母、小写字母与数字',
    check: judgeCentre(() => '长度需 8–32 位'),
  },
} satisfies Record<string, PasswordRule>

/** Returns the message for an invalid password that users choose for themselves. */
export function ownPasswordProblem({ length }: string): string | undefined {
  if (length < 6) return '新密码至少 6 位'
  if (length > 64) return '新密码最多 64 位'
}
