import type * as Kit from 'element-plus'

type Named = Pick<typeof Kit, Extract<keyof typeof Kit, `El${string}`>>

declare module 'vue' {
  // Controls are named in templates and imported on demand by the build.
  interface GlobalComponents extends Named {}
  interface GlobalDirectives {
    vLoading: typeof Kit.vLoading
  }
}
