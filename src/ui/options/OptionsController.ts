/** Small inputs at the side of a document: its numbers, dates and notes, the customer's address, pictures. Two dialogs ask for them. */
import { toDateTolkaString } from '../../base/dates.ts';
import type { Text } from '../../base/translations.ts';
import { type Gallery, leavePictures, PictureKind, showAlbum } from '../../core/images/album.ts';
import { ScreenController } from '../../core/screens/ScreenController.ts';
import type { KeyTap } from '../../kit/label.ts';
import type { OnlineStock } from '../../payments/SalesController.ts';
import { Form, type FormField, type ListField } from '../form/Form.ts';
import type { CustomerCard } from './customerCard.ts';
import texts from './texts.ts';

/** What can be asked. The dialog shows what its opener gives a value. Dates are 17-digit texts. */
export interface Options {
  PONumber?: string | null;
  PODate?: string | null;
  OrderDeliveryDate?: string | null;
  OrderClosingDate?: string | null;
  QuotationActiveFromDate?: string | null;
  QuotationActiveToDate?: string | null;
  RTVReferenceDate?: string | null;
  OrderRefNumber?: string | null;
  RTVRefNumber?: string | null;
  LoadRefNumber?: string | null;
  ReferenceNumber?: string | null;
  ReferenceInvoice?: string | null;
  PaymentNote?: string | null;
  Notes?: string | null;
  RTVRefNotes?: string | null;
  /** 1 or 0. */
  allowDelayedChecks?: 0 | 1;
  DistItemIsBatch?: 0 | 1;
  /** The group of promotions that was chosen. */
  ProGroupID?: number | null;
  /** The value of what was chosen from the list, such as an address. */
  value?: unknown;
  VoucherImages?: Gallery | [];
  AttachemntsImages?: Gallery | [];
  /** What the warehouse holds, once it has been asked. */
  InvoiceVanQtyData?: OnlineStock;
}

const OPTION_FIELDS: readonly FormField<Options>[] = [
  { name: 'PONumber', type: 'text', label: texts.orderNumber, isNullable: true },
  { name: 'PODate', type: 'date', label: texts.orderDate, isNullable: true },
  { name: 'OrderDeliveryDate', key: 'DeliveryDate', type: 'date', label: texts.deliveryDate },
  { name: 'OrderClosingDate', type: 'date', label: texts.closingDate, isNullable: true },
  { name: 'QuotationActiveFromDate', type: 'date', label: texts.validFrom },
  { name: 'QuotationActiveToDate', type: 'date', label: texts.validTo },
  { name: 'RTVReferenceDate', type: 'date', label: texts.referenceDate, isNullable: true },
  { name: 'OrderRefNumber', type: 'text', label: texts.reference },
  { name: 'RTVRefNumber', type: 'text', label: texts.reference },
  { name: 'LoadRefNumber', type: 'text', label: texts.reference },
  { name: 'ReferenceNumber', type: 'text', label: texts.reference },
  { name: 'ReferenceInvoice', type: 'text', label: texts.invoice, isNullable: true },
  { name: 'PaymentNote', type: 'note', label: texts.note },
  { name: 'Notes', type: 'note', label: texts.note },
  { name: 'RTVRefNotes', type: 'note', label: texts.note },
  { name: 'allowDelayedChecks', type: 'check', label: texts.delayedCheques },
  { name: 'DistItemIsBatch', type: 'check', label: texts.byBatch },
];

/** Lists of pictures, which have an album each. */
export const OPTION_ALBUMS = ['VoucherImages', 'AttachemntsImages'] as const;

// The dialog -----------------------------------------------------------------------------------------------------------

/** A list of which one record may be chosen, such as the customer's addresses. `value` is chosen now. */
type Choices = Pick<ListField<Options>, 'rows' | 'valueField' | 'displayField' | 'more'>;

export interface OptionsConfig extends Options, Partial<Choices>, Partial<CustomerCard> {
  labelTitle?: Text | string;
  /** The numbers of the requests that the voucher fulfils. */
  rtvData?: readonly string[];
  /** What is chosen from the list. */
  labelSubTitle?: Text | string;
  promotionGroups?: readonly { ProGroupID: number; ProGroupDescLan1: string }[];
  /** Whose pictures are taken. */
  CustomerID?: number;
  /** Told with each change of an album: the camera may end the app before the dialog is confirmed. */
  onPictures?: (name: (typeof OPTION_ALBUMS)[number], pictures: Gallery) => unknown;
  /** 1 shows the values, and nothing can be changed. */
  viewOnly?: 0 | 1;
  /** 1 for a salesman who invoices against the warehouse: he may ask what it holds. */
  AllowOnlineInvoice?: 0 | 1;
  /** The number of a document that belongs to the one that is shown. */
  RelatedVoucherNumber?: string | null;
}

export interface OptionsAnswer extends Options {
  /** The user wants to see the related document. */
  ViewRTV?: true;
}

export class OptionsController extends ScreenController<OptionsConfig, OptionsAnswer> {
  form!: Form<Options>;

  initPanel(config: OptionsConfig): void {
    this.titlebar = config.labelTitle === undefined ? undefined : { title: config.labelTitle };
    const names = [
      ...OPTION_FIELDS.map(({ name }) => name),
      ...OPTION_ALBUMS,
      'ProGroupID',
      'value',
    ] as const;
    const given = names.filter((name) => name in config).map((name) => [name, config[name]]);
    const fields = [...listFields(config), ...OPTION_FIELDS.filter(({ name }) => name in config)];
    this.form = new Form<Options>(this, fields, Object.fromEntries(given));
  }

  async onOptionsLabelTap(tap: KeyTap): Promise<void> {
    const pictures = OPTION_ALBUMS.find((name) => name === tap.key);
    if (pictures) await this.#showAlbum(pictures);
    else if (tap.key === 'cancel') this.onBackButtonTap();
    else if (tap.key === 'ok') await this.#confirm();
    else if (tap.key === 'ViewRTV') this.close({ ...this.form.values, ViewRTV: true });
    else if (tap.key === 'RefreshInvoiceVanQty') await this.#askStock();
    else await this.form.onTap(tap);
  }

  async #confirm(): Promise<void> {
    const { values } = this.form;
    const { OrderDeliveryDate: date } = values;
    const isPast = date && date.slice(0, 8) < toDateTolkaString(this.now());
    if (isPast) await this.core.showMessage('IncorrectDeliveryDate');
    else this.close(values);
  }

  async #askStock(): Promise<void> {
    const answer = await this.app.sales.getOnlineInvoiceStockQty();
    if (answer.ok) this.form.values.InvoiceVanQtyData = answer.reply;
    else await this.core.showMessage('InvalidConnectionAndDataIsOffline');
  }

  async #showAlbum(name: (typeof OPTION_ALBUMS)[number]): Promise<void> {
    const { config, form } = this;
    const pictures = form.values[name] ?? [];
    const _IsAttachment = name === 'AttachemntsImages' ? 1 : 0;
    const album = {
      kind: PictureKind.document,
      pictures,
      CustomerID: config.CustomerID,
      _IsAttachment,
      canEdit: config.viewOnly ?? 0,
      onChange: (now: Gallery) => config.onPictures?.(name, now),
    } as const;
    form.values[name] = (await showAlbum(this.app, album)) ?? pictures;
  }

  onBackButtonTap(): true {
    for (const name of OPTION_ALBUMS)
      leavePictures(this.app, this.config[name] ?? [], this.form.values[name] ?? []);
    this.close();
    return true;
  }
}

/** Fields for what is chosen from lists that the opener brings. */
function listFields({ promotionGroups = [], ...config }: OptionsConfig): FormField<Options>[] {
  const { rows = [], valueField = '', displayField = '', more, labelSubTitle = texts.choice } = config;
  const choices: ListField<Options> = {
    name: 'value',
    type: 'list',
    label: labelSubTitle,
    rows,
    valueField,
    displayField,
    ...(more && { more }),
    // Goods must go somewhere.
    isNullable: valueField !== 'ShippingAddressID',
  };
  const groups: ListField<Options> = {
    name: 'ProGroupID',
    type: 'list',
    label: texts.promotions,
    rows: promotionGroups,
    valueField: 'ProGroupID',
    displayField: 'ProGroupDesc',
    isNullable: true,
  };
  return [choices, groups].filter((field) => field.rows.length > 0);
}
