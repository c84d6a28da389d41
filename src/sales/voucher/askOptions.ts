/** What belongs to a whole voucher besides its goods: where they go, numbers on the customer's papers, a note. */
import { texts } from '../../base/translations.ts';
import { TO_DELETE, TO_UPLOAD } from '../../core/images/Images.ts';
import { albumOf, picturesIn } from '../../documents/pictures.ts';
import type { OptionsConfig } from '../../ui/options/OptionsController.ts';
import { showsAddress } from '../model/customerContext.ts';
import type { Header } from '../model/header.ts';
import type { Part, VoucherKind } from '../model/voucherKinds.ts';
import { PICKED } from './promotions/promotionPicks.ts';
import { promotionsOf } from './promotions/promotionsOf.ts';
import type { VoucherScreen } from './VoucherScreen.ts';

export const detailTexts = texts({
  details: ['Details', 'تفاصيل', 'Détails'],
  deliverTo: ['Deliver to', 'التسليم إلى', 'Livrer à'],
});

type Field =
  | 'Notes'
  | 'ReferenceNumber'
  | 'ReferenceInvoice'
  | 'PONumber'
  | 'PODate'
  | 'OrderClosingDate'
  | 'OrderRefNumber'
  | 'QuotationActiveFromDate'
  | 'QuotationActiveToDate';
type Fields = readonly (readonly [asked: Field, header: keyof Header & string])[];

const fields: Partial<Record<Part, Fields>> = {
  Invoice: [['ReferenceNumber', 'InvoiceRefNumber']],
  Return: [['ReferenceInvoice', 'ReferenceInvoice']],
  Order: [
    ['PONumber', 'PONumber'],
    ['PODate', 'PODate'],
    ['OrderClosingDate', 'OrderClosingDate'],
  ],
};

/** What is asked of a quotation: it holds for some days, and the order that comes from it is still known by its number. */
const ofQuotation: Fields = [
  ['OrderRefNumber', 'OrderRefNumber'],
  ['QuotationActiveFromDate', 'QuotationActiveFromDate'],
  ['QuotationActiveToDate', 'QuotationActiveToDate'],
];

/** Pictures can be added, but not to a voucher that is an invoice and a return: nobody could tell which of them they are about. */
const hasPictures = ({ parts: [first, second] }: VoucherKind): boolean => first !== 'Distribution' && !second;

/** Asks for all of it in one dialog. Answers whether the user has confirmed. */
export async function askOptions(screen: VoucherScreen): Promise<boolean> {
  const { app, context, tolka, voucher } = screen;
  const { header, kind, rfi, terms } = voucher;
  const { images } = app.core;
  const own = kind.isPriceQuotation ? ofQuotation : kind.parts.flatMap((part) => fields[part] ?? []);
  // Against an invoice its number is known.
  const asked: Fields = [...own.filter(([name]) => !rfi || name !== 'ReferenceInvoice'), ['Notes', 'Notes']];
  const address: OptionsConfig = {
    labelSubTitle: detailTexts.deliverTo,
    rows: context.addresses,
    valueField: 'ShippingAddressID',
    displayField: 'ShippingAddressDesc',
    value: header.ShippingAddressID,
  };
  const groups = kind.hasPromotions && !rfi ? await groupsOf(screen) : [];
  const answer = await tolka.showOptions({
    ...(hasPictures(kind) && { VoucherImages: albumOf(header.pictures) }),
    labelTitle: detailTexts.details,
    CustomerID: terms.CustomerID,
    rtvData: header.SelectedReturnRTVArray,
    ...(groups.length > 0 && { promotionGroups: groups, ProGroupID: header.proSelectedGroupID ?? null }),
    ...Object.fromEntries(asked.map(([name, from]) => [name, header[from]])),
    ...(showsAddress(app, kind, context.addresses) && address),
  });
  if (!answer) return false;
  const entered = Object.fromEntries(asked.map(([name, to]) => [to, answer[name] ?? null]));
  const pictures = picturesIn(answer.VoucherImages);
  // What the order does not show, its quotation still does.
  for (const { PictureID } of voucher.quotation?.pictures ?? [])
    if (images.getImageStatus(PictureID) === TO_DELETE) images.setImageStatus(PictureID, TO_UPLOAD);
  voucher.change({
    ...entered,
    ...(hasPictures(kind) && { pictures }),
    ...('value' in answer && { ShippingAddressID: Number(answer.value ?? -1) }),
  });
  const proSelectedGroupID = answer.ProGroupID ?? undefined;
  if (proSelectedGroupID !== header.proSelectedGroupID) voucher.change({ proSelectedGroupID });
  return true;
}

/** The groups of promotions that the salesman chooses from: the voucher may get those of one group alone. */
async function groupsOf(screen: VoucherScreen) {
  if (screen.voucher.header.invoiceType === 'freeInvoice') return [];
  const { promotionGroupData } = await promotionsOf(screen);
  const groups = promotionGroupData.filter(({ PromotionGroupModeID }) => PromotionGroupModeID === PICKED);
  return [...new Map(groups.map((group) => [group.GroupID, group])).values()].map((group) => ({
    ProGroupID: group.GroupID,
    ProGroupDescLan1: group.GroupDescLan1 ?? '',
    ProGroupDescLan2: group.GroupDescLan2,
    ProGroupDescLan3: group.GroupDescLan3,
    ProGroupDescLan4: group.GroupDescLan4,
  }));
}
