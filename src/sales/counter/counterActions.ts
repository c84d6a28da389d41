/** The keys of the counter besides its goods and the money: invoices on hold, whose invoice it is, and what is rarer. */
import { sql } from '../../data/sql.ts';
import type { Customer } from '../../data/tables/customers.ts';
import type { ScreenAction } from '../../documents/MoreKeys.ts';
import { changeSaleType } from '../voucher/changeSaleType.ts';
import { referenceInvoice, returnAll } from '../voucher/itemActions.ts';
import { lastSale } from './afterSale.ts';
import type { POSInvoiceController } from './POSInvoiceController.ts';
import { returnGoods, turnTo } from './returns/otherReturns.ts';
import texts from './texts.ts';
import { mayVoid, needsSupervisor, removeAll } from './voiding.ts';

/**
 * Puts invoices on hold and takes them up again, gives the counter another customer, and describes
 * its rarer keys as actions: isOffered says whether a key is there, tap does its work. hold,
 * takeUp and chooseCustomer first await keypad.leave() and stop where it refuses. Then they mostly
 * go through screen.begin: bare for a fresh invoice, with a held one to go on with it, or with a
 * CustomerID for another buyer.
 */
type CounterAction = ScreenAction<POSInvoiceController>;

/** In the order of their keys. */
export const counterActions = (): readonly CounterAction[] => [
  holdInvoice,
  returnGoods,
  returnAll as CounterAction,
  referenceInvoice as CounterAction,
  invoiceType,
  printLast,
  deleteAll,
];

// Invoices on hold ------------------------------------------------------------------------------------------------

/** Sets the invoice aside, and serves the next customer. */
export async function hold(screen: POSInvoiceController): Promise<unknown> {
  const { config, core, keypad, voucher } = screen;
  // isHoldingVoucher is asked here too, not only in isOffered, because hold is exported and can be
  // called without its key.
  if (config.isHoldingVoucher || !(await keypad.leave())) return undefined;
  // Looked at only after the keypad is left. An invoice without goods is not set aside from here.
  if (voucher.filled.length === 0) return core.showMessage('InsertInvoiceItem');
  return screen.begin();
}

const holdInvoice: CounterAction = {
  key: 'InProcessInvoiceAdd',
  icon: 'hold',
  text: texts.hold,
  // On a phone it stands beside the total.
  isOffered: ({ config, core }) => !config.isHoldingVoucher && core.deviceType !== 'Phone',
  tap: hold,
};

/** Goes on with one of them. That on the screen waits in its place. */
export async function takeUp(screen: POSInvoiceController): Promise<unknown> {
  const { core, held, keypad, utils } = screen;
  if (!(await keypad.leave())) return undefined;
  const { waiting } = held;
  if (waiting.length === 0) return core.showMessage('NoInProcessInvoice');
  const rows = waiting.toReversed().map((invoice) => {
    // With three lines in InvoiceDetail the row names the first and counts 2 others; with none the
    // name stays empty.
    const [first, ...others] = invoice.InvoiceDetail;
    const name = first ? screen.lan(first, 'ItemName') : '';
    const about = [utils.getTimeStamp(invoice.InvoiceDate), screen.lan(invoice, 'CustomerDesc')];
    return {
      InvoiceID: invoice.InvoiceID,
      name: `${utils.moneyText(invoice.InvoiceTotalVal)} · ${others.length > 0 ? screen.text(texts.andOthers, name, others.length) : name}`,
      about: about.filter(Boolean).join(' · '),
    };
  });
  const chosen = await core.showMenuList({
    rows,
    valueField: 'InvoiceID',
    displayField: 'name',
    more: ({ about }) => about,
    title: screen.text(texts.onHold),
  });
  // The menu gives back only a row, so the invoice is looked up by its ID. Where find gives
  // nothing, as after a dismissed menu, the screen stays as it is.
  const invoice = held.find(chosen?.InvoiceID);
  if (!invoice) return undefined;
  const { CustomerID, featureCode, InvoiceID } = invoice;
  // An invoice of another kind than this screen's is left to turnTo, which gets only its IDs.
  // Whatever is not 'F' is passed on as 'R'.
  if (featureCode !== screen.kind.featureCode)
    return turnTo(screen, featureCode === 'F' ? 'F' : 'R', { InvoiceData: { CustomerID, InvoiceID } });
  if (await screen.begin(invoice)) return undefined;
  return core.showMessage('CustomerNotInData', [screen.lan(invoice, 'CustomerDesc')]);
}

// Whose invoice it is ---------------------------------------------------------------------------------------------

type Buyer = Pick<
  Customer,
  'CustomerID' | 'CustomerNumber' | 'CustomerBarcode' | `CustomerDescLan${1 | 2 | 3 | 4}`
>;

const BUYERS = sql<Buyer>`
  SELECT CustomerID, CustomerNumber, CustomerBarcode, CustomerDescLan1, CustomerDescLan2, CustomerDescLan3, CustomerDescLan4
  FROM bfrdCustomer ORDER BY CustomerDescLan1, CustomerID`;

/** Another customer has other prices and taxes: what was entered for the first one goes, or waits on hold where a supervisor has to see it go. */
export async function chooseCustomer(screen: POSInvoiceController): Promise<unknown> {
  const { core, data, keypad, tolka, voucher } = screen;
  if (!(await keypad.leave())) return undefined;
  const chosen = await tolka.showSearchableMenuList({
    rows: await data.transaction((tx) => tx.getData(BUYERS)),
    value: voucher.terms.CustomerID,
    valueField: 'CustomerID',
    displayField: 'CustomerDesc',
    more: ({ CustomerNumber }) => CustomerNumber,
    barcodes: ({ CustomerBarcode, CustomerNumber }) => [CustomerBarcode, CustomerNumber],
    title: screen.text(texts.customer),
  });
  // The same customer chosen again changes nothing, so the goods entered stay.
  if (!chosen || chosen.CustomerID === voucher.terms.CustomerID) return undefined;
  // Three cases: an empty invoice makes way without a question; goods that need no supervisor are
  // given up after a yes; goods that need one are not asked about and stay on hold, because giveUp
  // is skipped for them.
  const isGivenUp = voucher.filled.length > 0 && !needsSupervisor(screen);
  if (
    isGivenUp &&
    (await core.showConfirmMessage('AnotherCustomer', [screen.lan(chosen, 'CustomerDesc')])) !== true
  )
    return undefined;
  // Kept before begin puts another invoice on the screen, since giveUp needs the ID of the one
  // left behind. It is called only once begin has succeeded, so a customer who cannot be served
  // costs no goods.
  const { InvoiceID } = screen.held;
  if (!(await screen.begin(undefined, chosen.CustomerID)))
    return core.showMessage('CustomerNotInData', [screen.lan(chosen, 'CustomerDesc')]);
  if (isGivenUp) screen.held.giveUp(InvoiceID);
  screen.nameVoucher();
  return undefined;
}

// What is rarer ---------------------------------------------------------------------------------------------------

const TYPES = [
  ['cashInvoice', texts.cash],
  ['creditInvoice', texts.credit],
] as const;

const invoiceType: CounterAction = {
  key: 'ChangeInvoiceType',
  icon: 'invoice',
  text: texts.cashOrCredit,
  // Where only one of the two sale types is allowed there is nothing to choose, and the key is
  // left out.
  isOffered: ({ context, kind }) =>
    kind.isInvoice && TYPES.every(([type]) => context.saleTypes.includes(type)),
  async tap(screen, anchor) {
    const chosen = await screen.core.showMenuList({
      anchor,
      rows: TYPES.map(([invoiceType, name]) => ({ invoiceType, name: screen.text(name) })),
      value: screen.voucher.header.invoiceType,
      valueField: 'invoiceType',
      displayField: 'name',
      title: screen.text(texts.cashOrCredit),
    });
    // changeSaleType gets the voiding check as a callback, so mayVoid judges the lines it is
    // handed, within scans.whileTakenOff.
    if (chosen)
      await changeSaleType(screen, chosen.invoiceType, (lines) =>
        screen.scans.whileTakenOff(() => mayVoid(screen, lines)),
      );
  },
};

const printLast: CounterAction = {
  key: 'PrintLastVou',
  icon: 'print',
  text: texts.lastReceipt,
  // keepForReprint writes this record after a sale; without one there is no key, and the tap below
  // relies on that.
  isOffered: (screen) => lastSale(screen) !== undefined,
  tap: (screen) => screen.app.printing.printAgain(lastSale(screen)!, true),
};

const deleteAll: CounterAction = {
  key: 'DeleteAllItem',
  icon: 'eraser',
  text: texts.clearAll,
  isOffered: ({ voucher }) => voucher.filled.length > 0,
  tap: removeAll,
};
