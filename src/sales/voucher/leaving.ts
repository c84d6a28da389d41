/** What has to be in order before the voucher leaves its summary, to be paid and saved. */
import { toTolkaString } from '../../base/dates.ts';
import { messages, texts } from '../../base/translations.ts';
import { agree, type Check } from '../../ui/asking/agree.ts';
import { sellsOnline } from '../model/onlineStock.ts';
import { tellSerials } from './distribution/tellSerials.ts';
import type { InvoiceController } from './InvoiceController.ts';
import { lastingChecks } from './opening.ts';
import { allocate } from './stock/allocate.ts';
import { isStillThere } from './stock/onlineStock.ts';
import { mayGoOn } from './wayToSummary.ts';

messages({
  InvalidReturnValue: [
    'What comes back is worth nothing',
    'البضاعة المرتجعة بلا قيمة',
    'Les articles retournés ne valent rien',
  ],
  'InvalidReturnValue.more': [
    'Correct its price or its discount first.',
    'صحح السعر أو الخصم أولًا.',
    "Corrigez d'abord le prix ou la remise.",
  ],
});
const { producedOn } = texts({
  producedOn: ['{0} ({1}): produced on', '{0} ({1}): تاريخ الإنتاج', '{0} ({1}) : produit le'],
});

export async function mayLeave(screen: InvoiceController): Promise<boolean> {
  const { asker, voucher } = screen;
  // A quantity that was corrected here may earn something else, and a download may have come.
  const isOpen = voucher.isRenewed || (voucher.kind.hasPromotions && !voucher.promotions);
  if (isOpen && !(await mayGoOn(screen))) return false;
  const isPlaced = (await allocate(screen)) && (await tellSerials(screen));
  if (!isPlaced || !(await agree([...lastingChecks, hasReturnValue, knowsDates], screen, asker)))
    return false;
  return !sellsOnline(voucher) || voucher.totals.InvoiceTotalQty === 0 || isStillThere(screen);
}

/** The values of `ValidateNetReturnValue`: each line has to be worth something, or all of them together. */
const Worth = { each: 2, all: 3 };

const hasReturnValue: Check<InvoiceController> = ({ tolka, voucher }) => {
  const returned = voucher.filled.filter(({ Return }) => Return.ItemQty > 0);
  if (!voucher.kind.checksNetReturn || returned.length === 0) return undefined;
  const mode = tolka.getSetting('ValidateNetReturnValue', 0);
  const isWorthless =
    (mode === Worth.each && returned.some(({ Return }) => Return.ItemTotalVal <= 0)) ||
    (mode === Worth.all && voucher.totals.ReturnItemTotalVal <= 0);
  return isWorthless ? { message: 'InvalidReturnValue' } : undefined;
};

/** The value of `ReturnDateEntryModeID` with which goods in this state tell when they were made. */
const DATED = 3;

const knowsDates: Check<InvoiceController> = (screen) => {
  const { core, tolka, voucher } = screen;
  for (const line of voucher.filled) {
    const place = line.Return.places.find(
      (one) => one.ItemQty > 0 && one.ReturnDateEntryModeID === DATED && !one.ProductionDate,
    );
    if (!place) continue;
    const title = screen.text(producedOn, core.lan(line, 'ItemName'), core.lan(place, 'ItemStatusDesc'));
    const fetch = async () => {
      const date = await tolka.showDatePicker({ title, max: screen.now() });
      if (date) voucher.take(line, 'Return', place, { ProductionDate: toTolkaString(date) });
      return date !== undefined;
    };
    return { message: 'Loading', fetch };
  }
  return undefined;
};
