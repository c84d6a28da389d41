/**
 * What a cashier can do at his counter besides what his menu has under the thumb. When the company has put another customer in the place of the one
 * that he sells to, nothing more is sold until he signs in again.
 */
import { html, nothing, type TemplateResult } from 'lit';
import { type Text, texts } from '../../../base/translations.ts';
import { JourneyLevel } from '../../../core/menu/menuEntries.ts';
import type { Transaction } from '../../../data/database/Transaction.ts';
import type { VoucherCode } from '../../../data/tables/vouchers.ts';
import { type IconName, icon } from '../../../kit/icon.ts';
import type { KeyTap } from '../../../kit/label.ts';
import type { HomeController } from '../../HomeController.ts';
import { homeBlock, SALES } from '../HomeBlock.ts';

const words = texts({
  changed: [
    'Your company has changed the counter customer',
    'غيّرت شركتك عميل نقطة البيع',
    'Votre entreprise a changé le client du comptoir',
  ],
  signIn: [
    'Synchronise, then sign in again',
    'قم بالمزامنة ثم سجّل الدخول من جديد',
    'Synchronisez, puis reconnectez-vous',
  ],
  selling: ['Customers', 'العملاء', 'Clients'],
  goods: ['Goods and money', 'البضاعة والنقد', 'Marchandises et argent'],
  sale: ['Counter sale', 'بيع مباشر', 'Vente au comptoir'],
  invoice: ['Invoice', 'فاتورة', 'Facture'],
  order: ['Order', 'طلبية', 'Commande'],
  return: ['Return from an invoice', 'مرتجع من فاتورة', 'Retour sur facture'],
  documents: ['Saved documents', 'المستندات المحفوظة', 'Documents enregistrés'],
  openInvoices: ['Open invoices', 'الفواتير المستحقة', 'Factures ouvertes'],
  statement: ['Account statement', 'كشف الحساب', 'Relevé de compte'],
  promotions: ['Promotions', 'العروض', 'Promotions'],
  coupons: ['Redeem coupons', 'استبدال القسائم', 'Échanger des bons'],
  stock: ['My stock', 'مخزوني', 'Mon stock'],
  stockRequest: ['Stock request', 'طلب بضاعة', 'Demande de stock'],
  prepared: ['Prepared loads', 'الحمولات المجهزة', 'Chargements préparés'],
  load: ['Load by hand', 'تحميل يدوي', 'Chargement manuel'],
  unload: ['Unload', 'تفريغ', 'Décharger'],
  adjust: ['Stock adjustments', 'تسويات المخزون', 'Ajustements de stock'],
  exchange: ['Exchange goods', 'تبادل بضاعة', 'Échanger des marchandises'],
  stockDocuments: ['Stock documents', 'مستندات المخزون', 'Documents de stock'],
  money: ['Hand over money', 'تسليم نقد', "Remettre de l'argent"],
});

/** What it opens, which home may offer already as an entry of the menu, and what he has to be allowed to make there. */
type CounterKey = readonly [lead: IconName, name: Text, opens: string, makes?: VoucherCode];

/** With the customer that he sells to. */
const SELLING: Readonly<Record<string, CounterKey>> = {
  salesPOS: ['scan', words.sale, 'sales-posinvoice'],
  Invoice: ['invoice', words.invoice, 'sales-invoice'],
  NewSalesOrder: ['list', words.order, "sales-invoice.{featureCode:'O'}"],
  ReturnFromInvoice: ['goodsBack', words.return, "sales-invoice.{featureCode:'F'}"],
  TodayVouchers: ['eye', words.documents, 'sales-viewsales'],
  ShowOutstandingInvoices: ['due', words.openInvoices, 'sales-outstandinginvoice'],
  CreditTrans: ['chart', words.statement, 'sales-customercredittransaction'],
  Promotion: ['gift', words.promotions, 'sales-invoicepromotion'],
  Reedem: ['coupon', words.coupons, 'sales-coupontechnician'],
};

/** With what lies in his shop, and with the money. */
const GOODS: Readonly<Record<string, CounterKey>> = {
  VanStock: ['box', words.stock, 'store-mystock'],
  stockRequestPOS: ['list', words.stockRequest, 'store-stockrequest', 'STOCKREQUEST'],
  confirmStockRequestPOS: ['truck', words.prepared, 'store-confirmautoload'],
  ManualLoad: ['down', words.load, 'store-manualload', 'LOADORDER'],
  ManualUnload: ['up', words.unload, 'store-manualunload', 'UNLOADORDER'],
  adjustmentPOS: ['edit', words.adjust, 'store-stockadjustment', 'STOCKADJUSTMENT'],
  stockTransferPOS: ['sync', words.exchange, 'store-itemexchange', 'ITEMEXCHANGE'],
  inventoryPOS: ['eye', words.stockDocuments, 'store-viewstockvou'],
  cashTransferPOS: ['money', words.money, 'sales-cashtransfer', 'CASHTRANSFER'],
};

/**
 * What was found at the last read. The names are keys of `SELLING` and `GOODS`, by which the view
 * finds icon and text again.
 */
interface Counter {
  /** The keys that he has. */
  selling: readonly string[];
  goods: readonly string[];
  /**
   * Locks the selling tiles only. Goods and money can still be handled.
   */
  isChanged: boolean;
}

/**
 * A company that has never set this counts as unchanged, since the setting then reads as 0.
 */
const hasChanged = ({ core }: HomeController): boolean => core.getIntSetting('ChangedPosCustomerID', 0) === 1;

/**
 * Picks from one table the keys that he gets, in the order of the table, which is also the order
 * of the tiles.
 */
async function offered(home: HomeController, tx: Transaction, keys: typeof GOODS): Promise<string[]> {
  const names: string[] = [];
  for (const [name, [, , opens, makes]] of Object.entries(keys)) {
    // Codes are compared whole, with their feature code: an entry `sales-invoice` hides the tile
    // for invoices, but not the one for orders, whose code goes on with `{featureCode:'O'}`.
    const isThere = home.entries.some(({ MenuCode }) => MenuCode === opens);
    // The right is asked for last, and only where a key makes a document: `VanStock` is listed
    // without asking, `ManualLoad` needs the right to make a `LOADORDER`.
    if (!isThere && (!makes || (await home.tolka.hasRight(tx, { makes: [makes] })))) names.push(name);
  }
  return names;
}

/**
 * One handler serves all tiles and tells them apart by the key that was tapped. The lookup cannot
 * miss, because the handlers are registered from the same two tables.
 */
function open(home: HomeController, _: Counter, { key }: KeyTap): unknown {
  const { core, tolka } = home;
  const [, , opens] = (SELLING[key] ?? GOODS[key])!;
  // The setting is read anew at the tap. The tiles show it as of the last read, so a button may
  // still look enabled when the change has just arrived. Keys of `GOODS` pass.
  if (SELLING[key] && hasChanged(home)) return undefined;
  // Where goods come back late with an approval only, the counter asks for it.
  if (key === 'ReturnFromInvoice' && tolka.getSetting('ReturnFromInvoiceValidDays', 0) > 0)
    return core.addPanel('sales-posinvoice.{featureCode:"F"}', { featureCode: 'F' });
  // Concerns the exchange of goods alone. With layout 1, or none set, the panel of the table
  // opens; with another value, such as 2, it is `store-itemexchangev2`.
  const exchangesByCompany = key === 'stockTransferPOS' && tolka.getSetting('POSDashboardLayout', 1) !== 1;
  return core.addPanel(exchangesByCompany ? 'store-itemexchangev2' : opens);
}

export default homeBlock<Counter>({
  name: 'counter',
  apps: SALES,
  levels: [JourneyLevel.Customer],
  // Whoever is not at a counter gets no answer, and so no block. The check comes first, which
  // spares others the questions about rights.
  read: async (home, tx) =>
    home.tolka.isOwnerType(home.tolka.POS)
      ? {
          selling: await offered(home, tx, SELLING),
          goods: await offered(home, tx, GOODS),
          isChanged: hasChanged(home),
        }
      : undefined,
  // The goods get no fifth argument, so they stay enabled while the selling tiles are locked.
  view: (home, { goods, isChanged, selling }) => html`
    ${isChanged ? whyLocked(home) : nothing}
    ${tiles(home, words.selling, SELLING, selling, isChanged)}
    ${tiles(home, words.goods, GOODS, goods)}`,
  keys: {
    ...Object.fromEntries(Object.keys({ ...SELLING, ...GOODS }).map((key) => [key, open])),
    // Stands apart from the tables, since it is no tile: it belongs to the row that explains the
    // lock, and `open` would find no panel for it.
    DataSync: ({ core }) => core.addPanelModal('core-synchronization', { width: '90%' }),
  },
});

/**
 * The whole row is one button, so a tap on the explanation leads straight to synchronising, the
 * first of the two steps that it names.
 */
const whyLocked = (home: HomeController): TemplateResult => html`<button class="row" key="DataSync">
  ${icon('lock', 'lead')}<b class="name">${home.text(words.changed)}</b>
  <span class="meta"><span class="state warn">${icon('warn')}${home.text(words.signIn)}</span></span>
</button>`;

/**
 * The title is not drawn, but read out by screen readers as the name of the group. The names must
 * come from the same table as `keys`, as `offered` ensures. Each becomes the key of its button,
 * which `open` receives at a tap.
 */
const tiles = (
  home: HomeController,
  title: Text,
  keys: typeof GOODS,
  names: readonly string[],
  isLocked = false,
): TemplateResult => html`<section class="pack" aria-label=${home.text(title)}>
  <div class="tiles">${names.map((name) => {
    const [lead, text] = keys[name]!;
    return html`<button class="key" key=${name} ?disabled=${isLocked}>${icon(lead)}${home.text(text)}</button>`;
  })}</div>
</section>`;
