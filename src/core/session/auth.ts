/*
 * Holds the session of the signed-in user as reactive state and mirrors it to storage. The refs
 * start from the stored values, and the computed values follow from them. Both sign-in methods
 * send the credentials, store the terminal and hand the reply to `persist`, which writes refs and
 * storage together. `loadProfile` later replaces the user alone, and `reset` empties everything
 * but the terminal.
 */
import { defineStore } from 'pinia'
import { computed, ref } from 'vue'
import { authApi } from '@/core/api/accounts'
import {
  clearSession,
  storageGet,
  storageGetJson,
  storageKeys,
  storageRemove,
  storageSet,
  storageSetJson,
} from '@/core/lib/storage'
import {
  homePathOf,
  roleLabel as labelOfRole,
  type LoginResult,
  type PasswordLogin,
  type SessionTenant,
  type SessionUser,
  type SmsLogin,
} from '@/core/records/accounts'
import type { Permission } from '@/core/records/permissions'

const MENUS_KEY = 'tp_menus'
const TENANT_KEY = 'tp_tenant'

/** The session of the signed-in user. It is also in local storage, so that it survives a reload. */
export const useAuthStore = defineStore('auth', () => {
  const token = ref(storageGet(storageKeys.access))
  const tenantId = ref(storageGet(storageKeys.tenant))
  const user = ref(storageGetJson<SessionUser>(storageKeys.user))
  const tenant = ref(storageGetJson<SessionTenant>(TENANT_KEY))
  const menus = ref(storageGetJson<unknown[]>(MENUS_KEY, []))
  const terminal = ref(storageGet(storageKeys.terminal, 'pc'))
  // Not stored: after a reload it is false even if a user was restored, until `loadProfile` or
  // `persist` sets it.
  const profileLoaded = ref(false)

  const isLogin = computed(() => token.value !== '')
  const roleCode = computed(() => user.value?.roleCode ?? '')
  const roleLabel = computed(() => labelOfRole(user.value ?? undefined))
  const permissions = computed(() => user.value?.permissions ?? [])
  const displayName = computed(() => user.value?.realName || user.value?.username || '未登录')
  const userId = computed(() => user.value?.userId ?? null)
  const tenantName = computed(() => tenant.value?.tenantName || '平台运营中心')
  const isPlatform = computed(() => roleCode.value === 'PLATFORM_ADMIN')
  const homePath = computed(() => homePathOf(user.value ?? undefined))

  /**
   * Whether the user has a permission, or any one of several; true for an empty list. The platform operator has
   * them all.
   */
  function hasPerm(required: Permission | readonly Permission[]): boolean {
    const codes = typeof required === 'string' ? [required] : required
    // The empty list passes before the user is looked at. `useMayOpen` relies on this: it passes
    // [] for a page without `perm`, which is then open to everyone.
    return codes.length === 0 || isPlatform.value || codes.some((code) => permissions.value.includes(code))
  }

  function persist(result: LoginResult): void {
    // Must be read before `user` is overwritten below. If the reply has no refresh token, the same
    // user keeps the stored one; for another user it is removed, or it would stay beside the new
    // user's access token.
    const sameUser = user.value?.userId === result.user.userId
    token.value = result.token
    user.value = result.user
    tenant.value = result.tenant ?? null
    menus.value = result.menus ?? []
    // The id is kept as text, so 7 becomes "7"; a user without a tenant gets an empty text.
    tenantId.value = result.tenant ? String(result.tenant.tenantId) : ''

    storageSet(storageKeys.access, result.token)
    if (result.refreshToken) storageSet(storageKeys.refresh, result.refreshToken)
    else if (!sameUser) storageRemove(storageKeys.refresh)
    storageSet(storageKeys.tenant, tenantId.value)
    storageSetJson(storageKeys.user, user.value)
    storageSetJson(TENANT_KEY, tenant.value)
    storageSetJson(MENUS_KEY, menus.value)
    profileLoaded.value = true
  }

  function setTerminal(name: string): void {
    terminal.value = name
    storageSet(storageKeys.terminal, name)
  }

  async function login(credentials: PasswordLogin): Promise<LoginResult> {
    const body = { ...credentials, terminal: credentials.terminal ?? 'pc' }
    const result = await authApi.login(body)
    // Runs only after the request has succeeded. A failed sign-in throws above and leaves the
    // terminal and the former session as they were.
    setTerminal(body.terminal)
    storageSet(storageKeys.lastLogin, body.username)
    persist(result)
    return result
  }

  async function loginBySms(credentials: SmsLogin): Promise<LoginResult> {
    const body = { ...credentials, terminal: credentials.terminal ?? 'h5' }
    const result = await authApi.loginBySms(body)
    setTerminal(body.terminal)
    persist(result)
    return result
  }

  async function loadProfile(): Promise<SessionUser | null> {
    // Kept for the comparison after the request. A null result means that nothing was changed; a
    // failed request rejects and changes nothing either.
    const requestToken = token.value
    if (!requestToken) return null
    const profile = await authApi.me()
    // During the request the user may have signed out, or another user may have signed in.
    if (token.value !== requestToken) return null
    user.value = profile
    storageSetJson(storageKeys.user, profile)
    profileLoaded.value = true
    return profile
  }

  async function logout(): Promise<void> {
    // A failure is ignored, so that the user is signed out here even if the service can't be
    // reached. The token stays in place until the request has ended.
    await authApi.logout().catch(() => {})
    reset()
  }

  function reset(): void {
    token.value = ''
    tenantId.value = ''
    user.value = null
    tenant.value = null
    menus.value = []
    profileLoaded.value = false
    clearSession()
    // These two keys are defined in this module, so they are removed here, beside the call for the
    // shared ones.
    storageRemove(MENUS_KEY)
    storageRemove(TENANT_KEY)
  }

  return {
    token,
    tenantId,
    user,
    tenant,
    menus,
    terminal,
    profileLoaded,
    isLogin,
    roleCode,
    roleLabel,
    permissions,
    displayName,
    userId,
    tenantName,
    isPlatform,
    homePath,
    hasPerm,
    persist,
    login,
    loginBySms,
    loadProfile,
    logout,
    reset,
  }
})
