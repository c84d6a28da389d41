/**
 * What the company has seen in its figures: an exception has it, and the task that was given for it has the same.
 *
 *   const figures = readFigures(exception, exception.ExceptionParameterExtraInfoJson);
 *   html`<div class="body">${figuresView(screen, figures)}</div>`
 */
import { html, nothing, type TemplateResult } from 'lit';
import { readObject } from '../base/encodings.ts';
import { texts } from '../base/translations.ts';
import type { AboutSomebody } from '../core/product/exceptions.ts';
import type { ScreenController } from '../core/screens/ScreenController.ts';
import { exact, round, toFloat } from '../core/utils/numbers.ts';
import { asRows } from '../data/sync/asRows.ts';
import { decimal, inLanguages, int, type Row, type Table } from '../data/tables/table.ts';
import { list } from '../kit/list.ts';
import { num } from '../kit/number.ts';
import { cells, initials, scale } from '../kit/parts.ts';

/** The values of `ExceptionTemplateID`: what a rule looks at. */
const LooksAt = { target: 3, customer: [4, 5], nothing: 6 } as const;

/**
 * The columns by which loose JSON is read as rows. Items and customers share them, so either id
 * may be null, and the id tells which of the two a row is about.
 */
const returned = {
  CustomerID: int.null,
  ...inLanguages('CustomerDesc'),
  ItemID: int.null,
  ...inLanguages('ItemName'),
  MTDSales: decimal,
  MTDReturn: decimal,
};
/** What was sold of an item or to a customer this month, and what came back. */
interface Returned extends Row<Table<typeof returned>> {
  /** Of what was sold, in percent. Where nothing was sold there is none. */
  percent: number | undefined;
}

export interface ExceptionFigures {
  /** Of the sales target, in percent. */
  achieved?: number | undefined;
  /** Of the customer whom it is about. */
  own?: Returned | undefined;
  /** One by one: items, or other customers. */
  each: readonly Returned[];
}

/**
 * Takes a fraction, not a percentage: 0.876 becomes 88 and 1.145 becomes 115. The product passes
 * through exact before it is rounded, since binary floating point can leave it just beside the
 * half that decides.
 */
const whole = (share: number): number => round(exact(100 * share), 0);

/**
 * The test for sales above zero guards the division: sales of 0 with returns of 20 would give
 * Infinity. Negative sales have no percentage either.
 */
const readReturned = (rows: unknown): Returned[] =>
  asRows({ columns: returned }, rows, []).map((row) => ({
    ...row,
    percent: row.MTDSales > 0 ? whole(row.MTDReturn / row.MTDSales) : undefined,
  }));

/**
 * The template decides what is read at all. Target and nothing return early with an empty list;
 * any other template, null included, gets the rows of List, and only the customer templates 4 and
 * 5 go on to single out one customer.
 */
export function readFigures(
  about: Pick<AboutSomebody, 'TargetCustomerID'> & { ExceptionTemplateID: number | null },
  json: string | null,
): ExceptionFigures {
  const { ExceptionTemplateID: template, TargetCustomerID } = about;
  const told = readObject(json);
  // Returns before List is looked at, so rows that come with this template are not shown.
  if (template === LooksAt.nothing) return { each: [] };
  if (template === LooksAt.target) {
    const { SalesTargetAchievementPerc: share } = told;
    // The loose comparison catches both null and a missing property. A share of 0 is a real result
    // and stays 0 percent.
    return { achieved: share == null ? undefined : whole(toFloat(share as number)), each: [] };
  }
  const each = readReturned(told.List);
  // Items end here with all their rows, and so does a customer template without a target customer,
  // as there is nobody to single out.
  if (!TargetCustomerID || !LooksAt.customer.some((one) => one === template)) return { each };
  const inList = each.find(({ CustomerID }) => CustomerID === TargetCustomerID);
  // A figure of 0 counts as his own; only null or missing ones make the row in the list stand in
  // for them.
  const hasOwn = told.MTDSales != null || told.MTDReturn != null;
  // His own figures win over his row in the list.
  const own = hasOwn ? readReturned([told])[0] : inList;
  // His row leaves the list even when his own figures were used, so he is not shown twice: with
  // 200 and 50 in both places, own is 25 and only the other customer remains. Rows are compared by
  // identity, so a second row with his id would stay.
  return { own, each: each.filter((row) => row !== inList) };
}

// How they look --------------------------------------------------------------------------------------------------------

const words = texts({
  achieved: ['Of the sales target', 'من هدف المبيعات', "De l'objectif de vente"],
  returned: ['Returned this month', 'المرتجع هذا الشهر', 'Rendu ce mois-ci'],
  others: ['Other customers', 'عملاء آخرون', 'Autres clients'],
  sold: ['Sold', 'المبيعات', 'Vendu'],
  back: ['Returned', 'المرتجعات', 'Rendu'],
  nothingSold: ['Nothing sold', 'لا مبيعات', 'Rien vendu'],
});

export function figuresView(
  screen: ScreenController,
  { achieved, each, own }: ExceptionFigures,
): TemplateResult {
  // Compared with undefined, because a target achieved by 0 percent still has to be shown. The
  // heading of the list depends on own: beside a customer's own figures the rows are the other
  // customers.
  return html`${achieved === undefined ? nothing : achievedView(screen, achieved)}
    ${own ? ownView(screen, own) : nothing}
    ${each.length > 0 ? html`<h2 class="head">${screen.text(own ? words.others : words.returned)}</h2>${eachView(screen, each)}` : nothing}`;
}

const achievedView = (screen: ScreenController, achieved: number): TemplateResult => {
  const name = screen.text(words.achieved);
  return html`<div class="pack">
    <div class="figure hero"><span>${name}</span>${num(achieved, '%')}</div>${scale(name, achieved)}
  </div>`;
};

/**
 * Without sales there is no percentage, so the large figure falls back to the amount returned.
 */
const ownView = (screen: ScreenController, own: Returned): TemplateResult =>
  html`<div class="pack">
    <div class="figure hero"><span>${screen.text(words.returned)}</span>${
      own.percent === undefined ? screen.utils.money(own.MTDReturn) : num(own.percent, '%')
    }</div>
    ${soldAndBack(screen, own)}
  </div>`;

const eachView = (screen: ScreenController, rows: readonly Returned[]): unknown =>
  list({
    rows,
    row(one) {
      // An item id of null or 0 means that the row is about a customer, and his name is taken
      // instead.
      const name = screen.lan(one, one.ItemID ? 'ItemName' : 'CustomerDesc');
      return html`<div class="row">
        <span class="lead" aria-hidden="true">${initials(name)}</span>
        <span class="name">${name}</span>
        <span class="end">${one.percent === undefined ? screen.text(words.nothingSold) : num(one.percent, '%')}</span>
        ${soldAndBack(screen, one)}
      </div>`;
    },
  });

const soldAndBack = (screen: ScreenController, { MTDReturn, MTDSales }: Returned): TemplateResult =>
  cells([
    [screen.text(words.sold), screen.utils.money(MTDSales)],
    [screen.text(words.back), screen.utils.money(MTDReturn)],
  ]);
