/*
 * Gives `newPasswordWith` the shared functions for reporting failures and notices.
 */
import { inform, tellFailure } from '@/core/use/actions'
import { newPasswordWith } from '@/core/use/newPassword'

export const sendNewPassword = newPasswordWith(tellFailure, inform)
