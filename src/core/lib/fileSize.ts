import { NO_VALUE } from './money'

const MB = 1024 * 1024

/** 1024.0 KB, 1.00 MB */
export function fileSize(bytes: number | null | undefined): string {
  if (!bytes) return NO_VALUE
  return bytes < MB ? `${(bytes / 1024).toFixed(1)} KB` : `${(bytes / MB).toFixed(2)} MB`
}
