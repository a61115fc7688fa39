import { copyText } from '@/core/lib/clipboard'

/** Pages without https have no clipboard API, but the browser can still copy selected text. */
function copySelected(text: string): boolean {
  const field = document.createElement('textarea')
  field.value = text
  field.readOnly = true // Keeps the phone's keyboard closed.
  field.style.cssText = 'position: fixed; top: 0; opacity: 0'
  document.body.append(field)
  field.select()
  try {
    return document.execCommand('copy')
  } catch {
    return false
  } finally {
    field.remove()
  }
}

export const copyWithFallback = async (text: string): Promise<boolean> =>
  (await copyText(text)) || copySelected(text)
