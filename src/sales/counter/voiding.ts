/** Takes goods off the invoice again. Some companies want a supervisor to see it: what was scanned may be in the bag already. */
import { sumOf } from '../../base/arrays.ts';
import { toTolkaString } from '../../base/dates.ts';
import { namesFrom } from '../../base/names.ts';
import type { KeypadField } from '../../ui/unit-quantity/UnitQuantityConfig.ts';
import type { Line } from '../model/lines.ts';
import type { POSInvoiceController } from './POSInvoiceController.ts';

/** The value of `AllowVoidItemsInPOSScreens` with which a supervisor has to allow it. */
const APPROVED = 2;

/**
 * The quantity has another field name on a sale than on a return, and this holds for both.
 */
export const isQuantity = ({ fieldName }: KeypadField<Line>): boolean =>
  fieldName === 'InvoiceItemQty' || fieldName === 'ReturnItemQty';

/** Answers whether it is gone. */
export function removeLine(screen: POSInvoiceController, line: Line): Promise<boolean> {
  const { goods, refusals, scans, voucher } = screen;
  // Waiting for the supervisor is part of what runs in here, not only the removal itself.
  return scans.whileTakenOff(async () => {
    if (!(await mayVoid(screen, [line]))) return false;
    voucher.clear(line);
    refusals.settle(line);
    // Has to follow the clearing, or the line just removed could be named as the latest. Without
    // any goods left it is undefined.
    goods.latest = voucher.filled.at(-1);
    return true;
  });
}

export async function removeAll(screen: POSInvoiceController): Promise<unknown> {
  const { core, refusals, scans, voucher } = screen;
  if (voucher.filled.length === 0) return core.showMessage('InsertInvoiceItem');
  // The cashier is asked before the supervisor, so that nobody is called for a key tapped by
  // mistake.
  if ((await core.showConfirmMessage('deleteAllItems')) !== true) return undefined;
  return scans.whileTakenOff(async () => {
    // Comes before anything is emptied: without an approval both the goods and the refusals stay.
    if (!(await mayVoid(screen, voucher.filled))) return;
    refusals.all = [];
    voucher.clear();
  });
}

/**
 * A company without this setting counts as 1, which needs no supervisor.
 */
export const needsSupervisor = ({ tolka }: POSInvoiceController): boolean =>
  tolka.getSetting('AllowVoidItemsInPOSScreens', 1) === APPROVED;

/** Asked anew each time. */
export async function mayVoid(screen: POSInvoiceController, lines: readonly Line[]): Promise<boolean> {
  const { asker, core, held, kind, voucher } = screen;
  if (!needsSupervisor(screen)) return true;
  // Sales and returns are approved as separate operations.
  const operation = kind.isInvoice ? 'ALLWVOIDINVITMS' : 'ALLWVOIDRTNITMS';
  const approval = await asker.approvals.ask(operation, {
    // In the same words, also for goods that came back.
    messageCode: 'ALLWVOIDINVITMSMsg',
    reasons: 'ifWanted',
    ACCustomField3: voucher.terms.CustomerID,
    ACCustomField4: '',
    ACCustomField5: held.find(held.InvoiceID)?.InvoiceType,
    ACCustomField6: toTolkaString(core.getDate()),
    ACCustomField9: JSON.stringify(describe(screen, lines)),
  });
  return approval !== undefined;
}

/** What the supervisor sees of it. */
function describe({ held, kind }: POSInvoiceController, lines: readonly Line[]): object {
  const part = kind.isInvoice ? 'Invoice' : 'Return';
  // Without a line all four are zero, so the fields are there in either case.
  const unitsOf = (line: Line | undefined) => ({
    NumberOfUnits: line?.NumberOfUnits ?? 0,
    ItemPackSize12: line?.ItemPackSize12 ?? 0,
    ItemPackSize23: line?.ItemPackSize23 ?? 0,
    ItemPackSize34: line?.ItemPackSize34 ?? 0,
  });
  const Items = lines.map((line) => ({
    ItemQty: line[part].ItemQty,
    ItemVal: line[part].ItemTotalVal,
    ItemNumber: line.ItemNumber,
    ...namesFrom(line, 'ItemName'),
    ...unitsOf(line),
  }));
  // Name, units and quantity stand at the top only for a single line. With two lines of 3 and 9,
  // `ItemQty` there is 0, while `NoOfItem` is 2 and `TotalQty` 12.
  const only = lines.length === 1 ? lines[0] : undefined;
  const invoice = held.find(held.InvoiceID);
  return {
    ...namesFrom(invoice, 'VouTypeName'),
    ...namesFrom(invoice, 'HHUserDesc'),
    NoOfItem: lines.length,
    Items,
    ItemQty: only?.[part].ItemQty ?? 0,
    ...namesFrom(only, 'ItemName'),
    ...unitsOf(only),
    TotalValue: sumOf(Items, ({ ItemVal }) => ItemVal),
    TotalQty: sumOf(Items, ({ ItemQty }) => ItemQty),
  };
}
