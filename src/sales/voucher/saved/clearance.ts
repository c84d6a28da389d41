/**
 * What businesses buy is cleared by the tax authority at once. The voucher counts already: what fails here waits, also when the app is
 * killed in between, and goes before the next one.
 */
import type { App } from '../../../app.ts';
import { messages } from '../../../base/translations.ts';
import { sql } from '../../../data/sql.ts';
import type { ZatcaVoucher } from '../../../data/tables/einvoice.ts';
import { Direction, Integration } from '../../model/eInvoicing.ts';
import type { Follow } from '../save.ts';

messages({
  voucherNotCleared: [
    '{0} is saved, but not cleared yet',
    'تم حفظ {0}، لكنه لم يُعتمد بعد',
    '{0} est enregistré, mais pas encore validé',
  ],
  'voucherNotCleared.more': [
    'Its e-invoice goes to the tax authority with the next one.',
    'تُرسل فاتورته الإلكترونية إلى هيئة الضرائب مع الفاتورة التالية.',
    "Sa facture électronique partira à l'administration fiscale avec la suivante.",
  ],
});

const RECORD = sql<ZatcaVoucher, [type: number, number: string]>`
  SELECT * FROM bfruZatcaVoucher WHERE VoucherType = ? AND VoucherNumber = ? AND ZatcaStatusID = 1`;

const WAITING = sql<ZatcaVoucher, [lineOfBusiness: number, isForAll: number]>`
  SELECT * FROM bfruZatcaVoucher
  WHERE ZatcaStatusID = 1 AND coalesce(VoucherLineOfBusinessID, -1) = ? AND (ZatcaVoucherTypeID = 1 OR ? = 1)
  ORDER BY VoucherCounter, Id`;

/** The value of `ZatcaB2CDirectClearanceModeID` with which everybody's invoices are sent at once. */
const EVERYBODYS = 2;
/** The value of `ZatcaUploadMobileVouchersBeforeSendingModeID` with which the company hears of a voucher first. */
const COMPANY_FIRST = 2;
const TAX_INVOICE = 1;

const clear: Follow = async ({ app, data, sync, tolka, voucher }, { eInvoice, numbers }) => {
  if (!eInvoice) return undefined;
  const setting = tolka.zatcaSetting;
  const isForAll =
    setting?.ZatcaB2CDirectClearanceModeID === EVERYBODYS ||
    (setting?.ZatcaIntegrationModeID ?? Integration.own) !== Integration.own;
  const isDue = (one?: ZatcaVoucher): one is ZatcaVoucher =>
    one !== undefined &&
    (isForAll ||
      one.ZatcaVoucherTypeID === TAX_INVOICE ||
      voucher.terms.CustomerSalesDirectionID === Direction.abroad);
  const made = [numbers.invoice, numbers.discountNote, numbers.return];
  const { due, waiting } = await data.transaction(async (tx) => ({
    due: (
      await Promise.all(made.map((vou) => vou && tx.getRecord(RECORD, vou.VouTypeID, vou.VouNumber)))
    ).filter(isDue),
    waiting: await tx.getData(WAITING, eInvoice.lineOfBusiness ?? -1, isForAll ? 1 : 0),
  }));
  if (due.length === 0) return undefined;
  const tellWaiting = () => app.core.showMessage('voucherNotCleared', [due[0]!.VoucherNumber]);
  const isFirst = setting?.ZatcaUploadMobileVouchersBeforeSendingModeID === COMPANY_FIRST;
  if (isFirst && !(await sync.fullUpload()).ok) return tellWaiting;
  const isNew = ({ VoucherGuid }: ZatcaVoucher) => due.some((one) => one.VoucherGuid === VoucherGuid);
  // They are cleared in the order of their chain. Where one has to wait, so do the others.
  for (const record of [...waiting.filter((one) => !isNew(one)), ...due]) {
    if ((await app.einvoice.send(record, !isNew(record))).ok) continue;
    // Of the one that was not sent he has heard.
    return isNew(record) ? undefined : tellWaiting;
  }
  return undefined;
};
export default clear;

const UNANSWERED = sql<{ VoucherNumber: string }, [number: string]>`
  SELECT VoucherNumber FROM bfruZatcaVoucher
  WHERE VoucherNumber = ? AND ZatcaStatusID = 1 AND ZatcaVoucherTypeID = 1 AND LastUpdateDate IS NULL`;

/** Whether the app was killed before the tax authority had said anything of it. */
export const isUnanswered = ({ data }: App, number: string): Promise<boolean> =>
  data.transaction(async (tx) => (await tx.getRecord(UNANSWERED, number)) !== undefined);
