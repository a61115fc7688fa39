/*
 * Copies a text, or shows it for copying by hand if that fails.
 */
import { copyText } from '@/core/lib/clipboard'
import { toast } from '@/visitor/ui'

export async function copy(text: string | undefined): Promise<void> {
  if (!text) return
  if (await copyText(text)) toast('已复制', 'success')
  else toast(`请长按手动复制：${text}`)
}
