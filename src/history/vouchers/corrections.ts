/** What the company knows of e-invoices that this device has not heard yet: the tax authority may have answered there. */
import type { App } from '../../app.ts';
import { asRows } from '../../data/sync/asRows.ts';
import { guid, int, text } from '../../data/tables/table.ts';
import { CANCELLED, type SavedDocument } from '../../documents/saved/savedKind.ts';

const columns = { VoucherGuid: guid, ZatcaStatusID: int.null, VoucherStatusID: text.null };

export interface Correction {
  VoucherGuid: string;
  ZatcaStatusID: number | null;
  VoucherStatusID: string | null;
  /** What the device said when the company was asked. What it hears later is newer. */
  before: number | null | undefined;
}

/** Nothing without an answer: then the device's own states stand. */
export async function askCorrections(
  { sync }: App,
  customerId: number,
  documents: readonly SavedDocument[],
): Promise<Correction[]> {
  const states = new Map(
    documents.flatMap(({ VoucherGuid, ZatcaStatusID }) =>
      VoucherGuid ? [[VoucherGuid, ZatcaStatusID] as const] : [],
    ),
  );
  if (states.size === 0) return [];
  const asked = await sync.request<{ data: unknown }>(
    'GetCorrectedZatcaVouchers',
    { customerId, voucherGuids: JSON.stringify([...states.keys()]) },
    { silent: true, standard: ['dbVersion', 'companyId', 'ownerId'] },
  );
  if (!asked.ok) return [];
  return asRows({ columns }, asked.reply.data, ['VoucherGuid']).map((row) => ({
    ...row,
    before: states.get(row.VoucherGuid),
  }));
}

const REJECTED = 3;
const TAX_INVOICE = 1;
/** Cancelled or deleted. */
const GONE = ['C', 'D'];

export function correct(documents: readonly SavedDocument[], corrections: readonly Correction[]): void {
  const known = new Map(corrections.map((one) => [one.VoucherGuid, one]));
  for (const document of documents) {
    const told = known.get(document.VoucherGuid ?? '');
    if (!told || told.before !== document.ZatcaStatusID) continue;
    if (told.ZatcaStatusID !== null) document.ZatcaStatusID = told.ZatcaStatusID;
    // What was rejected is looked at as a tax invoice, whatever it was sent as.
    if (told.ZatcaStatusID === REJECTED) document.ZatcaVoucherTypeID = TAX_INVOICE;
    if (GONE.includes(told.VoucherStatusID ?? '')) document.StatusID = CANCELLED;
  }
}
