import { machineStore } from '@/core/lib/shell'
import { useAuthStore } from '@/core/session/auth'

/** The account with which this machine signs in. It is entered here once, and known nowhere else. */
export interface KioskServiceAccount {
  username: string
  password: string
}

const KEY = 'tp_kiosk_account'

export function storedAccount(): KioskServiceAccount | undefined {
  try {
    const { username, password } = JSON.parse(machineStore.read(KEY)) as KioskServiceAccount
    return username && password ? { username, password } : undefined
  } catch {
    return undefined
  }
}

/** Says whether the machine will still know it after a restart. */
export function keepAccount(account: KioskServiceAccount): boolean {
  try {
    machineStore.write(KEY, JSON.stringify(account))
    return true
  } catch {
    return false
  }
}

export const signIn = (account: KioskServiceAccount) =>
  useAuthStore().login({ ...account, terminal: 'kiosk' })

let signingIn: Promise<boolean> | undefined

/** After the session has ended; all calls that met its end wait for one sign-in. */
export function signInAgain(): Promise<boolean> {
  const account = storedAccount()
  if (!account) return Promise.resolve(false)
  signingIn ??= signIn(account)
    .then(
      () => true,
      () => false,
    )
    .finally(() => (signingIn = undefined))
  return signingIn
}
