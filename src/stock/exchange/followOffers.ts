/**
 * Offers of goods that a colleague answers through the company. While one is open, the giver's phone asks after it with each upload, whatever he
 * does: once it is accepted, the goods are gone from his van, and he must not sell them again.
 */
import type { App } from '../../app.ts';
import { isStockOld, refreshStock } from '../../ui/synchronization/stockRefresh.ts';

/** The setting that keeps them until they are settled. */
export const OPEN_OFFERS = 'OpenExchangeOffers';

export function followOffers(app: App): void {
  app.sync.afterUploads.push(async () => {
    if (app.core.getSetting(OPEN_OFFERS) !== undefined) {
      const { askAfterOffers } = await import('./openOffers.ts');
      await askAfterOffers(app);
    }
    if (isStockOld(app)) await refreshStock(app);
  });
}
