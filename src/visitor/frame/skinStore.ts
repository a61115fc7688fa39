import { defineStore } from 'pinia'
import { computed, ref, shallowRef } from 'vue'
import { storageGet, storageSet } from '@/core/lib/storage'
import { later } from './fetchLater'
import { BUILTIN_SKINS, currentCode, styleVariables, type SkinStyle } from './skins'

const SKIN_KEY = 'ec_h5_skin'

/** Which skin is in force: the visitor's pick, else what the scenic area set, else the first built-in one. */
export const useEcSkinStore = defineStore('ecSkin', () => {
  const current = ref('NATURE')
  const localPicked = ref(false)
  /** The built-in skins as the themes restyle them. */
  const remoteThemes = shallowRef(new Map<string, SkinStyle>())
  const remoteLoaded = ref(false)
  /** The skins that visitors are offered. */
  const endThemes = shallowRef(new Map<string, SkinStyle>())
  const endLoaded = ref(false)

  const styleOf = (code: string): SkinStyle =>
    remoteThemes.value.get(code) ?? endThemes.value.get(code) ?? BUILTIN_SKINS.get(code) ?? styleOf('NATURE')

  const skin = computed(() => styleOf(current.value))
  /** What the visitor chooses from. */
  const skinList = computed(() => [...(endThemes.value.size ? endThemes.value : BUILTIN_SKINS).values()])
  const cssVars = (code: string) => styleVariables(styleOf(code))

  /** Takes up the skin that this device remembers. */
  function init(): string {
    const stored = storageGet(SKIN_KEY)
    if (stored) {
      current.value = currentCode(stored)
      localPicked.value = true
      if (current.value !== stored) storageSet(SKIN_KEY, current.value)
    }
    return current.value
  }

  function setSkin(code: string): void {
    const wanted = currentCode(code)
    if (!BUILTIN_SKINS.has(wanted) && !endThemes.value.has(wanted)) return
    current.value = wanted
    localPicked.value = true
    storageSet(SKIN_KEY, wanted)
  }

  async function loadRemote(force = false): Promise<void> {
    if (remoteLoaded.value && !force) return
    try {
      const { fetchThemes } = await later()
      remoteThemes.value = await fetchThemes()
      remoteLoaded.value = true
    } catch {
      remoteThemes.value = new Map()
    }
  }

  async function loadEndSkins(force = false): Promise<void> {
    if (endLoaded.value && !force) return
    try {
      const { fetchOffered } = await later()
      const offered = await fetchOffered()
      endThemes.value = offered.skins
      endLoaded.value = true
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
