/**
 * Sales and returns at a counter that wait while others are served. They belong to the whole app (`tolka.inProcessInvoices`) and lie beside the
 * database, where no download reaches them.
 */
import type { App } from '../../app.ts';
import type { UnitItem } from '../utils/units.ts';

type Lan = 1 | 2 | 3 | 4;
type InLanguages<Prefix extends string> = Partial<Record<`${Prefix}Lan${Lan}`, string | null>>;

/** What others read of a line; the counter keeps whatever it needs to go on with it. */
export interface HeldItem extends UnitItem, InLanguages<'ItemName'> {
  ItemID: number;
  ItemNumber: string;
  InvoiceItemQty: number;
  InvoiceItemTotalVal: number;
  ReturnItemQty: number;
  ReturnItemTotalVal: number;
}

export interface HeldInvoice
  extends InLanguages<'InvoiceDesc'>,
    InLanguages<'CustomerDesc'>,
    InLanguages<'HHUserDesc'>,
    InLanguages<'VouTypeName'> {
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
  /** Marks of the closing of the day: chosen there, and kept for the next one. */
  selectedVoucher?: 0 | 1;
  keepVoucher?: 0 | 1;
}

/** After every change. */
export const storeHeldInvoices = ({ data, tolka }: App): Promise<void> =>
  data.objects.put('InProcessInvoices', { POSINV: 'POSINV', data: tolka.inProcessInvoices.Invoices });
