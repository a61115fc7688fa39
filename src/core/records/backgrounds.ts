/** Consoles that can show a picture of the park as background. */
export type Surface = 'admin' | 'seller' | 'kiosk'

export interface SurfaceBackground {
  surface: Surface
  surfaceName: string
  url: string
  /** In percent, from 10 to 100; 100 if missing. */
  opacity?: number
  /** True if a picture is set. */
  enabled: boolean
  originalName?: string
  sizeByte?: number
}
