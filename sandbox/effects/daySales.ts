/** What was sold, taken back, collected and handed to colleagues today stands among the counters of the day. */
import { sumOf } from '../../src/base/arrays.ts';
import { toDateTolkaString } from '../../src/base/dates.ts';
import { countersOf } from '../../src/core/product/dayCounters.ts';
import { round } from '../../src/core/utils/numbers.ts';
import type { CashTransfer } from '../../src/data/tables/cashTransfers.ts';
import type { Dashboard } from '../../src/data/tables/dashboard.ts';
import {
  ExchangeStatus,
  type ItemExchange,
  type ItemExchangeLine,
} from '../../src/data/tables/itemExchanges.ts';
import type { ReceiptDetail } from '../../src/data/tables/receipts.ts';
import type { Setting } from '../../src/data/tables/settings.ts';
import { type CompanyData, tableOf } from '../data.ts';
import { GIFT_ORDER } from '../demo/deliveries.ts';
import { owners } from '../demo/owners.ts';
import { DISCOUNT_NOTE, effect, type Work } from '../effect.ts';
import { HEADERS, isKept, LINES } from '../itemExchanges.ts';
import { CANCELLED, type Uploaded } from '../records.ts';

export default effect((data, work) => {
  const { now, uploaded } = work;
  const today = toDateTolkaString(now);
  // `start` builds both column names: 'Invoice' reads `InvoiceDate` and `InvoiceStatusID`. The
  // date is compared by its beginning, so the time of day after it does not matter.
  const madeToday = (table: string, start: string) =>
    uploaded(table).filter(
      (one) => String(one[`${start}Date`]).startsWith(today) && one[`${start}StatusID`] !== CANCELLED,
    );
  // A null column adds 0, but a column the rows lack would turn the whole sum into NaN, so the
  // name must match exactly.
  const totalOf = (documents: readonly Uploaded[], column: string): number =>
    documents.reduce((sum, one) => sum + Number(one[column]), 0);
  // Payment lines are judged by their header: those of receipts that were cancelled or made on
  // another day find no number here and stay out.
  const receipts = new Set(madeToday('bfruReceiptHeader', 'Receipt').map((one) => one.ReceiptNumber));
  // Gift orders are left out of both the value sold and the number of sales.
  const sales = madeToday('bfruInvoiceHeader', 'Invoice').filter(({ OrderType }) => OrderType !== GIFT_ORDER);
  // The keys are matched against `DashboardKey` below, so a renamed key would silently stop
  // filling its counter. Transfers are spread last and would win over an equal key.
  const counters: Record<string, number> = {
    ...countersOf({
      sold: totalOf(sales, 'InvoiceTotalVal'),
      sales: sales.length,
      returned: totalOf(
        madeToday('bfruReturnHeader', 'Return').filter(({ ReturnType }) => ReturnType !== DISCOUNT_NOTE),
        'ReturnTotalVal',
      ),
      payments: uploaded<ReceiptDetail>('bfruReceiptDetail').filter(({ ReceiptNumber }) =>
        receipts.has(ReceiptNumber),
      ),
    }),
    ...transfers(data, work, today),
  };
  for (const counter of tableOf<Dashboard>(data, 'bfrdDashboard')) {
    const value = counters[counter.DashboardKey];
    // Zero is written too, and a counter without a value here keeps what it had. Rounding removes
    // the remainders of adding fractions, such as 0.30000000000000004 for 0.1 + 0.2, before the
    // number becomes text.
    if (value !== undefined) counter.DashboardValue = String(round(value, 6));
  }
});

/** What has gone to colleagues and come from them, both sides agreeing. */
function transfers(data: CompanyData, { owner, uploaded, uploadedBy }: Work, today: string) {
  const prices = pricesOfVans(data);
  // Exchange lines carry no value that is used here, so it is worked out from quantity and price:
  // 10 at 2.5 and 4 at 1 give 29. Items without a price add nothing. Lines are sought among the
  // uploads of `by`, the one whose document it is.
  const worthOf = (by: number, { ItemExchangeNumber: number }: ItemExchange): number =>
    sumOf(
      uploadedBy<ItemExchangeLine>(by, LINES).filter(
        ({ ItemExchangeNumber }) => ItemExchangeNumber === number,
      ),
      ({ ItemID, ItemQty }) => ItemQty * (prices.get(ItemID) ?? 0),
    );
  // Exchanges that are not accepted move no value, whichever side uploaded them.
  const exchangesOf = (by: number) =>
    uploadedBy<ItemExchange>(by, HEADERS)
      .filter(({ ItemExchangeDate }) => ItemExchangeDate.startsWith(today))
      .filter(({ ItemExchangeStatusID }) => ItemExchangeStatusID === ExchangeStatus.accepted);
  // The owner himself is left out, since his own documents are read separately and would otherwise
  // count twice.
  const others = Object.values(owners).filter(({ OwnerID }) => OwnerID !== owner.id);
  // Of what two phones have agreed on each has a document; the company keeps the others where they were made.
  const goods = [
    ...exchangesOf(owner.id).map((one) => ({ ...one, value: worthOf(owner.id, one) })),
    ...others.flatMap(({ OwnerID }) =>
      exchangesOf(OwnerID)
        .filter((one) => isKept(one) && one.RecipientOwnerID === owner.id)
        .map((one) => ({ ...one, value: worthOf(OwnerID, one) })),
    ),
  ];
  // Cash is taken from this owner's uploads alone. Its total stands in the document and is copied
  // to `value`, so that `sum` can treat cash and goods alike.
  const cash = uploaded<CashTransfer>('bfruCashTransferHeader')
    .filter(({ CashTransferDate }) => CashTransferDate.startsWith(today))
    .filter(({ CashTransferStatusID }) => CashTransferStatusID === 'A')
    .map((one) => ({ ...one, value: one.CashTransferTotalValue }));
  // The transferor decides the direction, not who made the document. Whatever another person
  // handed over counts as coming in.
  const isOut = (one: { TransferorOwnerID: number }) => one.TransferorOwnerID === owner.id;
  // If he gave 100 in cash and received 40, `out` true gives 100 and false gives 40; the two are
  // not set off against each other.
  const sum = (all: readonly { TransferorOwnerID: number; value: number }[], out: boolean): number =>
    sumOf(
      all.filter((one) => isOut(one) === out),
      ({ value }) => value,
    );
  return {
    CashTransferIn: sum(cash, false),
    CashTransferOut: sum(cash, true),
    StockTransferIn: sum(goods, false),
    StockTransferOut: sum(goods, true),
  };
}

/** What the goods of a van are worth. */
function pricesOfVans(data: CompanyData): ReadonlyMap<number, number> {
  // This setting names the price class by which van stock is valued. Without it, or with a null
  // value, class 0 is used.
  const list = tableOf<Setting>(data, 'bfrdSetting').find(
    ({ SettingCode }) => SettingCode === 'VanStockValClass',
  );
  const prices = tableOf<{ ClassID: number; ItemID: number; PListSellPrice1: number }>(data, 'bfrdPriceList');
  // If the class lists an item twice, the later row's price holds.
  return new Map(
    prices
      .filter(({ ClassID }) => ClassID === Number(list?.Value ?? 0))
      .map(({ ItemID, PListSellPrice1 }) => [ItemID, PListSellPrice1]),
  );
}
