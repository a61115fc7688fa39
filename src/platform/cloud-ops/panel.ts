import type { Loaded } from '@/core/use/load'

/** What a panel can do for the operations centre. */
export interface Panel {
  /** Loads everything that the panel shows anew; fails when something didn't come. */
  refresh?: () => Promise<void>
}

/** A failure that the user has read already. */
export class Told extends Error {}

/**
 * The `refresh` of a panel that shows these loads, each of which tells its own failure:
 *
 *     defineExpose({ refresh: refreshing(tenants, versions) })
 */
export const refreshing =
  (...loads: Array<Pick<Loaded<unknown>, 'reload' | 'failure'>>): Required<Panel>['refresh'] =>
  async () => {
    await Promise.all(loads.map(({ reload }) => reload()))
    const failed = loads.find(({ failure }) => failure.value)
    if (failed) throw new Told(failed.failure.value)
  }
