/**
 * What follows when a voucher is saved, in the order of `save.ts`. It counts by then: where one of these fails, the others are done all the
 * same. A step may answer words, which the user reads when all steps are done and the screen has closed.
 */
import '../model/save/messages.ts';
import type { App } from '../../app.ts';
import { type Done, failed, tellWhy } from '../../data/outcomes.ts';
import { sql } from '../../data/sql.ts';
import type { SyncController } from '../../data/sync/SyncController.ts';
import { Scope } from '../../data/tables/sync.ts';
import { tellCharge } from '../../documents/charge.ts';
import { sendNow } from '../../documents/sendNow.ts';
import type { EndCustomer } from '../model/header.ts';
import type { Stamp } from '../model/save/stamp.ts';
import { documentTitle } from '../model/save/voucherDocuments.ts';
import { isEInvoiced } from '../model/taxAuthority.ts';
import { voucherPayment } from '../model/voucherPayment.ts';
import { confirmNumber } from './delivery/reservedNumber.ts';
import { tellFate } from './quotations/companyQuotations.ts';
import { isChecked } from './stock/orderable.ts';
import type { VoucherScreen } from './VoucherScreen.ts';

/** Who buys at a counter, as papers name him. */
export function endCustomerOf({ voucher }: VoucherScreen): EndCustomer | undefined {
  const { selectedPOSCustomerDetail: customer } = voucher.header;
  return customer ? { ...customer, POSCustomerName: customer.POSCustomerName || 'Anonymous' } : undefined;
}

/** The device keeps who has bought at a counter, since the papers of an invoice name him. */
export async function keepEndCustomer(screen: VoucherScreen) {
  const { objects } = screen.data;
  const customer = endCustomerOf(screen);
  if (!customer) return;
  const kept = await objects.get<KeptEndCustomers>('POSCustomers', 'POSCUS');
  const { POSCustomerID } = customer;
  const others = (kept?.data ?? []).filter((one) => !POSCustomerID || one.POSCustomerID !== POSCustomerID);
  const data = [...others, customer];
  await objects.put('POSCustomers', { POSCUS: 'POSCUS', data } satisfies KeptEndCustomers);
}

interface KeptEndCustomers {
  POSCUS: 'POSCUS';
  data: EndCustomer[];
}

// The screen and its neighbours --------------------------------------------------------------------------------------

/** Until then nothing on the screen can be tapped. */
export function closeScreen(screen: VoucherScreen) {
  return screen.core.removePanel(screen);
}

/** The menu shows what is done: that was stored with the voucher. */
export function showDone({ menu }: VoucherScreen) {
  return menu.reloadMenuStatus();
}

/** The screen is gone by now: a line tells that the document is kept, under which number, and what it came to. */
export function tellSaved({ app, voucher }: VoucherScreen, stamp: Stamp) {
  const done = stamp.isCleared ? 'documentCleared' : 'documentSaved';
  if (!stamp.isCancelled) app.core.tell(done, documentTitle({ app, voucher, stamp }));
}

/** The app was killed before it could say so. Nobody waits for the answer: the app is starting. */
export async function tellSavedBefore(app: App, number: string): Promise<void> {
  if (await isUnanswered(app, number)) void app.core.showMessage('voucherNotCleared', [number]);
  else if (!(await app.einvoice.tellUnheard(number))) app.core.tell('savedBefore', [number]);
}

/** The company may want to hear of a document at once. The salesman goes on meanwhile. */
export function tellCompany(screen: VoucherScreen) {
  const { core, sync } = screen;
  const tell = async () => {
    for (const event of eventsOf(screen)) await sync.checkSyncEvent(event);
  };
  tell().catch((error) => core.messages.logDefect(error));
}

function eventsOf(screen: VoucherScreen): string[] {
  const { app, voucher } = screen;
  const cleared = isEInvoiced(app, voucher) ? ['UPLDZATCAVOU'] : [];
  if (voucher.kind.isCustomerStockRequest) return [];
  // An order is cleared or processed; everything else may be both.
  if (isChecked(screen)) return ['UPLDORDERTAKING', ...(cleared.length > 0 ? cleared : ['CONFINVRETACCPRO'])];
  return [...cleared, 'CONFINVRETACCPRO'];
}

// E-invoices ------------------------------------------------------------------------------------------------------

/** Kinds whose vouchers may be cancelled by themselves when the tax authority rejects them. */
const CANCELLED_ALONE = ['I', 'R', 'F', 'Y', 'IR', 'IF'];
/** What businesses buy is cleared by the tax authority at once. What fails here waits, also when the app is killed in between. */
export async function clearEInvoice(screen: VoucherScreen, stamp: Stamp) {
  const { eInvoice, numbers } = stamp;
  if (!eInvoice) return undefined;
  const made = [numbers.invoice, numbers.discountNote, numbers.return].filter((vou) => vou !== undefined);
  const sent = await screen.app.einvoice.send(
    made.map(({ VouNumber, VouTypeID }) => ({ VoucherNumber: VouNumber, VoucherType: VouTypeID })),
    { allowAutoCancellation: CANCELLED_ALONE.includes(screen.voucher.kind.featureCode) },
  );
  Object.assign(stamp, { isCancelled: sent.isCancelled, isCleared: sent.isCleared });
  return sent.tell;
}

const UNANSWERED = sql<{ VoucherNumber: string }, [number: string]>`
  SELECT VoucherNumber FROM bfruZatcaVoucher
  WHERE VoucherNumber = ? AND ZatcaStatusID = 1 AND ZatcaVoucherTypeID = 1 AND LastUpdateDate IS NULL`;

/** Whether the app was killed before the tax authority had said anything of it. */
export function isUnanswered({ data }: App, number: string): Promise<boolean> {
  return data.transaction(async (tx) => (await tx.getRecord(UNANSWERED, number)) !== undefined);
}

// What the company hears ------------------------------------------------------------------------------------------

/** The company has numbered the invoice of a delivery, and hears that it is made. Nobody waits for it. */
export function confirmDeliveryNumber(screen: VoucherScreen) {
  void screen.core.run(() => confirmNumber(screen));
}

/** The value of `SynchBehaviourForOnlineVouchers` with which the company's data are renewed as well. */
const SYNCHRONISES = 1;

/** Who sells from the warehouse tells it at once what is gone. The screen waits for it, the words come after it has closed. */
export async function tellWarehouse({ core, sync, tolka, voucher }: VoucherScreen) {
  const { terms, totals } = voucher;
  if (!terms.AllowOnlineInvoice || totals.InvoiceTotalQty === 0) return undefined;
  const isSync = tolka.getSetting('SynchBehaviourForOnlineVouchers', 0) === SYNCHRONISES;
  const ended = await (isSync ? synchronise(sync) : sync.fullUpload());
  return () =>
    ended.ok
      ? core.showMessage(isSync ? 'InvoiceUploadedSuccessfully' : 'finishUpload')
      : sync.explain(ended, { name: 'onlineInvoice' });
}

/** New data come also where the company does not want the invoice, and then nothing is gone from its warehouse. */
async function synchronise(sync: SyncController): Promise<Done> {
  const ended = await sync.runScope(Scope.Sync, { IncludeMedia: 0, uploadImage: 0 });
  return ended.ok && ended.refused > 0 ? failed('missingSyncData') : ended;
}

/** Outside a visit nothing else sends a request for stock soon, and somebody waits for it. */
export async function sendStockRequest({ app, config, voucher }: VoucherScreen) {
  const isOutside = config.isOffSite === 1 || config.isOffSiteFlag === 1;
  return voucher.kind.isCustomerStockRequest && isOutside
    ? sendNow(app, 'customerStockRequest')()
    : undefined;
}

/** The company hears what has become of the quotation that it had. */
export async function tellOfQuotation({ app, voucher }: VoucherScreen) {
  const quotation = voucher.quotation?.quotation;
  if (!quotation?.isOnline) return;
  const stays = voucher.header.savePriceQuotation;
  const told = await tellFate(app, stays ? 'SavePriceQuotation' : 'ConfirmPriceQuotation', quotation);
  if (!told.ok) await tellWhy(app.core, told);
}

/** In the end the salesman sees what a terminal or a gateway has taken, and under which number. */
export const tellPayment = ({ app, voucher }: VoucherScreen) => tellCharge(app, voucherPayment(voucher));
