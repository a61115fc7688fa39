import { formatDateTime } from '../../../src/core/lib/dates'
import {
  COLLECT_PROVIDERS,
  type AuditStatus,
  type NearbyCollectTask,
  type NearbyConfig,
  type NearbyRunResult,
} from '../../../src/core/records/ec/nearby'
import { providers } from '../../cloud/llmProviders'
import { recordModelUse, tokensOf } from '../../cloud/tokenLedger'
import { metresBetween } from '../../core/distance'
import { by } from '../../core/lists'
import { perScope, Table, type Scope } from '../../core/world'
import { auditContent, judgements } from './judgements'
import { facilitiesAround, shopsAround, type KnownFacility, type KnownShop } from './placesAround'

interface Collected {
  id: number
  /** The decision about its texts; visitors see only places that have passed. */
  auditStatus: AuditStatus
  distanceKm: number
}

export interface CollectedShop extends KnownShop, Collected {
  joinedAt: string
  /** The provider that found it. */
  providerCode: string
  /** 0: hidden by the office. */
  status: number
}

export type CollectedFacility = KnownFacility & Collected

export interface Run extends Omit<NearbyCollectTask, 'startTime'> {
  startTime: string
}

const DAY_MS = 86_400_000

/** Far above the ids of the park's merchants: visitors see both in one list. */
const SHOP_ID_OFFSET = 900_001

const DEFAULTS: NearbyConfig = {
  centerName: '',
  centerLng: null,
  centerLat: null,
  radiusKm: 50,
  refreshIntervalDays: 90,
  providerCode: '',
  autoRefresh: 0,
  remark: '',
}

/** Shops and facilities collected around a park, with the settings and runs of the collection. */
class Library {
  config = { ...DEFAULTS }
  readonly shops = new Table<CollectedShop>('id', [], '商家不存在')
  readonly runs = new Table<Run>('taskNo', [], '批次不存在')
  facilities: CollectedFacility[] = []
  /** Shops of earlier runs, also those that a later run didn't find or keep. */
  private readonly earlierShops = new Map<number, CollectedShop>()

  constructor(private readonly scope: Scope) {}

  get centre() {
    const { centerLng: longitude, centerLat: latitude } = this.config
    return longitude === null || latitude === null ? undefined : { longitude, latitude }
  }

  get isRunning(): boolean {
    return this.runs.all().some(({ status }) => status === 0)
  }

  /** When the next run is due; undefined before the first one. */
  get dueAt(): number | undefined {
    const last = this.runs.where(({ status }) => status === 1).at(-1)
    return last && new Date(last.startTime).getTime() + this.config.refreshIntervalDays * DAY_MS
  }

  get daysLeft(): number | null {
    return this.dueAt === undefined ? null : Math.ceil((this.dueAt - this.scope.now()) / DAY_MS)
  }

  begin(startTime = this.scope.time()): Run {
    const day = startTime.slice(0, 10).replaceAll('-', '')
    const taskNo = `NC${day}${String(this.runs.all().length + 1).padStart(4, '0')}`
    return this.runs.add({ taskNo, status: 0, startTime, radiusKm: this.config.radiusKm })
  }

  /** Replaces the results of the last run. Shops that the office has hidden stay hidden. */
  finish(run: Run, { providerCode, errMsg }: ReturnType<typeof askModels>): NearbyRunResult {
    const time = run.startTime
    const shops = this.collect(shopsAround, 'AI_MERCHANT', time, ({ name, products, intro }) => [
      name,
      products,
      intro,
    ])
    const facilities = this.collect(facilitiesAround, 'AI_FACILITY', time, ({ name }) => [name])
    const keptShops = shops.filter(isKept)
    for (const shop of this.shops.all()) {
      this.earlierShops.set(shop.id, shop)
      this.shops.remove(shop.id)
    }
    for (const shop of keptShops) {
      const id = SHOP_ID_OFFSET + shop.id
      const { joinedAt = time, status = 1 } = this.earlierShops.get(id) ?? {}
      this.shops.add({ ...shop, id, joinedAt, status, providerCode })
    }
    this.facilities = facilities.filter(isKept).sort(by('distanceKm'))
    const counts = {
      merchantPassed: keptShops.length,
      merchantBlocked: shops.length - keptShops.length,
      facilityPassed: this.facilities.length,
      facilityBlocked: facilities.length - this.facilities.length,
    }
    Object.assign(run, counts, { status: 1, providerCode, errMsg, modelName: '内置参考集', latencyMs: 300 })
    return counts
  }

  /** The places within the radius, each with its distance and the decision about its texts. */
  private collect<T extends KnownShop | KnownFacility>(
    places: T[],
    bizType: 'AI_MERCHANT' | 'AI_FACILITY',
    time: string,
    textsOf: (place: T) => string[],
  ): Array<T & Collected> {
    const { centre, scope } = this
    if (!centre) return []
    return places
      .map((place, id) => ({ place, id, distanceKm: Math.round(metresBetween(centre, place) / 100) / 10 }))
      .filter(({ distanceKm }) => distanceKm <= this.config.radiusKm)
      .map(({ place, ...position }) => {
        const content = { bizType, refName: place.name, texts: textsOf(place) }
        return { ...place, ...position, auditStatus: auditContent(scope, content, time) }
      })
  }
}

const isKept = ({ auditStatus }: Collected) => auditStatus !== 'BLOCKED'

/**
 * Simulates calls to the model providers, the configured one first. Those with an API key fail, because the demo
 * service makes no outside calls; without any key, the result counts as simulated.
 */
export function askModels(scope: Scope, { providerCode: chosen }: NearbyConfig) {
  const order = Object.keys(COLLECT_PROVIDERS).sort((a, b) => Number(b === chosen) - Number(a === chosen))
  const calledProviders = order.flatMap((code) =>
    providers(scope).where((one) => one.providerCode === code && !!one.enabled && !!one.apiKeyMasked),
  )
  const errMsg = calledProviders
    .map(({ providerName }) => `${providerName}：演示服务不向外发起连接`)
    .join(' → ')
  return { providerCode: calledProviders.length ? 'LOCAL' : 'SIMULATED', errMsg }
}

export function recordCollection(scope: Scope, { shops, facilities }: Library): void {
  const places = [...shops.all(), ...facilities]
  const tokens = tokensOf(...places.map(({ name, address }) => name + address))
  recordModelUse(scope, { module: 'NEARBY', scene: '周边商家采集', engine: 'LOCAL', tokens })
}

const LAST_RUN_DAYS_AGO = 38

/** The demo park starts with one finished run, in which the providers had failed. */
export const collectedPlaces = perScope((scope) => {
  const newLibrary = new Library(scope)
  if (!scope.isSeeded) return newLibrary
  Object.assign(newLibrary.config, { centerName: '澄湾岩汐景区', centerLng: 121.94, centerLat: 30.13 })
  const run = newLibrary.begin(formatDateTime(scope.now() - LAST_RUN_DAYS_AGO * DAY_MS))
  newLibrary.finish(run, {
    providerCode: 'LOCAL',
    errMsg: '豆包：连接超时 → 通义千问：未配密钥 → DeepSeek：连接超时',
  })
  return newLibrary
})

/** The decisions about texts. Loads the library first, because its first run adds some. */
export function auditItems(scope: Scope) {
  collectedPlaces(scope)
  return judgements(scope)
}
