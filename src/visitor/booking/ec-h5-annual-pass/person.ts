/*
 * Finds the first blank field of a person, name before `certNo`, and counts spaces as blank.
 */
import type { Problems } from '@/visitor/ui'

export interface Person {
  name: string
  certNo: string
}

export function personProblems({ name, certNo }: Person): Problems | undefined {
  const message = '请填写姓名与身份证号'
  if (!name.trim()) return { name: message }
  return certNo.trim() ? undefined : { certNo: message }
}
