import { formatDateTime } from '../../../src/core/lib/dates'
import {
  COLLECT_PROVIDERS,
  type AuditStatus,
  type NearbyCollectTask,
  type NearbyConfig,
  type NearbyRunResult,
} from '../../../src/core/records/ec/nearby'
import { providers } from '../../cloud/llmProviders'
import { noteUse, tokensOf } from '../../cloud/tokenLedger'
import { metresBetween } from '../../core/distance'
import { by } from '../../core/kept'
import { remembered, Table, type Scope } from '../../core/world'
import { judge, judgements } from './judgements'
import { facilitiesAround, shopsAround, type KnownFacility, type KnownShop } from './placesAround'

interface Collected {
  id: number
  /** Of its texts; visitors see only what has passed. */
  auditStatus: AuditStatus
  distanceKm: number
}

export interface CollectedShop extends KnownShop, Collected {
  joinedAt: string
  /** The service that found it. */
  providerCode: string
  /** 0: the office hides it. */
  status: number
}

export type CollectedFacility = KnownFacility & Collected

export interface Run extends Omit<NearbyCollectTask, 'startTime'> {
  startTime: string
}

const DAY_MS = 86_400_000

/** Far from the numbers of the park's own merchants, beside which visitors see the collected ones. */
const FIRST_SHOP = 900_001

const DEFAULTS: NearbyConfig = {
  ...{ centerName: '', centerLng: null, centerLat: null, radiusKm: 50, refreshIntervalDays: 90 },
  ...{ providerCode: '', autoRefresh: 0, remark: '' },
}

/** What was collected around one park, and how. */
class Library {
  config = { ...DEFAULTS }
  readonly shops = new Table<CollectedShop>('id', [], '商家不存在')
  readonly runs = new Table<Run>('taskNo', [], '批次不存在')
  facilities: CollectedFacility[] = []
  /** Shops as they were last, those included that a later collection didn't find or keep. */
  private readonly known = new Map<number, CollectedShop>()

  constructor(private readonly scope: Scope) {}

  get centre() {
    const { centerLng: longitude, centerLat: latitude } = this.config
    return longitude === null || latitude === null ? undefined : { longitude, latitude }
  }

  get isRunning(): boolean {
    return this.runs.all().some(({ status }) => status === 0)
  }

  /** When the next collection is due; nothing before the first. */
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

  /** Takes the place of what was collected before; what the office has hidden stays hidden. */
  finish(run: Run, { providerCode, errMsg }: ReturnType<typeof askModels>): NearbyRunResult {
    const time = run.startTime
    const shops = this.within(shopsAround, 'AI_MERCHANT', time, ({ name, products, intro }) => [
      ...[name, products, intro],
    ])
    const facilities = this.within(facilitiesAround, 'AI_FACILITY', time, ({ name }) => [name])
    const kept = shops.filter(isKept)
    for (const shop of this.shops.all()) {
      this.known.set(shop.id, shop)
      this.shops.remove(shop.id)
    }
    for (const shop of kept) {
      const id = FIRST_SHOP + shop.id
      const { joinedAt = time, status = 1 } = this.known.get(id) ?? {}
      this.shops.add({ ...shop, id, joinedAt, status, providerCode })
    }
    this.facilities = facilities.filter(isKept).sort(by('distanceKm'))
    const counts = {
      merchantPassed: kept.length,
      merchantBlocked: shops.length - kept.length,
      facilityPassed: this.facilities.length,
      facilityBlocked: facilities.length - this.facilities.length,
    }
    Object.assign(run, counts, { status: 1, providerCode, errMsg, modelName: '内置参考集', latencyMs: 300 })
    return counts
  }

  private within<T extends KnownShop | KnownFacility>(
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
      .map(({ place, ...found }) => {
        const content = { bizType, refName: place.name, texts: textsOf(place) }
        return { ...place, ...found, auditStatus: judge(scope, content, time) }
      })
  }
}

const isKept = ({ auditStatus }: Collected) => auditStatus !== 'BLOCKED'

/**
 * The providers in their order, the chosen one first. Without any key nobody is asked; with one the call would
 * leave the machine, so it fails.
 */
export function askModels(scope: Scope, { providerCode: chosen }: NearbyConfig) {
  const order = Object.keys(COLLECT_PROVIDERS).sort((a, b) => Number(b === chosen) - Number(a === chosen))
  const asked = order.flatMap((code) =>
    providers(scope).where((one) => one.providerCode === code && !!one.enabled && !!one.apiKeyMasked),
  )
  const errMsg = asked.map(({ providerName }) => `${providerName}：演示服务不向外发起连接`).join(' → ')
  return { providerCode: asked.length ? 'LOCAL' : 'SIMULATED', errMsg }
}

export function noteCollection(scope: Scope, { shops, facilities }: Library): void {
  const found = [...shops.all(), ...facilities]
  const tokens = tokensOf(...found.map(({ name, address }) => name + address))
  noteUse(scope, { module: 'NEARBY', scene: '周边商家采集', engine: 'LOCAL', tokens })
}

const LAST_RUN_DAYS_AGO = 38

/** The demo park has collected once, when its providers failed. */
export const library = remembered((scope) => {
  const made = new Library(scope)
  if (!scope.seeded) return made
  Object.assign(made.config, { centerName: '澄湾岩汐景区', centerLng: 121.94, centerLat: 30.13 })
  const run = made.begin(formatDateTime(scope.now() - LAST_RUN_DAYS_AGO * DAY_MS))
  made.finish(run, {
    providerCode: 'LOCAL',
    errMsg: '豆包：连接超时 → 通义千问：未配密钥 → DeepSeek：连接超时',
  })
  return made
})

/** The queue and the trace, with what the first collection has brought. */
export function judged(scope: Scope) {
  library(scope)
  return judgements(scope)
}
