import { reactive } from 'vue'

/**
 * Says under each field what is wrong with it, when the field is left and when the form is sent. The
 * kit's form would do the same and cost every login page nine kilobytes more.
 */
export function useChecks<Field extends string>(checks: Record<Field, () => string | false>) {
  const fields = Object.keys(checks) as Field[]
  const problems = reactive<Record<string, string>>({})

  const check = (field: Field): boolean => !(problems[field] = checks[field]() || '')
  const checkAll = (): boolean => fields.map(check).every(Boolean)

  return { problems, check, checkAll }
}
