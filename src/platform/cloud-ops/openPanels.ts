import { onScopeDispose, ref } from 'vue'
import { isNavigationFailure, NavigationFailureType, useRouter } from 'vue-router'
import {
  opsDefaultModule,
  opsModuleKeys,
  opsModulePath,
  type OpsModuleKey,
} from '@/core/operations/opsModules'

const ROUTE = 'cloud-ops'

/** Open panels in the order they were opened, and the active one. Both stay in sync with the URL. */
export function useOpenPanels() {
  const router = useRouter()
  const open = ref<OpsModuleKey[]>([])
  const active = ref<OpsModuleKey>()

  function show(key: OpsModuleKey): void {
    if (!open.value.includes(key)) open.value.push(key)
    active.value = key
  }

  function writeAddress(): void {
    const { name, fullPath } = router.currentRoute.value
    const wanted = active.value && opsModulePath(active.value)
    if (name === ROUTE && wanted && wanted !== fullPath) void router.replace(wanted).catch(() => {})
  }

  function readAddress(): void {
    const { name, query } = router.currentRoute.value
    if (name !== ROUTE) return
    show(opsModuleKeys.find((key) => key === query.m) ?? opsDefaultModule)
    writeAddress()
  }

  // Also after a duplicated navigation: the menu entry of a closed panel must reopen it, although the URL is the same.
  const stopReading = router.afterEach((_to, _from, failure) => {
    if (!failure || isNavigationFailure(failure, NavigationFailureType.duplicated)) readAddress()
  })
  onScopeDispose(stopReading)
  void router.isReady().then(readAddress)

  return {
    open,
    active,
    activate(key: OpsModuleKey) {
      show(key)
      writeAddress()
    },
    /** If the active panel is closed, the one opened last becomes active. */
    close(key: OpsModuleKey) {
      open.value = open.value.filter((one) => one !== key)
      if (active.value === key) active.value = open.value.at(-1)
      writeAddress()
    },
  }
}
