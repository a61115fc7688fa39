/* The types of Element Plus's components in templates. They need no import there: the build adds it. */
import type * as ElementPlus from 'element-plus'

type Components = Pick<typeof ElementPlus, Extract<keyof typeof ElementPlus, `El${string}`>>

declare module 'vue' {
  interface GlobalComponents extends Components {}
  interface GlobalDirectives {
    vLoading: typeof ElementPlus.vLoading
  }
}
