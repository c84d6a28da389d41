/**
 * Lets the user narrow a report by several criteria at once:
 *
 *   const filter = await showDynamicFilter(this.app, { FilterList: [salesmen, dates] });
 *   if (filter) this.reload(salesmen.FilterStore.rows, filter.fromDate, filter.toDate);
 */
import type { App } from '../../app.ts';
import type { DynamicFilterAnswer, DynamicFilterOptions } from './filterTypes.ts';

/** Nothing when the user has left the filter. */
export const showDynamicFilter = (
  { core }: App,
  options: DynamicFilterOptions,
): Promise<DynamicFilterAnswer | undefined> =>
  new Promise((resolve, reject) => {
    core.addPanel('tolka-dynamicfilter', { ...options, callback: resolve }).then((screen) => {
      if (!screen) resolve(undefined);
    }, reject);
  });
