/** What goods on a shelf are told apart by, besides how many there are: whether they are damaged, and until when they can be sold. */
import { addDays, addMonths, toDMYString } from '../../base/dates.ts';
import { texts } from '../../base/translations.ts';
import type { ScreenController } from '../../core/screens/ScreenController.ts';
import type { Item } from '../../data/tables/items.ts';

export const expiryTexts = texts({
  ItemExpiredQty: ['Expired', 'منتهي', 'Périmé'],
  ItemNearExpiryQty: ['Expires soon', 'قريب الانتهاء', 'Expire bientôt'],
  ItemNearExpiryPeriod2Qty: ['Expires later', 'ينتهي لاحقًا', 'Expire plus tard'],
  ItemNearExpiryPeriod3Qty: ['Expires much later', 'ينتهي بعد مدة', 'Expire bien plus tard'],
  ItemDamagedQty: ['Damaged', 'تالف', 'Abîmé'],
});
const words = texts({ until: ['Expires by {0}', 'ينتهي حتى {0}', "Expire d'ici le {0}"] });

/** The periods of an item that its quantities belong to, in days or in months. */
const PERIODS: Readonly<Record<string, 'ItemNearExpiryPeriod' | `ItemNearExpiryPeriod${2 | 3}`>> = {
  ItemNearExpiryQty: 'ItemNearExpiryPeriod',
  ItemNearExpiryPeriod2Qty: 'ItemNearExpiryPeriod2',
  ItemNearExpiryPeriod3Qty: 'ItemNearExpiryPeriod3',
};
/** The later periods are asked for where the company has them for the item. */
export const isAsked = (item: Item, fieldName: string): boolean =>
  fieldName === 'ItemNearExpiryQty' || !(fieldName in PERIODS) || item[PERIODS[fieldName]!] !== null;

/** The value of `NearExpiryCheckPeriods` with which they are days. */
const DAYS = 1;

/** The last day that counts as "soon" or "later", for the keypad; nothing where the field or the item has none. */
export function expiryLimit(screen: ScreenController, item: Item, fieldName = ''): string {
  const { core, tolka } = screen;
  const period = item[PERIODS[fieldName]!];
  if (!period) return '';
  const now = core.getDate();
  const inMonths = addMonths(new Date(now.getFullYear(), now.getMonth(), 1), period);
  const limit = tolka.getSetting('NearExpiryCheckPeriods', DAYS) === DAYS ? addDays(now, period) : inMonths;
  return screen.text(words.until, toDMYString(limit));
}
