import { copyText } from '@/core/lib/clipboard'

/** Where a page without https has no clipboard, the browser still copies what is selected. */
function copySelected(text: string): boolean {
  const field = document.createElement('textarea')
  field.value = text
  field.readOnly = true // Or the phone's keyboard would come up.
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

export const copyAnyhow = async (text: string): Promise<boolean> =>
  (await copyText(text)) || copySelected(text)
