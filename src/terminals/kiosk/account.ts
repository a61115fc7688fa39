import { machineStore } from '@/core/lib/shell'
import { useAuthStore } from '@/core/session/auth'

/** The account with which this machine signs in. It is entered once, and stored only on this machine. */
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

/** Returns false if the account could not be stored. It must then be entered again after a restart. */
export function saveAccount(account: KioskServiceAccount): boolean {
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

/** Signs in after the session has expired, and returns whether that worked. Simultaneous calls share one request. */
export function signInAgain(): Promise<boolean> {
  const account = storedAccount()
  if (!account) return Promise.resolve(false)
  signingIn ??= signIn(account)
    .then(
      () => true,
      () => false,
    )
    .finally(() => {
      signingIn = undefined
    })
  return signingIn
}
