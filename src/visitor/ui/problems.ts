import { nextTick, ref, watch, type WatchSource } from 'vue'

/** What keeps a form from being sent: a sentence by the name of the field that it is about. */
export type Problems = Record<string, string>

/**
 * Shows a form's problems at their fields, of which the first gets the focus. They go with the next change.
 *
 *     const { problems, isSound } = useProblems(form)
 *     <Field v-model="form.phone" label="手机号" :problem="problems.phone" />
 *     if (!isSound(addressProblems(form.value))) return
 */
export function useProblems(form: WatchSource<unknown>) {
  const problems = ref<Problems>({})
  const clear = () => (problems.value = {})

  function isSound(found: Problems | undefined): boolean {
    clear()
    // Apart from the clearing, so that a field notices the same problem once more.
    if (found) void nextTick(() => (problems.value = found))
    return !found
  }

  watch(form, clear, { deep: true })

  return { problems, isSound }
}
