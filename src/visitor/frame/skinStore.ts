/*
 * Keeps the code of the active skin and resolves it to a style through three layers: the service's
 * themes, the offered skins, the built-in skins. `init` must run before `loadEndSkins`: it marks a
 * stored code as picked, and without that mark the service's current skin is activated and stored
 * instead. A failed load empties its layer, so lookups fall through to the next one.
 */
import { defineStore } from 'pinia'
import { computed, ref, shallowRef } from 'vue'
import { storageGet, storageSet } from '@/core/lib/storage'
import { loadLazyParts } from './loadLazyParts'
import { BUILTIN_SKINS, currentCode, styleVariables, type SkinStyle } from './skins'

const SKIN_KEY = 'ec_h5_skin'

/** The active skin: the visitor's choice, else that of the scenic area, else the first built-in one. */
export const useEcSkinStore = defineStore('ecSkin', () => {
  const current = ref('NATURE')
  const localPicked = ref(false)
  /** The built-in skins, changed by the service's themes. */
  const remoteThemes = shallowRef(new Map<string, SkinStyle>())
  const remoteLoaded = ref(false)
  /** The skins from the service's list. */
  const endThemes = shallowRef(new Map<string, SkinStyle>())
  const endLoaded = ref(false)

  // An unknown code ends at `NATURE`. The recursion stops there because that key is built in.
  const styleOf = (code: string): SkinStyle =>
    remoteThemes.value.get(code) ?? endThemes.value.get(code) ?? BUILTIN_SKINS.get(code) ?? styleOf('NATURE')

  const skin = computed(() => styleOf(current.value))
  /** The skins to choose from. */
  const skinList = computed(() => [...(endThemes.value.size ? endThemes.value : BUILTIN_SKINS).values()])
  const cssVars = (code: string) => styleVariables(styleOf(code))

  /** Activates the skin that is stored on this device. */
  function init(): string {
    const stored = storageGet(SKIN_KEY)
    if (stored) {
      current.value = currentCode(stored)
      localPicked.value = true
      // A stored `GUCHENG` is written back as `GUOCHAO_V2`, so the old code is replaced once.
      if (current.value !== stored) storageSet(SKIN_KEY, current.value)
    }
    return current.value
  }

  function setSkin(code: string): void {
    const skinCode = currentCode(code)
    // A custom skin can be chosen only after `loadEndSkins` has filled the list; until then its
    // code is ignored.
    if (!BUILTIN_SKINS.has(skinCode) && !endThemes.value.has(skinCode)) return
    current.value = skinCode
    localPicked.value = true
    storageSet(SKIN_KEY, skinCode)
  }

  async function loadRemote(force = false): Promise<void> {
    if (remoteLoaded.value && !force) return
    try {
      const { fetchThemedSkins } = await loadLazyParts()
      remoteThemes.value = await fetchThemedSkins()
      // Set only after success, so a call after a failed first load tries again.
      remoteLoaded.value = true
    } catch {
      remoteThemes.value = new Map()
    }
  }

  async function loadEndSkins(force = false): Promise<void> {
    if (endLoaded.value && !force) return
    try {
      const { fetchOfferedSkins } = await loadLazyParts()
      const offered = await fetchOfferedSkins()
      endThemes.value = offered.skins
      endLoaded.value = true
      // Checked after the request, so a choice made while it was running still wins.
      if (!offered.current || localPicked.value) return
      current.value = offered.current
      storageSet(SKIN_KEY, offered.current)
    } catch {
      endThemes.value = new Map()
    }
  }

  return {
    current,
    localPicked,
    remoteThemes,
    remoteLoaded,
    endThemes,
    endLoaded,
    skin,
    skinList,
    cssVars,
    init,
    setSkin,
    loadRemote,
    loadEndSkins,
  }
})
