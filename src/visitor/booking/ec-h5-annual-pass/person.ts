import type { Problems } from '@/visitor/ui'

export interface Person {
  name: string
  certNo: string
}

export function missingIn({ name, certNo }: Person): Problems | undefined {
  const sentence = '请填写姓名与身份证号'
  if (!name.trim()) return { name: sentence }
  return certNo.trim() ? undefined : { certNo: sentence }
}
