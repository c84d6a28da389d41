/** What was sold, taken back, ordered and collected today, and this month: by the salesman, and with the visited customer. */
import { html, nothing } from 'lit';
import { readObject } from '../../../base/encodings.ts';
import { messages, type Text, texts } from '../../../base/translations.ts';
import { JourneyLevel } from '../../../core/menu/menuEntries.ts';
import {
  askMonthSales,
  netSales,
  readSales,
  type Sales,
  Voucher,
  type VoucherSum,
} from '../../../core/product/monthSales.ts';
import { cutDecimals, toInt } from '../../../core/utils/numbers.ts';
import { SmartKpiNumber } from '../../../data/tables/dashboard.ts';
import { icon } from '../../../kit/icon.ts';
import type { KeyTap } from '../../../kit/label.ts';
import { fact } from '../../../kit/parts.ts';
import { age, toldBefore } from '../../../ui/figures/age.ts';
import { documentCounts } from '../../../ui/figures/documentCounts.ts';
import type { HomeController } from '../../HomeController.ts';
import { isShown } from '../../indicators.ts';
import { type HomeBlock, homeBlock, SALES } from '../HomeBlock.ts';

// Registered by name, because `showMessage` below is handed `NoTodayVou` and not the text itself.
messages({
  NoTodayVou: ['No documents today yet', 'لا مستندات اليوم بعد', "Pas encore de document aujourd'hui"],
});

const words = texts({
  day: ['Net sales today', 'صافي مبيعات اليوم', 'Ventes nettes du jour'],
  month: ['Net sales this month', 'صافي مبيعات الشهر', 'Ventes nettes du mois'],
  period: ['Period', 'الفترة', 'Période'],
  dayChip: ['Today', 'اليوم', "Aujourd'hui"],
  monthChip: ['Month', 'الشهر', 'Mois'],
  orders: ['{0|1 order|# orders}', '{0|طلبية واحدة|طلبيتان|# طلبيات|# طلبية}', '{0|1 commande|# commandes}'],
  ShowSalesAchievement: ['Goods', 'الأصناف', 'Articles'],
  ShowVoucherList: ['Documents', 'المستندات', 'Documents'],
  print: ['Print', 'طباعة', 'Imprimer'],
  nothing: ['Nothing yet', 'لا شيء بعد', 'Rien pour le moment'],
  unknown: ['Refresh to see it', 'حدّث لتراها', 'Actualisez pour les voir'],
});

/**
 * What sets one sales block apart from another. `name` serves twice: it names the block, and the
 * chosen period is kept under it in `home.choices`, so two blocks must not share it.
 */
interface SalesOf {
  name: string;
  apps: HomeBlock['apps'];
  levels: HomeBlock['levels'];
  /** The indicator of the month, by which the company hides it. The day is always there. */
  kpi: number;
  /** Whose sales they are; the salesman's own without it. */
  customerId?: (home: HomeController) => number | undefined;
  /** The keys that show the day, the month, and have the month told anew. */
  keys: Record<'day' | 'month' | 'refresh', string>;
}

/**
 * What `read` hands to `view`. An empty `sums` means that nothing was sold, while a missing one
 * means that the month is not known yet, and the two must stay apart.
 */
interface Seen {
  period: 'day' | 'month';
  /** Nothing until the company has told the month. */
  sums: readonly VoucherSum[] | undefined;
  /**
   * Passed on whatever the period is, but `view` shows it with the month alone.
   */
  toldAt: string | undefined;
}

/** With or without tax, as the company wants it. */
function amountOf({ tolka, utils }: HomeController, kpi: number) {
  // Both settings come from the parameters of the month's indicator, and they shape the day's
  // amounts as well.
  const { IncludeTax, NumberOfFractionDigits: digits } = readObject(tolka.getSmartKpiDetails(kpi)?.ParamJson);
  // The test is for undefined, so a told 0 is kept and means whole amounts. Without the setting
  // the app's own rounding holds.
  const decimals = digits === undefined ? utils.moneyRound : toInt(String(digits));
  return {
    decimals,
    // `Number` lets 1 and '1' both ask for the value with tax; a missing setting gives the value
    // without it. The amount is cut to the same decimals that it is later written with.
    of: (sum: VoucherSum): number =>
      cutDecimals(Number(IncludeTax) === 1 ? sum.ValueWithTax : sum.ValueWithoutTax, decimals),
  };
}

/** In this order, whatever the company's is. */
const KINDS = [
  [Voucher.invoice, documentCounts.invoices],
  [Voucher.return, documentCounts.returns],
  [Voucher.order, words.orders],
  [Voucher.receipt, documentCounts.receipts],
] as const;

/** The reports and papers of his own day. */
const OWN_DAY = ['ShowSalesAchievement', 'ShowVoucherList'] as const;

/**
 * Builds one block from its options. `told` fetches the sums, and `line` and `read` both pick
 * today's or the month's through `periodOf`, so the closed line and the opened block agree on the
 * period. A tap on a period stores the choice and refreshes Home, which is how the other sums come
 * to be shown.
 */
function salesBlock({ apps, customerId, keys, kpi, levels, name }: SalesOf): HomeBlock {
  const seesMonth = (home: HomeController) => isShown(home.app, kpi, home.level);
  // The order of the checks matters: a hidden month forces the day even where the month was chosen
  // earlier, then the tapped choice counts, and last the default.
  const periodOf = (home: HomeController, { today }: Sales): Seen['period'] => {
    if (!seesMonth(home)) return 'day';
    const chosen = home.choices.get(name);
    // The stored value is the tapped key, such as `TodaySales`, and not the word 'day', so it is
    // compared with this block's own key. Another stored key counts as the month.
    if (chosen) return chosen === keys.day ? 'day' : 'month';
    // Home begins with the salesman's own day already, but not at a counter.
    const isAtCounter = !home.levels.includes(JourneyLevel.Travelling);
    // With a customer the default moves by itself: the month while he has no documents today, the
    // day from his first one on. The salesman's own block begins with the month when travelling,
    // even if he has sold today.
    return isAtCounter || (customerId && today.length > 0) ? 'day' : 'month';
  };
  /** Without the month, a customer who has bought nothing has nothing to show. */
  const isEmpty = (home: HomeController, { today }: Sales) =>
    customerId !== undefined && today.length === 0 && !seesMonth(home);
  // Gives undefined for a month that was not told. Today's sums are a list in any case, if an
  // empty one.
  const sumsOf = (home: HomeController, sales: Sales) =>
    periodOf(home, sales) === 'day' ? sales.today : sales.month;
  // Serves both period keys. It stores the key as it was tapped, which is what `periodOf`
  // compares.
  const choose = (home: HomeController, _: Seen, { key }: KeyTap): Promise<void> => {
    home.choices.set(name, key);
    return home.refreshHome();
  };
  // The chips under the day's figures. The two reports cover the salesman's whole day, so a
  // customer's block leaves them out, and printing is offered once there is at least one sum.
  const dayKeys = (home: HomeController, sums: Seen['sums']) => [
    ...(customerId
      ? []
      : OWN_DAY.map((key) => html`<button class="chip" key=${key}>${home.text(words[key])}</button>`)),
    sums?.length
      ? html`<button class="chip" key="PrintSummary">${icon('print')}${home.text(words.print)}</button>`
      : nothing,
  ];
  // The `key` of each button drawn in `view` names its handler under `keys`, so the two have to
  // change together.
  return homeBlock<Seen, Sales>({
    name,
    apps,
    levels,
    // What this gives reaches `line` and `read` as their third argument. Without `customerId` no
    // customer is passed, and the sums are the salesman's own.
    told: (home) => readSales(home.app, customerId?.(home)),
    // An unknown month shows a hint and no number, whereas an empty list shows 0, because zero
    // sales are a fact and an untold month is not.
    line(home, _, sales) {
      if (isEmpty(home, sales)) return undefined;
      const { decimals, of } = amountOf(home, kpi);
      const sums = sumsOf(home, sales);
      const net = sums && netSales(sums);
      return {
        lead: 'chart',
        name: home.text(words[periodOf(home, sales)]),
        value: sums
          ? home.utils.number(net ? of(net) : 0, decimals, home.core.getSetting('CurrencySymbol'))
          : nothing,
        more: sums ? nothing : home.text(words.unknown),
        closed: periodOf(home, sales) === 'month' ? toldBefore(home, sales.toldAt) : nothing,
      };
    },
    // Gives way under the same `isEmpty` as `line`, so the block does not open where it has no
    // closed line.
    read: (home, _, sales) =>
      isEmpty(home, sales)
        ? undefined
        : { period: periodOf(home, sales), sums: sumsOf(home, sales), toldAt: sales.toldAt },
    view(home, { period, sums, toldAt }) {
      const { decimals, of } = amountOf(home, kpi);
      // `of` is a period in here and hides the amount function of the same name. It picks the key,
      // the pressed state and the text, so 'day' leads to `dayChip`.
      const chip = (of: Seen['period']) =>
        html`<button class="chip" key=${keys[of]} aria-pressed=${of === period}>${home.text(words[`${of}Chip`])}</button>`;
      // One row for a kind of document, or nothing where the period has none of it. Two returns
      // worth 50 give a row that counts 2 and shows -50; a receipt keeps its sign.
      const line = (type: number, text: Text) => {
        const sum = sums?.find(({ VoucherType }) => VoucherType === type);
        if (!sum) return nothing;
        // What came back counts against what was sold.
        const value = type === Voucher.return ? -of(sum) : of(sum);
        const amount = home.utils.number(value, decimals, home.core.getSetting('CurrencySymbol'));
        return fact(home.text(text, sum.VoucherCount), amount);
      };
      return html`<section class="pack">
        ${
          seesMonth(home)
            ? html`<div class="chips" role="group" aria-label=${home.text(words.period)}>
                ${chip('day')}${chip('month')}
                ${period === 'month' ? age(home, keys.refresh, toldAt, home.blocks.asking.has(keys.refresh)) : nothing}
              </div>`
            : nothing
        }
        ${
          sums?.length === 0
            ? html`<p class="quiet">${home.text(words.nothing)}</p>`
            : html`<dl class="facts">${KINDS.map(([type, text]) => line(type, text))}</dl>`
        }
        ${period === 'day' ? html`<div class="chips">${dayKeys(home, sums)}</div>` : nothing}
      </section>`;
    },
    keys: {
      ShowSalesAchievement: ({ core }) => core.addPanel('sales-dailysalesreport'),
      // `sums` are those of the day here, since the chip is drawn for that period alone. An empty
      // day gets a message in place of an empty list.
      ShowVoucherList: ({ core }, { sums }) =>
        sums?.length ? core.addPanel('sales-viewsales') : core.showMessage('NoTodayVou'),
      PrintSummary: ({ app }) => app.printing.printDaySummary(),
      [keys.day]: choose,
      [keys.month]: choose,
      // The request runs under the refresh key as its name. `view` looks up that same name in
      // `asking` to tell `age` whether an answer is still awaited.
      [keys.refresh]: (home) =>
        home.blocks.ask(keys.refresh, () => askMonthSales(home.app, customerId?.(home))),
    },
  });
}

/**
 * The salesman's own block. Its period keys differ from those of the customer's block, as do the
 * names under which the choices are kept.
 */
export const sales = salesBlock({
  name: 'sales',
  apps: SALES,
  levels: [JourneyLevel.Company, JourneyLevel.Travelling],
  kpi: SmartKpiNumber.MTDSales,
  keys: { day: 'TodaySales', month: 'MTDSales', refresh: 'refreshSummary' },
});

export const customerSales = salesBlock({
  name: 'customer-sales',
  apps: [...SALES, 'KySupervisor'],
  levels: [JourneyLevel.Customer],
  kpi: SmartKpiNumber.CustomerMTDSales,
  // Read from Home at each call, so the sums follow the visit; it is undefined while nobody is
  // visited.
  customerId: ({ visited }) => visited?.CustomerID,
  keys: { day: 'today', month: 'MTD', refresh: 'getData' },
});
