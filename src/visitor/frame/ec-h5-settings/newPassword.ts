/*
 * Connects the shared password logic to the visitor client's messages.
 */
import { newPasswordWith } from '@/core/use/newPassword'
import { inform, toast } from '@/visitor/ui'

export const sendNewPassword = newPasswordWith(toast, inform)
