/** One batch of an item with its numbers, dates and status: to look at, or to fill in for a new batch. */
import { html, type TemplateResult } from 'lit';
import { toDMYString, toTolkaDate } from '../../base/dates.ts';
import { ScreenController } from '../../core/screens/ScreenController.ts';
import { screen } from '../../core/screens/screen.ts';
import type { ItemStatus } from '../../data/tables/stock.ts';
import { type KeyTap, label } from '../../kit/label.ts';
import { Form, type FormField } from '../form/Form.ts';
import { formActs, formFacts, formFields } from '../form/formFields.ts';
import texts from './texts.ts';

/** What is known of a batch. Dates are 17-digit texts. */
interface BatchData extends Partial<Status> {
  BatchNumber: string | null;
  BatchBarcode?: string | null;
  LotNumber?: string | null;
  BatchGRNumber?: string | null;
  BatchCode1?: string | null;
  BatchCode2?: string | null;
  BatchCode3?: string | null;
  BatchCode4?: string | null;
  BatchCode5?: string | null;
  BatchCode6?: string | null;
  WHReceivedDate?: string | null;
  ProductionDate?: string | null;
  GRNDate?: string | null;
  BestBeforeDate?: string | null;
  ExpiryDate?: string | null;
  /** The day that a number may be made from. */
  BatchNoDate?: string | null;
}

/** What a batch tells of its status. */
const STATUS = [
  'ItemStatusID',
  'ItemStatusDescLan1',
  'ItemStatusDescLan2',
  'ItemStatusDescLan3',
  'ItemStatusDescLan4',
  'ItemStatusMustUseAC',
] as const;
type Status = Pick<ItemStatus, (typeof STATUS)[number]>;

interface ItemBatchInfoConfig {
  /** Left as it is: the answer is another record with all that this one holds. */
  BatchItemData: BatchData;
  /** The statuses to choose from. Without them the batch is only shown. */
  itemStatusStore?: readonly Status[];
  /** The item's batches, among which the new one must not be. */
  batches?: readonly Pick<BatchData, 'BatchNumber' | 'ItemStatusID'>[];
}

export class ItemBatchInfoController extends ScreenController<ItemBatchInfoConfig, BatchData> {
  form!: Form<BatchData>;

  initPanel({ BatchItemData: batch, itemStatusStore }: ItemBatchInfoConfig): void {
    this.form = new Form(this, batchFields(itemStatusStore, batch), batch);
  }

  async onItemBatchInfoLabelTap(tap: KeyTap): Promise<void> {
    if (tap.key === 'ok' || tap.key === 'cancel') this.close();
    else if (tap.key === 'confirm') await this.#confirm();
    else if (tap.key === 'BatchNoDate') await this.#numberFromDate(tap.element);
    else await this.form.onTap(tap);
  }

  async #numberFromDate(dom: Element | undefined): Promise<void> {
    const { values } = this.form;
    const date = await this.tolka.showDatePicker({ dateValue: toTolkaDate(values.BatchNoDate), dom });
    if (date) values.BatchNumber = toDMYString(date);
  }

  async #confirm(): Promise<void> {
    const { BatchNumber, ItemStatusID } = this.form.values;
    const { batches = [], itemStatusStore = [] } = this.config;
    const isSame = (one: (typeof batches)[number]): boolean =>
      one.BatchNumber === BatchNumber && one.ItemStatusID === ItemStatusID;
    // The status that the opener has proposed may be none of those that he offers.
    const status = itemStatusStore.find((one) => one.ItemStatusID === ItemStatusID);
    if (!BatchNumber) return this.core.showMessage('InsertBatchNumber');
    if (!status) return this.core.showMessage('SelectItemStatus');
    if (batches.some(isSame)) return this.core.showMessage('BatchExists');
    this.close({ ...this.form.values, ...Object.fromEntries(STATUS.map((name) => [name, status[name]])) });
  }
}

const CODES = ['BatchCode1', 'BatchCode2', 'BatchCode3', 'BatchCode4', 'BatchCode5', 'BatchCode6'] as const;

/** The fields. Without statuses to choose from, the batch is only looked at: its own one is enough then. */
const batchFields = (statuses: readonly object[] | undefined, batch: BatchData): FormField<BatchData>[] => [
  {
    name: 'BatchNumber',
    key: 'BatchNo',
    type: 'text',
    label: texts.number,
    tool: { key: 'BatchNoDate', icon: 'calendar', label: texts.numberFromDate },
  },
  {
    name: 'ItemStatusID',
    key: 'BatchStatus',
    type: 'list',
    label: texts.status,
    rows: statuses ?? [batch],
    valueField: 'ItemStatusID',
    displayField: 'ItemStatusDesc',
  },
  // A new batch has its number for a barcode.
  ...(statuses ? [] : [{ name: 'BatchBarcode', type: 'text', label: texts.barcode } as const]),
  { name: 'ExpiryDate', key: 'ExpireDate', type: 'date', label: texts.expiry, isShort: true },
  { name: 'ProductionDate', type: 'date', label: texts.production, isShort: true },
  { name: 'BestBeforeDate', key: 'BestBefore', type: 'date', label: texts.bestBefore, isShort: true },
  { name: 'WHReceivedDate', key: 'RecievedDate', type: 'date', label: texts.received, isShort: true },
  { name: 'LotNumber', key: 'LotNo', type: 'text', label: texts.lot },
  { name: 'BatchGRNumber', key: 'BatchGRNNO', type: 'text', label: texts.goodsReceipt, isShort: true },
  { name: 'GRNDate', type: 'date', label: texts.goodsReceiptDate, isShort: true },
  ...CODES.map((name) => ({ name, type: 'text', label: texts[name], isShort: true }) as const),
];

function itemBatchInfoView(dialog: ItemBatchInfoController): TemplateResult {
  const { config, form } = dialog;
  const on = label({ tap: dialog.onItemBatchInfoLabelTap, input: form.onChange, change: form.onChange });
  if (config.itemStatusStore) {
    return html`<form ${on}>${formFields(form)} ${formActs(dialog, dialog.text(texts.add), { ok: 'confirm' })}</form>`;
  }
  return html`${formFacts(form)}
    <div class="acts" ${on}><button class="btn main" key="ok">${dialog.text('close')}</button></div>`;
}

declare global {
  interface Screens {
    'tolka-itembatchinfo': ItemBatchInfoController;
  }
}

export default screen({
  type: 'itembatchinfo',
  controller: ItemBatchInfoController,
  view: itemBatchInfoView,
  titlebar: { title: texts.title },
});
