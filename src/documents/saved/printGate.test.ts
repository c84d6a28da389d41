/*
 * Checks when a saved document may be printed, from the bare rules up to the running app. The
 * first table calls the functions in `gates` directly with plain facts, so it needs neither app
 * nor database. The second sends a return and its invoice through `printThroughGate` with the
 * printer faked, and looks at the record or message that comes out. The last sells, prints and
 * resends through the screens against a sandbox company, where the steps build on each other: the
 * same invoice is first unsent, then sent without a decision, then printable.
 */
import { expect, test, vi } from 'vitest';
import { createCompany } from '../../../sandbox/company.ts';
import { eInvoicing } from '../../../sandbox/eInvoicing.ts';
import { startTestApp } from '../../../tests/app.ts';
import type { PrintRequest } from '../../printing/printData.ts';
import { type Gate, gates, printThroughGate } from './printGate.ts';
import type { SavedDocument } from './savedKind.ts';

/** States of e-invoices, their types, and where customers are. */
const [WAITS, CLEARED, REJECTED, UNFINISHED] = [1, 2, 3, 5];
const [TAX, SIMPLE] = [1, 2];
/**
 * The gates compare a direction only with 2 and 3, so `HOME` counts merely as neither of them.
 */
const [HOME, ABROAD, INTERNAL] = [1, 2, 3];

/**
 * Taken from the parameter of a gate, as the interface itself is not exported.
 */
type Facts = Parameters<(typeof gates)['row']>[0];
/**
 * Spread into a row it adds the second paper: `sold(WAITS)` is a waiting tax invoice beside the
 * return.
 */
const sold = (state: number | null, type: number | null = TAX) => ({ invoice: { state, type } });

/** A tax invoice at home is what they are about, if nothing else is said. */
test.each<[gates: Gate[], facts: Partial<Facts>, verdict: string]>([
  // Without an e-invoice, and when it is cleared.
  [['row', 'desk', 'invoice', 'return'], { state: null, type: null }, 'print'],
  [['row', 'desk', 'invoice', 'return'], { state: CLEARED }, 'print'],

  // What has to be cleared is sent first, and has no paper when it is rejected.
  [['row', 'desk', 'invoice', 'return'], { state: WAITS }, 'send'],
  [['row', 'desk', 'invoice', 'return'], { state: REJECTED }, 'rejected'],
  [['row', 'desk', 'invoice', 'return'], { state: UNFINISHED }, 'none'],
  [['row', 'desk', 'invoice', 'return'], { state: WAITS, isNote: true }, 'print'],

  // Simplified ones are printed while they wait, unless they are cleared as well.
  [['row', 'desk', 'invoice', 'return'], { state: WAITS, type: SIMPLE }, 'print'],
  [['row', 'invoice', 'return'], { state: WAITS, type: SIMPLE, isDirect: true }, 'send'],
  [['row', 'invoice', 'return'], { state: REJECTED, type: SIMPLE }, 'rejected'],
  [['invoice'], { state: REJECTED, type: SIMPLE, isNote: true }, 'rejected'],
  [['desk'], { state: REJECTED, type: SIMPLE }, 'print'],

  // Abroad all of them are cleared, and inside of the company none.
  [['invoice', 'return'], { state: WAITS, type: SIMPLE, direction: ABROAD }, 'send'],
  [['invoice', 'return'], { state: WAITS, direction: INTERNAL }, 'print'],
  [['invoice', 'return'], { state: REJECTED, direction: INTERNAL }, 'rejected'],
  [['invoice', 'return'], { state: REJECTED, direction: INTERNAL, isDirect: true }, 'print'],

  // Goods that came back with an invoice are two papers, as soon as neither waits.
  [['row', 'desk', 'return'], { state: CLEARED, ...sold(CLEARED) }, 'choose'],
  [['row', 'return'], { state: CLEARED, ...sold(WAITS) }, 'send'],
  [['desk'], { state: CLEARED, ...sold(WAITS) }, 'choose'],
  [['row', 'return'], { state: CLEARED, ...sold(REJECTED) }, 'choose'],
  [['row', 'return'], { state: REJECTED, ...sold(CLEARED) }, 'choose'],
  [['row', 'return'], { state: REJECTED, type: SIMPLE, ...sold(REJECTED, SIMPLE) }, 'choose'],
  [['return'], { state: WAITS, isNote: true, ...sold(WAITS) }, 'choose'],
])('%s %j: %s', (names, facts, verdict) => {
  // The facts of the row come last and so win over the defaults. `{ state: WAITS, type: SIMPLE,
  // isDirect: true }` stays at home without an invoice, and `row` says 'send' because of
  // `isDirect` alone; `desk` does not look at that, which is why it is missing there.
  const all = { type: TAX, direction: HOME, isDirect: false, isNote: false, invoice: undefined, ...facts };
  // The name stands on both sides so that a failure tells which gate of the row disagreed.
  for (const name of names) expect([name, gates[name](all as Facts)]).toEqual([name, verdict]);
});

/** By whether they are cleared, each of them for itself. */
test.each<[why: string, returned: number[], invoiced: number[], chosen: string, end: unknown, isNote?: true]>(
  [
    ['both are simplified', [WAITS, SIMPLE], [WAITS, SIMPLE], 'Invoice', { VoucherCode: 'CASHINV' }],
    ['the other one is rejected', [REJECTED, TAX], [CLEARED, TAX], 'Invoice', { VoucherNumber: 'INV1' }],
    ['it is rejected', [CLEARED, TAX], [REJECTED, TAX], 'Invoice', 'NotAllowPrintRejectedInvoice'],
    ['the return is', [REJECTED, TAX], [CLEARED, TAX], 'Return', 'NotAllowPrintRejectedReturn'],
    ['it waits', [WAITS, TAX], [CLEARED, TAX], 'Return', { VoucherCode: 'RETURN', IsDeliveryNote: 1 }, true],
    ['the other one waits', [WAITS, TAX], [CLEARED, TAX], 'Invoice', { IsDeliveryNote: null }, true],
  ],
)('of a return and its invoice one is printed: %s', async (_, returned, invoiced, chosen, end, isNote) => {
  const t = await startTestApp({ user: 'sami' });
  const print = vi.spyOn(t.app.printing, 'print').mockResolvedValue(true);
  // `InvNumber` is what makes it two papers. `InvType` 4 becomes the code CASHINV once the invoice
  // is chosen, and `VoucherType` 10 decides which of the two rejection messages a return gets.
  const both = {
    VoucherCode: 'RETURN',
    VoucherType: 10,
    VoucherNumber: 'RET1',
    IsDeliveryNote: null,
    ZatcaStatusID: returned[0],
    ZatcaVoucherTypeID: returned[1],
    InvType: 4,
    InvNumber: 'INV1',
    InvoiceZatcaStatusID: invoiced[0],
    InvoiceZatcaVoucherTypeID: invoiced[1],
  } as SavedDocument;
  // Only a verdict of 'send' reads again, and no row here comes to that.
  const read = async () => both;
  await t.run(() => printThroughGate(t.app, both, { gate: 'row', read, ...(isNote && { isNote }) }));
  // The menu is answered here; the chosen half then goes through the gate once more, with its own
  // state.
  await t.pick(chosen);
  // A refusal leaves a message and no call of `print`, so the message is looked at first.
  // Otherwise the record given to the printer has to contain the expected fields.
  expect(t.message() ?? print.mock.lastCall?.[0]).toEqual(
    typeof end === 'string' ? end : expect.objectContaining(end as object),
  );
});

test('what waits is sent before it is printed, once: without an answer it is a delivery note, if he wants one', async () => {
  const company = createCompany();
  company.change(eInvoicing(1));
  const t = await startTestApp({ user: 'sami', company });
  await t.visitCustomer();
  await t.app.data.transaction((tx) =>
    tx.executeSql("UPDATE bfrdCustomer SET CustomerVatNumber = '300000000000003'"),
  );
  // The sending that the first Print starts must fail as well, or the question about the delivery
  // note would not come.
  company.fail('PostInvoiceXml', 'drop', { times: 2 });
  await t.open('sales-invoice');
  await t.tap('item', 'Still water 600 ml');
  for (const key of ['1', 'ok', 'Next', 'Next', 'yes', 'no', 'backButton']) await t.tap(key);

  await t.open('sales-viewsales');
  // Answers with the layout of the panel that printing has opened. It is read before going back,
  // which leaves the list ready for the next Print.
  const printed = async (...keys: string[]) => {
    for (const key of ['Print', ...keys]) await t.tap(key);
    const { LayoutDocID } = t.app.core.activePanel!.config as PrintRequest;
    await t.tap('backButton');
    return LayoutDocID;
  };
  // Once the delivery note is accepted, the gate is asked again with `isNote` and lets the invoice
  // through, though it still waits.
  expect(await printed('no', 'yes')).toBe(58);

  // It was sent, and nobody has decided yet.
  const send = vi.spyOn(t.app.einvoice, 'resendPendingZatcaInvoices').mockResolvedValue({ ok: true });
  await t.tap('Print');
  // The faked sending succeeds but changes nothing in the database, so the document read anew
  // still says 'send'. That ends in a refusal instead of another round, hence the single call.
  expect([t.message(), send.mock.calls.length]).toEqual(['NotAllowPrintNewInvoice', 1]);
  await t.tap('ok');
  send.mockRestore();
  // With real sending back, the gate no longer says 'send' after the document is read again, so
  // the paper opens without a question and no further keys are needed.
  expect(await printed()).toBe(1);
});
