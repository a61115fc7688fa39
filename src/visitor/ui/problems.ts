import { nextTick, ref, watch, type WatchSource } from 'vue'

/** Error messages of a form, by field name. */
export type Problems = Record<string, string>

/**
 * Shows error messages at the fields of a form, and focuses the first one. They disappear with the next
 * change.
 *
 *     const { problems, isValid } = useProblems(form)
 *     <Field v-model="form.phone" label="手机号" :problem="problems.phone" />
 *     if (!isValid(addressProblems(form.value))) return
 */
export function useProblems(form: WatchSource<unknown>) {
  const problems = ref<Problems>({})
  function clear() {
    problems.value = {}
  }

  /** Shows the problems. Returns whether there are none. */
  function isValid(newProblems: Problems | undefined): boolean {
    clear()
    if (!newProblems) return true
    // Set after the cleared state was rendered: otherwise the same problem again would not focus its field.
    void nextTick(() => {
      problems.value = newProblems
    })
    return false
  }

  watch(form, clear, { deep: true })

  return { problems, isValid }
}
