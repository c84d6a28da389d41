/** What any quantity of an item has to meet, on whatever document it is entered. */
import type { App } from '../app.ts';
import { messages } from '../base/translations.ts';
import type { QuantityKind, UnitItem } from '../core/utils/units.ts';
import type { Check } from '../ui/asking/agree.ts';

messages({
  MaxQuantity: [
    'That is more than one line may hold',
    'الكمية أكبر من المسموح به للسطر الواحد',
    "C'est plus qu'une ligne ne peut contenir",
  ],
});

/** A quantity that is about to be entered on the line of an item. */
interface ItemQuantity {
  app: App;
  line: UnitItem;
  value: number;
}

/** Some items leave or come in whole packs only. */
export const isInWholePacks =
  (kind: QuantityKind): Check<ItemQuantity> =>
  ({ app, line, value }) =>
    app.utils.checkEnforceMinUnitPolicy(line, value, kind)
      ? undefined
      : { message: 'EnforceMinUnit', params: [app.core.lan(line, 'ItemName')] };
export const isWholePack = isInWholePacks('Sell');

export const isNotTooMuch: Check<Omit<ItemQuantity, 'line'>> = ({ app, value }) =>
  value > app.tolka.getSetting('MaxQuantity', Number.POSITIVE_INFINITY)
    ? { message: 'MaxQuantity' }
    : undefined;
