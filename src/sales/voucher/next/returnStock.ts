/** The company limits what a van may hold, by its value: what comes back has to find room in it. */
import { sumOf } from '../../../base/arrays.ts';
import { messages } from '../../../base/translations.ts';
import type { VanSize } from '../../../core/product/routeAndVan.ts';
import type { Owner } from '../../../data/tables/owner.ts';
import type { Check } from '../../../ui/asking/agree.ts';
import type { Terms } from '../../model/terms.ts';
import type { InvoiceController } from '../InvoiceController.ts';

messages({
  EXDMAXSTOCKVAL: [
    'With these goods the van holds more than it may: {0} of {1}',
    'بهذه البضاعة تتجاوز الشاحنة القيمة المسموحة: {0} من {1}',
    'Avec ces articles, le véhicule dépasse sa valeur permise : {0} sur {1}',
  ],
});

/** Beside which goods those that come back are counted, by `AllowExceedMaxStockVal`. Other values limit nothing. */
const Beside = { van: 0, requests: 2 };

/** What is in the van changes with a download only, and that brings other terms. */
const vans = new WeakMap<Terms, VanSize & { owner: Owner | undefined }>();

const findsRoom: Check<InvoiceController> = (screen) => {
  const { tolka, utils, voucher } = screen;
  // What comes back from an invoice has been in the van before.
  const isLimited =
    voucher.kind.findsEarlierInvoices &&
    voucher.filled.every(({ rfmi }) => !rfmi) &&
    tolka.getSetting('ValidateReturnMaxStockVal', 0) === 1;
  const value = sumOf(voucher.filled, ({ Return }) => Return.ItemQty * Math.max(0, Return.ItemPriceUnit1));
  if (!isLimited || value === 0) return undefined;
  const van = vans.get(voucher.terms);
  if (!van) return { message: 'Loading', fetch: () => read(screen) };
  const { CurrentVanValue, owner } = van;
  const mode = tolka.getSetting('AllowExceedMaxStockVal', -1);
  const beside = { [Beside.van]: CurrentVanValue, [Beside.requests]: owner?.OwnerPendingSRVal ?? 0 }[mode];
  const all = utils.toMoney(value + (beside ?? 0));
  const most = owner?.OwnerMaxStockVal ?? 0;
  if (beside === undefined || all <= most) return undefined;
  return {
    message: 'EXDMAXSTOCKVAL',
    params: [utils.moneyText(all), utils.moneyText(most)],
    approval: 'EXDMAXSTOCKVAL',
    covers: 'all',
    document: 'return',
  };
};
export default findsRoom;

async function read({ data, tolka, voucher }: InvoiceController): Promise<boolean> {
  const van = await data.transaction(async (tx) => ({
    ...(await tolka.getCurrentVanSize(tx)),
    owner: await tolka.getOwner(tx),
  }));
  vans.set(voucher.terms, van);
  return true;
}
