/**
 * What the salesman has sold, taken back, been paid and been asked for, on this device: found by customer, number, kind and day, opened, printed,
 * changed and cancelled.
 */
import { grouped } from '../../base/arrays.ts';
import { addDays } from '../../base/dates.ts';
import { askCorrections, correct } from '../../documents/saved/corrections.ts';
import type { SavedDocument } from '../../documents/saved/savedKind.ts';
import { savedKinds } from '../../documents/saved/savedKinds.ts';
import { CustomerDocumentsController } from '../CustomerDocumentsController.ts';

export class ViewSalesController extends CustomerDocumentsController {
  readonly kinds = savedKinds('sales');
  protected override readonly mostDays = this.tolka.getSetting('KeepVoucherOnMobileForDays', 1);
  override fromDate = addDays(this.core.getDate(), -this.mostDays);

  override async initPanel(): Promise<unknown> {
    if (await this.customer.isPreActivitySurveyDue()) return this.refuse('MustFillCustomerPreActivitySurvey');
    const refused = await super.initPanel();
    if (!refused) this.core.run(() => this.#correct());
    return refused;
  }

  /** The company may have heard more of the tax authority than this device. Nobody waits for that. */
  async #correct(): Promise<void> {
    await askCorrections(this.app, this.CustomerID, this.voucherStore.allRows);
    correct(this.app, this.voucherStore.allRows);
    this.voucherStore.refresh();
  }

  protected override listed(documents: SavedDocument[]): SavedDocument[] {
    const listed = super.listed(documents);
    correct(this.app, listed);
    return numberedApart(listed);
  }
}

const E_PAYMENT = 'E-Payments';

/** Several payments at a terminal for one document have its number: the first of them is its "-1". */
function numberedApart(documents: SavedDocument[]): SavedDocument[] {
  const payments = grouped(
    documents.filter(({ VoucherCode }) => VoucherCode === E_PAYMENT),
    ({ VoucherNumber }) => VoucherNumber,
  );
  for (const [number, alike] of payments)
    if (alike.length > 1)
      for (const [index, payment] of alike.entries()) payment.VoucherNumber = `${number}-${index + 1}`;
  return documents;
}
