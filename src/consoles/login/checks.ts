import { reactive } from 'vue'

/**
 * Checks the fields of a form when the focus leaves them, and when the form is submitted. A check returns the message
 * for an invalid value; `problems` contains the messages by field. The form of Element Plus does the same, but would
 * add nine kilobytes to the login pages.
 */
export function useChecks<Field extends string>(checks: Record<Field, () => string | false>) {
  const fields = Object.keys(checks) as Field[]
  const problems = reactive<Record<string, string>>({})

  function check(field: Field): boolean {
    const problem = checks[field]() || ''
    problems[field] = problem
    return !problem
  }

  const checkAll = (): boolean => fields.map(check).every(Boolean)

  /** Doesn't check the field if the focus moves to another form of the page, which needs none of these fields. */
  function checkOnBlur(field: Field, { target, relatedTarget }: FocusEvent): void {
    const form = (target as HTMLInputElement).form
    if (!relatedTarget || form?.contains(relatedTarget as Node)) check(field)
  }

  return { problems, checkOnBlur, checkAll }
}
