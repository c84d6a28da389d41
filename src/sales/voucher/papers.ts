/** The papers of a voucher: drafts before it is saved, and what the customer gets afterwards. */
import type { App } from '../../app.ts';
import { messages, texts } from '../../base/translations.ts';
import type { NumberedVoucher } from '../../core/numbering/numbering.ts';
import { slipFor } from '../../documents/charge.ts';
import { agree } from '../../ui/asking/agree.ts';
import { isSettled } from '../model/save/checks/moneyChecks.ts';
import { isForBusiness, readStamp, type Stamp } from '../model/save/stamp.ts';
import { mainOf, type Numbers } from '../model/save/voucherDocuments.ts';
import { voucherRows } from '../model/save/voucherRows.ts';
import { settlementOf, voucherPayment } from '../model/voucherPayment.ts';
import { endCustomerOf } from './afterSave.ts';
import type { VoucherAction } from './VoucherPage.ts';
import type { VoucherScreen } from './VoucherScreen.ts';

const words = texts({
  draft: ['Print a draft', 'طباعة مسودة', 'Imprimer un brouillon'],
  receiptDraft: ['Receipt draft', 'مسودة الإيصال', 'Brouillon du reçu'],
  which: ['Which paper?', 'أي مستند؟', 'Quel document ?'],
});

messages({
  CantPrintOnlineAndBalance: [
    'Nothing is paid yet, so there is no receipt',
    'لم يُدفع شيء بعد، فلا يوجد إيصال',
    "Rien n'est encore payé : il n'y a pas de reçu",
  ],
  noDraftBeforeClearance: [
    'This document has no draft',
    'لا توجد مسودة لهذا المستند',
    "Ce document n'a pas de brouillon",
  ],
  'noDraftBeforeClearance.more': [
    'The tax authority clears it first. You can print it when it is saved.',
    'تعتمده هيئة الضرائب أولًا. يمكنك طباعته بعد الحفظ.',
    "L'administration fiscale le valide d'abord. Vous pourrez l'imprimer une fois enregistré.",
  ],
});

/** What the customer would get, to be read before it counts. */
export const printDraft: VoucherAction = {
  key: 'PrintDraft',
  icon: 'print',
  text: words.draft,
  tap: (screen, anchor) => openDraft(screen, (numbers) => chooseDocument(screen, numbers, anchor)),
};

/** The receipt of what he pays just now, once all of it is entered. */
export const printReceiptDraft: VoucherAction = {
  key: 'PrintDraft',
  icon: 'print',
  text: words.receiptDraft,
  isOffered: ({ voucher }) => settlementOf(voucher) === undefined,
  tap: (screen) => openDraft(screen, (numbers) => chooseReceipt(screen, numbers), ['invoice']),
};

async function chooseReceipt({ core }: VoucherScreen, { receipt }: Numbers): Promise<Printed> {
  if (!receipt) await core.showMessage('CantPrintOnlineAndBalance');
  return receipt ? [receipt] : [];
}

/** The document that is printed, and others that stand on its paper; none when the user has changed his mind. */
type Printed = readonly NumberedVoucher[];

/** `named` are documents that the paper names by the numbers that they will take. */
async function openDraft(
  screen: VoucherScreen,
  choose: (numbers: Numbers) => Printed | Promise<Printed>,
  named: readonly string[] = [],
): Promise<void> {
  const { app, asker, core, voucher } = screen;
  const stamped = await readStamp(app, voucher);
  if (!stamped.ok) return core.showMessage(stamped.message);
  // A blank for a number is what a draft shows, and no saved document has it.
  const stamp = { ...stamped.stamp, numbers: unnumbered(stamped.stamp.numbers, named) };
  if (isClearedFirst(screen, stamp)) return core.showMessage('noDraftBeforeClearance');
  const printed = await choose(stamp.numbers);
  const [vou] = printed;
  if (!vou) return;
  const { distribution, receipt } = stamp.numbers;
  // There is no such right for what was found in a shop.
  const needsRight = vou !== distribution;
  if (needsRight && !(await mayPrint(screen, printed, screen.tolka.VouPrivilegPrintDraft))) return;
  if (vou === receipt && !(await agree([isSettled], screen, asker))) return;
  const record = { ...recordOf(screen, vou, stamp), endCustomer: endCustomerOf(screen) };
  await app.printing.printDraft(record, (tx) => tx.insertData(voucherRows(voucher, stamp)));
}

async function mayPrint({ core, tolka }: VoucherScreen, printed: Printed, privilege: number) {
  for (const { VouTypeCode } of printed) {
    if (await tolka.getVouPri(VouTypeCode, privilege)) continue;
    await core.showMessage('NoPrivilegeToAccess');
    return false;
  }
  return true;
}

const unnumbered = (numbers: Numbers, named: readonly string[]): Numbers =>
  Object.fromEntries(
    Object.entries(numbers).map(([role, vou]) => [
      role,
      named.includes(role) ? vou : { ...vou, VouNumber: ' ' },
    ]),
  );

/** What businesses and buyers abroad are sold is no paper before the tax authority has seen it. */
const isClearedFirst = ({ app, voucher }: VoucherScreen, { eInvoice }: Stamp): boolean =>
  eInvoice !== undefined && !voucher.kind.isOrder && isForBusiness(app, voucher, eInvoice);

const recordOf = (
  { voucher }: VoucherScreen,
  { VouNumber, VouTypeCode, VouTypeID }: NumberedVoucher,
  { isDeliveryNote }: Stamp,
) => ({
  VoucherCode: VouTypeCode,
  VoucherNumber: VouNumber,
  VoucherType: VouTypeID,
  IsDeliveryNote: isDeliveryNote ? 1 : 0,
  POSCustomerID: voucher.header.selectedPOSCustomerDetail?.POSCustomerID,
  isFromPOSinvoice: voucher.kind.isPointOfSale,
});

/** Sold and taken back goods of one voucher are two documents. Where the company has them on one paper, it is that of the return. */
async function chooseDocument(screen: VoucherScreen, numbers: Numbers, anchor?: Element): Promise<Printed> {
  const { app, core, customerData } = screen;
  const { invoice, return: returned } = numbers;
  if (!invoice || !returned) {
    const only = mainOf({ numbers });
    return only ? [only] : [];
  }
  if (app.printing.isReturnOnInvoice(Number(customerData.PaymentMethodID))) return [returned, invoice];
  const chosen = await core.showMenuList({
    rows: [invoice, returned],
    valueField: 'VouTypeID',
    displayField: 'VouTypeName',
    title: screen.text(words.which),
    anchor,
  });
  return chosen ? [chosen] : [];
}

async function readUncleared({ data, einvoice }: App, { invoice, return: returned }: Numbers) {
  const uncleared: NumberedVoucher[] = [];
  await data.transaction(async (tx) => {
    for (const vou of [invoice, returned])
      if (vou && (await einvoice.isUncleared(tx, vou))) uncleared.push(vou);
  });
  return uncleared;
}

/**
 * What follows a save: the paper that the customer waits for. An invoice that is not cleared is none yet, nor is a return: unasked he gets a
 * delivery note, since the goods have changed hands.
 */
export async function printSaved(screen: VoucherScreen, stamp: Stamp) {
  const { app, asker, tolka } = screen;
  if (!asker.paper || stamp.isCancelled) return undefined;
  const uncleared = await readUncleared(app, stamp.numbers);
  if (!asker.paper.isOn && uncleared.length === 0) return undefined;
  const printed = await chooseDocument(screen, stamp.numbers);
  const [vou] = printed;
  if (!vou || !(await mayPrint(screen, printed, tolka.VouPrivilegPrint))) return undefined;
  const record = {
    ...recordOf(screen, vou, stamp),
    ...(printed.some((one) => uncleared.includes(one)) && { IsDeliveryNote: 1 }),
    voucherPaymentTransactionID: slipFor(voucherPayment(screen.voucher)),
  };
  return () => app.printing.print(record, true);
}
