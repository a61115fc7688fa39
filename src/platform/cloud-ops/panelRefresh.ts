import type { Loaded } from '@/core/use/load'

/** Function that a panel can expose to the operations centre. */
export interface RefreshablePanel {
  /** Reloads all data of the panel. Rejects if something could not be loaded. */
  refresh?: () => Promise<void>
}

/** An error whose message is already on the screen. */
export class ShownError extends Error {}

/**
 * Creates the `refresh` of a panel from its loads, which show their errors themselves:
 *
 *     defineExpose({ refresh: createRefresh(tenants, versions) })
 */
export const createRefresh =
  (...loads: Array<Pick<Loaded<unknown>, 'reload' | 'failure'>>): Required<RefreshablePanel>['refresh'] =>
  async () => {
    await Promise.all(loads.map(({ reload }) => reload()))
    const failed = loads.find(({ failure }) => failure.value)
    if (failed) throw new ShownError(failed.failure.value)
  }
