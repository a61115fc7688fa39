/** The surfaces that can have a picture of the tenant's own behind them. */
export type Surface = 'admin' | 'seller' | 'kiosk'

export interface SurfaceBackground {
  surface: Surface
  surfaceName: string
  url: string
  /** Whole percent, 10 to 100; absent means 100. */
  opacity?: number
  /** Whether a picture is set. */
  enabled: boolean
  originalName?: string
  sizeByte?: number
}
