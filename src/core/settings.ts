/** What a deployment sets for its own client, in `/settings.json` beside the index page. */
export interface Settings {
  /** Accounts offered for sign-in with one click; only a demonstration has any. */
  demoAccounts: DemoAccount[]
  /** A line at the foot of the staff's login pages. */
  footNote: string
  /** Where visitors are as long as their own place is not known. */
  defaultPlace: DefaultPlace
  /** The host that forecasts the weather. */
  forecastService: string
  /** The host that names the place of a position; without one, the default place's name stays. */
  placeNameService: string
  /**
   * The payment side's page, where a reply brings no address of its own: "https://pay.example/{payNo}?by={method}".
   * Without either, nothing can be paid online.
   */
  paymentPage: string
  /** The number that visitors call for help; without one it isn't offered. */
  serviceHotline: string
  /** The lines at the foot of the operations centre: the website's filing number, the software's registration. */
  filingLines: string[]
  /** The outside map service that shows the way to a place. */
  mapService: string
  /** Places of the region that the trip planner offers, the park's own first; without any, it offers none. */
  tripDestinations: string[]
}

/** Without coordinates there is no forecast until a visitor's own place is known. */
export interface DefaultPlace {
  name: string
  district?: string
  street?: string
  lng?: number
  lat?: number
}

export interface DemoAccount {
  username: string
  password: string
  role: string
  desc: string
  to: string
  tagType: 'danger' | 'primary' | 'success' | 'warning' | 'info'
}

const defaults: Settings = {
  demoAccounts: [],
  footNote: '',
  defaultPlace: { name: '景区' },
  forecastService: 'https://api.open-meteo.com',
  placeNameService: '',
  paymentPage: '',
  serviceHotline: '',
  filingLines: [],
  mapService: 'https://uri.amap.com',
  tripDestinations: [],
}

let loading: Promise<Settings> | undefined

/** As after a reload. */
export const forgetSettings = () => void (loading = undefined)

/** Read when first needed; a deployment without the file gets the defaults. */
export function loadSettings(): Promise<Settings> {
  loading ??= fetch('/settings.json')
    .then((reply) => (reply.ok ? reply.json() : {}))
    .then((given: Partial<Settings>) => ({ ...defaults, ...given }))
    .catch(() => {
      loading = undefined
      return defaults
    })
  return loading
}
