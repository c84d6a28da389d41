/**
 * The e-invoices that the tax authority has rejected, as the company lists them, and those of them that are settled by now. Of what has become
 * of them on this device since, the company may not have heard yet.
 */
import type { App } from '../../app.ts';
import { readObject } from '../../base/encodings.ts';
import type { Failure } from '../../data/outcomes.ts';
import { sql } from '../../data/sql.ts';
import { asRows } from '../../data/sync/asRows.ts';
import { isNewestEInvoice, type ZatcaVoucher } from '../../data/tables/einvoice.ts';
import {
  bit,
  dateTime,
  decimal,
  inLanguages,
  int,
  type Row,
  type Table,
  text,
} from '../../data/tables/table.ts';
import { unpack } from '../packed.ts';
import { ClearanceStatus, type Remark } from '../taxGateways.ts';

const columns = {
  VoucherCode: text.null,
  VoucherType: int,
  VoucherNumber: text,
  VoucherDate: dateTime.null,
  VoucherValue: decimal,
  LineOfBusinessID: int.null,
  ...inLanguages('VouTypeName'),
  CustomerID: int,
  CustomerNumber: text.null,
  ...inLanguages('CustomerDesc'),
  ZatcaStatusID: int.null,
  ZatcaErrorMessage: text.null,
  // What papers ask for.
  IsDeliveryNote: bit.null,
  isFromPOSinvoice: bit.null,
  voucherPaymentTransactionID: text.null,
};
type Told = Row<Table<typeof columns>>;

/** How a rejected e-invoice stands now. Only those that are still rejected can be issued again. */
export type Standing = 'rejected' | 'waiting' | 'cleared' | 'cancelled';

export interface RejectedInvoice extends Told {
  standing: Standing;
  /** What the authority has objected to, in its own words. */
  reasons: readonly string[];
}

/** What the device knows of their newest e-invoices, and whether the voucher still counts. The numbers come as a JSON list. */
const OWN = sql<
  Pick<
    ZatcaVoucher,
    'VoucherNumber' | 'VoucherType' | 'ZatcaStatusID' | 'ZatcaErrorMessage' | 'IsCompleted'
  > & {
    isCancelled: 0 | 1;
  },
  [numbers: string]
>`
  SELECT VoucherNumber, VoucherType, ZatcaStatusID, coalesce(ZatcaErrorMessage, _Remarks) AS ZatcaErrorMessage, IsCompleted,
    EXISTS (SELECT 1 FROM bfruInvoiceHeader
      WHERE InvoiceType = z.VoucherType AND InvoiceNumber = z.VoucherNumber AND InvoiceStatusID = 'C')
    OR EXISTS (SELECT 1 FROM bfruReturnHeader
      WHERE ReturnType = z.VoucherType AND ReturnNumber = z.VoucherNumber AND ReturnStatusID = 'C') AS isCancelled
  FROM bfruZatcaVoucher z
  WHERE VoucherNumber IN (SELECT value FROM json_each(?)) AND ${isNewestEInvoice('z')}`;

type Listed = { ok: true; rows: RejectedInvoice[] } | Failure;

/** Of one customer, or of all with 0. */
export async function getRejectedInvoices(app: App, CustomerID: number): Promise<Listed> {
  const standard = ['dbVersion', 'CompanyID', 'OwnerID'] as const;
  const asked = await app.sync.request<{ data: unknown; data1: unknown }>(
    'GetZatcaVoucher',
    { CustomerID },
    { standard },
  );
  if (!asked.ok) return asked;
  const read = (rows: unknown) => asRows({ columns }, rows, ['VoucherNumber', 'VoucherType']);
  const [open, settled] = [read(asked.reply.data), read(asked.reply.data1)];
  const numbers = JSON.stringify([...open, ...settled].map(({ VoucherNumber }) => VoucherNumber));
  const own = await app.data.transaction((tx) => tx.getData(OWN, numbers));
  const isOf = (told: Told) => (known: (typeof own)[number]) =>
    known.VoucherNumber === told.VoucherNumber && known.VoucherType === told.VoucherType;
  const describe = (told: Told, isOpen: boolean): RejectedInvoice => {
    const known = own.find(isOf(told));
    // What was issued again on another device is settled, although this one does not know it yet.
    const newest = known && (isOpen || known.ZatcaStatusID !== ClearanceStatus.rejected) ? known : told;
    const ZatcaErrorMessage = newest.ZatcaErrorMessage ?? told.ZatcaErrorMessage;
    return {
      ...told,
      ZatcaErrorMessage,
      standing: known?.isCancelled ? 'cancelled' : standingOf(newest, isOpen),
      reasons: reasonsIn(ZatcaErrorMessage),
    };
  };
  return {
    ok: true,
    rows: [...open.map((told) => describe(told, true)), ...settled.map((told) => describe(told, false))],
  };
}

/** One that is rejected for good was cancelled. */
function standingOf(
  { IsCompleted, ZatcaStatusID }: Partial<Pick<ZatcaVoucher, 'IsCompleted' | 'ZatcaStatusID'>>,
  isOpen: boolean,
): Standing {
  if (ZatcaStatusID === ClearanceStatus.rejected)
    return isOpen && IsCompleted !== 1 ? 'rejected' : 'cancelled';
  if (ZatcaStatusID === ClearanceStatus.cleared) return 'cleared';
  return ZatcaStatusID || !isOpen ? 'waiting' : 'rejected';
}

/** Codes help nobody who stands in a shop. */
function reasonsIn(packed: string | null): string[] {
  const { errorMessages } = readObject(packed && unpack(packed));
  const remarks = (Array.isArray(errorMessages) ? errorMessages : []) as Remark[];
  return remarks.flatMap((one) => (typeof one === 'string' ? one : one?.message || one?.code) || []);
}
