/** What businesses buy is cleared by the tax authority at once. The voucher counts already: what fails here is sent again later. */
import { sql } from '../../../data/sql.ts';
import type { ZatcaVoucher } from '../../../data/tables/einvoice.ts';
import { Direction, Integration } from '../../model/eInvoicing.ts';
import type { Follow } from '../save.ts';

const RECORD = sql<ZatcaVoucher, [type: number, number: string]>`
  SELECT * FROM bfruZatcaVoucher WHERE VoucherType = ? AND VoucherNumber = ? AND ZatcaStatusID = 1`;

/** The value of `ZatcaB2CDirectClearanceModeID` with which everybody's invoices are sent at once. */
const EVERYBODYS = 2;
/** The value of `ZatcaUploadMobileVouchersBeforeSendingModeID` with which the company hears of a voucher first. */
const COMPANY_FIRST = 2;
const TAX_INVOICE = 1;

const clear: Follow = async ({ app, data, sync, tolka, voucher }, { eInvoice, numbers }) => {
  if (!eInvoice) return;
  const setting = tolka.zatcaSetting;
  const isForAll =
    setting?.ZatcaB2CDirectClearanceModeID === EVERYBODYS ||
    (setting?.ZatcaIntegrationModeID ?? Integration.own) !== Integration.own ||
    voucher.terms.CustomerSalesDirectionID === Direction.abroad;
  const records = await data.transaction((tx) =>
    Promise.all(
      [numbers.invoice, numbers.discountNote, numbers.return].map(
        (vou) => vou && tx.getRecord(RECORD, vou.VouTypeID, vou.VouNumber),
      ),
    ),
  );
  const due = records.filter((one) => one && (isForAll || one.ZatcaVoucherTypeID === TAX_INVOICE));
  if (due.length === 0) return;
  const isFirst = setting?.ZatcaUploadMobileVouchersBeforeSendingModeID === COMPANY_FIRST;
  if (isFirst && !(await sync.fullUpload()).ok) return;
  // They are cleared in the order of their chain. Where one has to wait, so do the others.
  for (const record of due) if (!(await app.einvoice.send(record!)).ok) return;
};
export default clear;
