/** Asks the warehouse what it holds, for salesmen who sell from it. */
import { messages } from '../../base/texts.ts';
import { firstShort, sellsOnline, takeStock, type WarehouseStock } from '../model/onlineStock.ts';
import type { InvoiceController } from './InvoiceController.ts';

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
    '{0}: the warehouse holds less by now',
    '{0}: الكمية في المستودع أصبحت أقل',
    "{0} : l'entrepôt en a moins à présent",
  ],
  'overOnlineStock.yes': ['Change the quantities', 'تعديل الكميات', 'Modifier les quantités'],
  'overOnlineStock.no': ['Stay here', 'البقاء هنا', 'Rester ici'],
});

const noBatch = ({ tolka }: InvoiceController) => tolka.getSetting('ItemBatchStaticValue', '');

/**
 * Undefined means that no answer came, and the user has been told by then. `diverted` gets no
 * message here, because whoever has to sign in again knows already. What silence means is left to
 * the callers.
 */
async function askWarehouse(screen: InvoiceController): Promise<WarehouseStock | undefined> {
  const { app, core } = screen;
  const asked = await core.busy('Loading', () => app.sales.getOnlineInvoiceStockQty());
  if (asked.ok) return asked.reply;
  if (asked.reason !== 'diverted') await core.showMessage('InvalidConnectionCannotConfirm');
  return undefined;
}

/** Without an answer there is nothing to sell. */
export async function readStock(screen: InvoiceController): Promise<void> {
  const { voucher } = screen;
  if (!sellsOnline(voucher)) return;
  // `takeStock` runs without an answer too, with two empty lists in place of the stock.
  takeStock(voucher, (await askWarehouse(screen)) ?? { data: [], data1: [] }, noBatch(screen));
}

/** Others sell from there too. What is short is put right on the list of items. */
export async function isStillThere(screen: InvoiceController): Promise<boolean> {
  // Unlike `readStock`, this does not look at `sellsOnline`: it asks the warehouse for whatever
  // voucher it is called with.
  const { core, voucher } = screen;
  const stock = await askWarehouse(screen);
  const short = stock && firstShort(voucher, stock, noBatch(screen));
  // Two cases end here: no answer gives false, and an answer with nothing short gives true.
  if (!stock || !short) return stock !== undefined;
  if ((await core.showConfirmMessage('overOnlineStock', [core.lan(short, 'ItemName')])) === true) {
    // The new stock is taken over after a yes, before the list opens, so the quantities are
    // corrected against it. Who stays keeps the voucher as it was.
    takeStock(voucher, stock, noBatch(screen));
    await screen.lead('items');
  }
  // False even when he goes to correct the quantities: the voucher has to come this way again
  // afterwards.
  return false;
}
