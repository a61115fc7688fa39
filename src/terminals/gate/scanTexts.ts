import { reactive } from 'vue'

/**
 * The texts of a page's fields. A field is cleared when its text is sent, so that a second Enter doesn't send the same
 * text again before the response arrives.
 */
export function useScanTexts<Field extends string>(fields: readonly Field[]) {
  const texts = reactive(Object.fromEntries(fields.map((field) => [field, '']))) as Record<Field, string>

  /**
   * Clears the fields. Returns a function that puts their texts back after a failure, unless the user has typed
   * something new.
   */
  function clearFields(...sent: Field[]): () => void {
    const sentTexts = sent.map((field) => [field, texts[field]] as const)
    for (const field of sent) texts[field] = ''
    return () => {
      if (sent.some((field) => texts[field])) return
      for (const [field, text] of sentTexts) texts[field] = text
    }
  }

  function clearAll(): void {
    for (const field of fields) texts[field] = ''
  }

  return { texts, clearFields, clearAll }
}
