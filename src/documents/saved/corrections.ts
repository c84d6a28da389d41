/** What the company knows of e-invoices that this device has not heard yet: the tax authority may have answered there. */
import type { App } from '../../app.ts';
import { asRows } from '../../data/sync/asRows.ts';
import { guid, int, text } from '../../data/tables/table.ts';
import { CANCELLED, type SavedDocument } from './savedKind.ts';

const columns = { VoucherGuid: guid, ZatcaStatusID: int.null, VoucherStatusID: text.null };

interface Correction {
  VoucherGuid: string;
  ZatcaStatusID: number | null;
  VoucherStatusID: string | null;
  /** What the device said when the company was asked. What it hears later is newer. */
  before: number | null | undefined;
}

/** The last answer: whoever opens a document of the list that has asked reads the same there. */
const answers = new WeakMap<App, ReadonlyMap<string, Correction>>();

/** Without an answer the device's own states stand. */
export async function askCorrections(
  app: App,
  customerId: number,
  documents: readonly SavedDocument[],
): Promise<void> {
  const states = new Map(
    documents.flatMap(({ VoucherGuid, ZatcaStatusID }) =>
      VoucherGuid ? [[VoucherGuid, ZatcaStatusID] as const] : [],
    ),
  );
  answers.delete(app);
  if (states.size === 0) return;
  const asked = await app.sync.request<{ data: unknown }>(
    'GetCorrectedZatcaVouchers',
    { customerId, voucherGuids: JSON.stringify([...states.keys()]) },
    { silent: true, standard: ['dbVersion', 'companyId', 'ownerId'] },
  );
  if (!asked.ok) return;
  const rows = asRows({ columns }, asked.reply.data, ['VoucherGuid']);
  const answer = rows.map(
    (row) => [row.VoucherGuid, { ...row, before: states.get(row.VoucherGuid) }] as const,
  );
  answers.set(app, new Map(answer));
}

const REJECTED = 3;
const TAX_INVOICE = 1;
/** Cancelled or deleted. */
const GONE = ['C', 'D'];

/** Puts them right by what the company has said. */
export function correct(app: App, documents: readonly SavedDocument[]): void {
  const answer = answers.get(app);
  for (const document of documents) {
    const told = answer?.get(document.VoucherGuid ?? '');
    if (!told || told.before !== document.ZatcaStatusID) continue;
    if (told.ZatcaStatusID !== null) document.ZatcaStatusID = told.ZatcaStatusID;
    // What was rejected is looked at as a tax invoice, whatever it was sent as.
    if (told.ZatcaStatusID === REJECTED) document.ZatcaVoucherTypeID = TAX_INVOICE;
    if (GONE.includes(told.VoucherStatusID ?? '')) document.StatusID = CANCELLED;
  }
}
