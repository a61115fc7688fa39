/** The settings of a deployment, in the file `/settings.json` beside the index page. */
export interface Settings {
  /** Accounts that the login page offers for sign-in with one click. Only for demonstrations. */
  demoAccounts: DemoAccount[]
  /** The last line of the staff's login pages. */
  footNote: string
  /** Used while the position of a visitor is unknown, such as for the weather. */
  defaultPlace: DefaultPlace
  /** The host of the weather forecast. */
  forecastService: string
  /** The host that turns a position into a place name. Without it, the name of `defaultPlace` is shown. */
  placeNameService: string
  /**
   * The page on which visitors pay, such as "https://pay.example/{payNo}?by={method}". Used where the service's
   * response contains no address; without either, visitors can't pay online.
   */
  paymentPage: string
  /** The phone number for visitors who need help; hidden if empty. */
  serviceHotline: string
  /** The last lines of the operations centre: the website's filing number and the software's registration. */
  filingLines: string[]
  /** The external map service that shows the route to a place. */
  mapService: string
  /** The destinations of the trip planner. The first one is preselected, and should be the park itself. */
  tripDestinations: string[]
}

/** Without coordinates, there is no weather forecast until the visitor's position is known. */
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
  /** The path of the page that opens after signing in. */
  to: string
  /** The colour of the role's tag. */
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

/** For tests: the next `loadSettings` reads the file again. */
export const clearSettings = () => {
  loading = undefined
}

/** Reads the file on first use. Without the file, the defaults count. */
export function loadSettings(): Promise<Settings> {
  loading ??= fetch('/settings.json')
    .then((reply) => (reply.ok ? reply.json() : {}))
    .then((settings: Partial<Settings>) => ({ ...defaults, ...settings }))
    .catch(() => {
      loading = undefined
      return defaults
    })
  return loading
}
