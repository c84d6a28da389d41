/** What gifts need besides their goods: the van may have to make them of others, and the invoice that they came with pays for them. */
import { tellWhy } from '../../../data/outcomes.ts';
import type { Line } from '../../model/lines.ts';
import { shortOf } from '../../model/sources/fillDelivery.ts';
import { convert, giftInvoiceOf, takeConversion, worthOf } from '../../model/sources/giftDelivery.ts';
import { mappingsFor } from '../../model/sources/ordersInVan.ts';
import type { InvoiceController } from '../InvoiceController.ts';
import texts from './texts.ts';

/** The values of `AllowConvertSalesToGiftItem` with which goods for sale may be given away. */
const CONVERTS = [2, 3];

/** False when he has chosen nothing, or it does not come out even. What cannot be made at all, the filling tells. */
export async function makeGifts(screen: InvoiceController): Promise<boolean> {
  const { core, tolka, voucher } = screen;
  const { delivery, kind, terms } = voucher;
  const mode = tolka.getCustomerSetting('AllowConvertSalesToGiftItem', terms.CustomerID, 1);
  if (!kind.isGiftDelivery || !CONVERTS.includes(mode)) return true;
  for (const ordered of delivery?.lines ?? []) {
    const line = voucher.line(ordered.ItemID);
    const missing = line ? shortOf(line, ordered) : 0;
    if (!line || missing === 0) continue;
    const rows = await sourcesOf(screen, line, missing);
    if (rows.length === 0) continue;
    const chosen = await core.showMenuList({
      rows,
      valueField: 'ItemID',
      displayField: 'name',
      more: ({ more }) => more,
      title: screen.text(texts.makeOf, screen.lan(line, 'ItemName'), screen.utils.unitText(line, missing)),
    });
    if (!chosen) return false;
    const conversion = convert(
      voucher,
      chosen.mapping,
      missing,
      tolka.getSetting('ItemBatchStaticValue', ''),
    );
    if (!conversion) {
      await core.showMessage('PleaseFixMapping');
      return false;
    }
    takeConversion(voucher, conversion);
    const { conversions } = voucher.delivery!;
    voucher.deliver({ ...voucher.delivery!, conversions: [...conversions, conversion] });
  }
  return true;
}

/** The goods for sale that the van has enough of. */
async function sourcesOf(screen: InvoiceController, gift: Line, missing: number) {
  const { data, utils, voucher } = screen;
  const mappings = await data.transaction((tx) => mappingsFor(tx, gift.ItemID));
  return mappings.flatMap((mapping) => {
    const line = voucher.line(mapping.SellingItemID);
    const makes = ((line?.VanQty ?? 0) * mapping.GiftItemQty) / mapping.SellingItemQty;
    if (!line || makes < missing) return [];
    return {
      ItemID: line.ItemID,
      mapping,
      name: screen.lan(line, 'ItemName'),
      more: screen.text(
        texts.worth,
        utils.unitText(line, mapping.SellingItemQty),
        utils.unitText(gift, mapping.GiftItemQty),
      ),
    };
  });
}

/** The tax authority has taken the invoice. */
const CLEARED = 2;

export async function arePaidFor({ core, sync, tolka, voucher }: InvoiceController): Promise<boolean> {
  const { delivery, kind, terms, totals } = voucher;
  if (!kind.isGiftDelivery || !delivery) return true;
  const asked = await sync.request<{ data: unknown }>(
    'GetInvoiceDetailsForGiftDelivery',
    { orderId: delivery.order.OrderID },
    { standard: ['dbVersion', 'companyId', 'ownerId'] },
  );
  if (!asked.ok) {
    await tellWhy(core, asked);
    return false;
  }
  const invoice = giftInvoiceOf(asked.reply.data);
  const worth = worthOf(invoice, terms.toMoney);
  const status = invoice.at(-1)?.ZatcaStatusID;
  const refusal =
    worth === 0
      ? 'invoiceFullyReturned'
      : tolka.isEInvoicing() && status && status !== CLEARED
        ? 'InvoiceNotCleared'
        : worth < totals.InvoiceItemTotalVal
          ? 'invoiceValueCannotBeLessThanGiftValue'
          : undefined;
  if (refusal) await core.showMessage(refusal);
  else voucher.deliver({ ...delivery, invoice });
  return !refusal;
}
