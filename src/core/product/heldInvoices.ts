/**
 * Sales and returns at a counter that wait while others are served, and the one that is entered just now. They belong to the whole app
 * (`tolka.inProcessInvoices`) and lie beside the database, where no download reaches them. Whoever changes the list stores it.
 */
import type { App } from '../../app.ts';
import { queue } from '../../base/async.ts';
import type { InLanguages } from '../../base/names.ts';
import type { UnitItem } from '../utils/units.ts';
import { savedAs } from './savedVouchers.ts';

type Named<Field extends string> = Partial<InLanguages<Field>>;

/** What others read of a line; the counter keeps whatever it needs to go on with it. */
export interface HeldItem extends UnitItem, Named<'ItemName'> {
  ItemID: number;
  ItemNumber: string;
  InvoiceItemQty: number;
  InvoiceItemTotalVal: number;
  ReturnItemQty: number;
  ReturnItemTotalVal: number;
}

export interface HeldInvoice
  extends Named<'InvoiceDesc'>,
    Named<'CustomerDesc'>,
    Named<'HHUserDesc'>,
    Named<'VouTypeName'> {
  /** Its number among them. */
  InvoiceID: number;
  InvoiceType: number;
  InvoiceTotalVal: number;
  InvoiceDate: string;
  CustomerID: number;
  InvoiceDetail: readonly HeldItem[];
  HHUserID: number;
  /** False for a return. */
  IsInvoice: boolean;
  featureCode: string;
  /** What the counter goes on with, as plain data. */
  kept?: { readonly voucher: { readonly id?: string } };
  /** Marks of the closing of the day: chosen there, and kept for the next one. */
  selectedVoucher?: 0 | 1;
  keepVoucher?: 0 | 1;
}

/**
 * Reads them once: from then on the device follows what is in memory, which may be ahead of it. One that was sold right before the app was
 * killed is no longer among them.
 */
export async function readHeldInvoices(app: App): Promise<void> {
  const { core, data, tolka } = app;
  const held = tolka.inProcessInvoices;
  if (held.isRead) return;
  const stored = await data.objects.get<{ data: HeldInvoice[] }>('InProcessInvoices', 'POSINV');
  const isSold = ({ kept }: HeldInvoice) => Boolean(kept?.voucher.id && savedAs(core, kept.voucher.id));
  const waiting = (stored?.data ?? []).filter((invoice) => !isSold(invoice));
  held.Invoices = [...waiting, ...held.Invoices];
  held.isRead = true;
  // Nobody knows for ever what was sold: the device has to forget it as well.
  if (waiting.length < (stored?.data.length ?? 0))
    await storeHeldInvoices(app).catch((error) => core.messages.logDefect(error));
}

/** The writes of each app, one after the other, and the one that has not begun. */
const writes = new WeakMap<App, { inTurn: ReturnType<typeof queue>; next?: Promise<void> | undefined }>();

/** After every change. However fast they follow each other, one write is on its way, and the next one has all that came meanwhile. */
export function storeHeldInvoices(app: App): Promise<void> {
  const writer = writes.get(app) ?? { inTurn: queue() };
  writes.set(app, writer);
  writer.next ??= writer.inTurn(() => {
    writer.next = undefined;
    const { data, tolka } = app;
    return data.objects.put('InProcessInvoices', {
      POSINV: 'POSINV',
      data: tolka.inProcessInvoices.Invoices,
    });
  });
  return writer.next;
}
