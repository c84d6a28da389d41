/*
 * Holds what is typed in a small dialog and hands it over when it is confirmed. `initPanel` picks
 * the fields by the names that the opener's config has and puts their values into a form of their
 * own. Taps come in at one method, which closes, confirms, asks for the stock, or passes the tap
 * on to the form. The opener's config is not written to, so a cancelled dialog leaves no trace in
 * it.
 */
import { toDateTolkaString } from '../../base/dates.ts';
import type { Text } from '../../base/texts.ts';
import { ScreenController } from '../../core/screens/ScreenController.ts';
import type { KeyTap } from '../../kit/label.ts';
import type { OnlineStock } from '../../payments/SalesController.ts';
import { type Field, Form } from '../form/Form.ts';
import type { CustomerCard } from './customerCard.ts';
import texts from './texts.ts';

export interface MoreInfo {
  PaymentNote?: string | null;
  ReferenceNumber?: string | null;
  LoadRefNumber?: string | null;
  /** A 17-digit text. */
  OrderDeliveryDate?: string;
  allowDelayedChecks?: 0 | 1;
  DistItemIsBatch?: 0 | 1;
  /** What the warehouse holds, once it has been asked. */
  InvoiceVanQtyData?: OnlineStock;
}

export interface MoreInfoConfig extends MoreInfo, Partial<CustomerCard> {
  labelTitle?: Text | string;
  /** 1 shows the values, and nothing can be changed. */
  viewOnly?: 0 | 1;
  /** 1 for a salesman who invoices against the warehouse: he may ask what it holds. */
  AllowOnlineInvoice?: 0 | 1;
}

/**
 * The order here is the order on the screen.
 */
const FIELDS: readonly Field<MoreInfo>[] = [
  { name: 'OrderDeliveryDate', key: 'DeliveryDate', type: 'date', label: texts.deliveryDate },
  { name: 'LoadRefNumber', type: 'text', label: texts.reference },
  { name: 'ReferenceNumber', type: 'text', label: texts.reference },
  { name: 'PaymentNote', type: 'note', label: texts.note },
  { name: 'allowDelayedChecks', type: 'check', label: texts.delayedCheques },
  { name: 'DistItemIsBatch', type: 'check', label: texts.byBatch },
];

export class MoreInfoController extends ScreenController<MoreInfoConfig, MoreInfo> {
  form!: Form<MoreInfo>;

  initPanel(config: MoreInfoConfig): void {
    this.titlebar = config.labelTitle === undefined ? undefined : { title: config.labelTitle };
    // Asked by name and not by value: a null or an empty text is still a field to fill, while a
    // name left out is not shown.
    const fields = FIELDS.filter(({ name }) => name in config);
    this.form = new Form(this, fields, Object.fromEntries(fields.map(({ name }) => [name, config[name]])));
  }

  async onMoreInfoLabelTap(tap: KeyTap): Promise<void> {
    // Closed without an answer, which tells the opener that nothing was taken.
    if (tap.key === 'cancel') this.close();
    else if (tap.key === 'ok') await this.#confirm();
    else if (tap.key === 'RefreshInvoiceVanQty') await this.#askStock();
    else await this.form.onTap(tap);
  }

  async #confirm(): Promise<void> {
    const { values } = this.form;
    const { OrderDeliveryDate: date } = values;
    // Texts of year, month and day compare like dates: "20260301" is before "20260302". The time
    // is cut off, so today is still allowed. An empty date passes.
    const isPast = date && date.slice(0, 8) < toDateTolkaString(this.now());
    if (isPast) await this.core.showMessage('IncorrectDeliveryDate');
    else this.close(values);
  }

  async #askStock(): Promise<void> {
    const answer = await this.app.sales.getOnlineInvoiceStockQty();
    // Goes with the other values when the dialog is confirmed. After a failure the values stay as
    // they were.
    if (answer.ok) this.form.values.InvoiceVanQtyData = answer.reply;
    else await this.core.showMessage('InvalidConnectionAndDataIsOffline');
  }
}
