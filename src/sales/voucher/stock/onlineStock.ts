/** Asks the warehouse what it holds, for salesmen who sell from it. */
import { messages } from '../../../base/translations.ts';
import { NOTHING_SOLD } from '../../model/EnteredLines.ts';
import { sellsOnline, shortLines, takeStock, type WarehouseStock } from '../../model/onlineSales.ts';
import { fillDelivery } from '../../model/sources/fillDelivery.ts';
import { isLocked } from '../../model/sources/orderDelivery.ts';
import type { VoucherScreen } from '../VoucherScreen.ts';

messages({
  InvalidConnectionCannotConfirm: [
    'The warehouse does not answer',
    'المستودع لا يستجيب',
    "L'entrepôt ne répond pas",
  ],
  'InvalidConnectionCannotConfirm.more': [
    'What you sell comes from there. It can be saved once there is a network.',
    'البضاعة تُباع من هناك. يمكن الحفظ عند توفر الشبكة.',
    "Ce que vous vendez en vient. L'enregistrement sera possible avec du réseau.",
  ],
  overOnlineStock: [
    'The warehouse holds less by now\n{0}',
    'الكمية في المستودع أصبحت أقل\n{0}',
    "L'entrepôt en a moins à présent\n{0}",
  ],
  'overOnlineStock.yes': ['Change the quantities', 'تعديل الكميات', 'Modifier les quantités'],
  'overOnlineStock.no': ['Stay here', 'البقاء هنا', 'Rester ici'],
});

const noBatch = ({ tolka }: VoucherScreen) => tolka.getSetting('ItemBatchStaticValue', '');

async function askWarehouse(screen: VoucherScreen): Promise<WarehouseStock | undefined> {
  const { app, core } = screen;
  const asked = await core.busy('Loading', () => app.sales.getOnlineInvoiceStockQty());
  if (asked.ok) return asked.reply;
  if (asked.reason !== 'diverted') await core.showMessage('InvalidConnectionCannotConfirm');
  return undefined;
}

/** Without an answer there is nothing to sell. Answers whether it is known what there is. */
export async function readStock(screen: VoucherScreen): Promise<boolean> {
  const { voucher } = screen;
  if (!sellsOnline(voucher)) return true;
  const stock = await askWarehouse(screen);
  takeStock(voucher, stock ?? { data: [], data1: [] }, noBatch(screen));
  return stock !== undefined;
}

/** Others sell from there too. What is gone leaves the voucher, and what is short is put right on the list of items. */
export async function isStillThere(screen: VoucherScreen): Promise<boolean> {
  const { core, voucher } = screen;
  const stock = await askWarehouse(screen);
  const short = stock ? shortLines(voucher, stock, noBatch(screen)) : [];
  if (!stock || short.length === 0) return stock !== undefined;
  const names = short.map((line) => core.lan(line, 'ItemName')).join('\n');
  if ((await core.showConfirmMessage('overOnlineStock', [names])) === true) {
    takeStock(voucher, stock, noBatch(screen));
    // Whether an order may be delivered in part is up to the company.
    if (isLocked(voucher)) await fillDelivery(screen, screen.asker);
    else for (const line of short) if (line.VanQty <= 0) voucher.enter(line, 'Invoice', NOTHING_SOLD);
    await screen.lead('items');
  }
  return false;
}
