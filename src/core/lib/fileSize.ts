/*
 * Shows byte counts in KB below 1 MB, else in MB; 0 counts as missing.
 */
import { NO_VALUE } from './money'

const MB = 1024 * 1024

/** Like "512.0 KB" or "1.50 MB". */
export function fileSize(bytes: number | null | undefined): string {
  if (!bytes) return NO_VALUE
  return bytes < MB ? `${(bytes / 1024).toFixed(1)} KB` : `${(bytes / MB).toFixed(2)} MB`
}
