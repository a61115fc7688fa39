import { defineStore } from 'pinia'
import { computed, ref } from 'vue'
import { cloudCenterApi } from '@/core/api/cloud'
import type { PlatformVersionInfo } from '@/core/records/cloud'

/** The version of the platform. Loaded once for all components; `load(true)` loads it again. */
export const usePlatformVersion = defineStore('platformVersion', () => {
  const info = ref<PlatformVersionInfo>({
    versionText: '智慧景区票务系统SaaS-(自动更新）',
    lineText: '',
    latestTitle: '',
    logTotal: 0,
  })
  let loading: Promise<PlatformVersionInfo> | undefined

  async function fetchInfo(): Promise<PlatformVersionInfo> {
    const reply = await cloudCenterApi.versionCurrent().catch(() => null)
    const versionText = reply?.versionText ?? info.value.versionText
    return Object.assign(info.value, reply, { versionText })
  }

  return {
    info,
    /** Never rejects: after a failure, the old values stay. */
    load(force = false): Promise<PlatformVersionInfo> {
      if (force || !loading) loading = fetchInfo()
      return loading
    },
    /** Details for the tooltip of the version. */
    tooltip: computed(() => {
      const { lineText, latestTitle, logTotal } = info.value
      const lines = [
        lineText,
        latestTitle && `最近升级：${latestTitle}`,
        logTotal && `版本升级记录共 ${logTotal} 条`,
      ]
      return lines.filter(Boolean).join('\n')
    }),
  }
})
