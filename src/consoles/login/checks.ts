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

  /** A field is left for another one of its form; who turns to the other way of signing in needs none of them. */
  function leave(field: Field, { target, relatedTarget }: FocusEvent): void {
    const form = (target as HTMLInputElement).form
    if (!relatedTarget || form?.contains(relatedTarget as Node)) check(field)
  }

  return { problems, leave, checkAll }
}
