/** Whether the text is in the clipboard now. Browsers may refuse, and without https there is none at all. */
export async function copyText(text: string): Promise<boolean> {
  try {
    await navigator.clipboard.writeText(text)
    return true
  } catch {
    return false
  }
}
