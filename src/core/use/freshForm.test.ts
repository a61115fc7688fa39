/*
 * Saves one form several times against a record in memory, which `send` writes and `read` copies,
 * so that the test can also change it behind the form's back.
 */
import { expect, it } from 'vitest'
import { screen, waitFor } from '#testing'
import { useFreshForm } from './freshForm'

interface Note {
  text: string
  phone: string
}

it('takes what was saved without an answer for one’s own, and a colleague’s change for a change', async () => {
  const record: Note = { text: '老', phone: '1' }
  const { form, save } = useFreshForm(record, {
    formOf: (note) => ({ ...note }),
    read: async () => ({ ...record }),
  })
  const send = async () => void Object.assign(record, form.value, { text: form.value.text.trim() })

  form.value.text = '甲 '
  // Writes the record before it rejects: the record then holds '甲' though the save failed. The
  // next save must recognise that as the '甲 ' it sent.
  const lost = async () => (await send(), Promise.reject(new TypeError('no connection')))
  expect(await save(lost, '保存失败')).toBeUndefined()
  form.value.text = '甲，请早点来'
  expect(await save(send, '保存失败')).toBeTruthy()
  expect(record).toEqual({ text: '甲，请早点来', phone: '1' })

  // Differs from the '1' that was last sent, so the third save asks first and sends nothing.
  record.phone = '2'
  form.value.text = '乙'
  const third = save(send, '保存失败')
  ;(await screen.findByText('知道了')).click()
  expect(await third).toBeFalsy()
  expect(form.value).toEqual({ text: '乙', phone: '2' })
  await waitFor(() => expect(screen.queryByRole('dialog')).toBeNull())
  await save(send, '保存失败')
  expect(record).toEqual({ text: '乙', phone: '2' })
})
