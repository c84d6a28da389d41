/** How much the visited customer may still buy on credit, and what he should have paid by now. */
import { html, nothing, type TemplateResult } from 'lit';
import { diffDays, toTolkaDate, toTolkaString } from '../../../base/dates.ts';
import { texts } from '../../../base/translations.ts';
import { JourneyLevel } from '../../../core/menu/menuEntries.ts';
import { sql } from '../../../data/sql.ts';
import { LEFT_TO_PAY } from '../../../data/tables/customers.ts';
import { icon } from '../../../kit/icon.ts';
import { fact, scale } from '../../../kit/parts.ts';
import { type Credit, creditOf, ordersOnCredit } from '../../../ui/figures/credit.ts';
import type { HomeController } from '../../HomeController.ts';
import { homeBlock, SALES } from '../HomeBlock.ts';

const words = texts({
  left: ['Credit left', 'الائتمان المتبقي', 'Crédit restant'],
  exceeded: ['Over the credit limit', 'تجاوز حد الائتمان', 'Au-delà du plafond'],
  used: ['Credit used', 'الائتمان المستخدم', 'Crédit utilisé'],
  owes: ['Owes', 'عليه', 'Doit'],
  of: ['of', 'من', 'sur'],
  owesNothing: ['Owes nothing', 'لا ديون عليه', 'Ne doit rien'],
  orders: ['Open orders', 'طلبيات مفتوحة', 'Commandes ouvertes'],
  invoices: ['Open invoices', 'الفواتير المستحقة', 'Factures ouvertes'],
  overdue: ['Overdue', 'متأخر السداد', 'En retard'],
  sinceToday: ['since today', 'منذ اليوم', "depuis aujourd'hui"],
  since: [
    '{0|for 1 day|for # days}',
    '{0|منذ يوم|منذ يومين|منذ # أيام|منذ # يومًا|منذ # يوم}',
    '{0|depuis 1 jour|depuis # jours}',
  ],
});

interface Account {
  /** With the orders that count against it. */
  credit: Credit;
  owed: number;
  /** The open orders among them. */
  orders: number;
  invoices: number;
  /** How long the oldest invoice has been overdue. */
  overdueDays: number;
}

interface Owed {
  invoices: number;
  owed: number;
  overdue: number;
  oldest: string | null;
}

const OWED = sql<Owed, [customerId: number, now: string]>`
  SELECT COUNT(*) AS invoices, TOTAL(Rest) AS owed, TOTAL(Rest) FILTER (WHERE InvoiceDueDate < ?2) AS overdue, MIN(InvoiceDueDate) AS oldest
  FROM (SELECT ${LEFT_TO_PAY} AS Rest, InvoiceDueDate FROM bfrdInvoiceAging WHERE CustomerID = ?1) WHERE Rest > 0`;

export default homeBlock<Account>({
  name: 'account',
  apps: [...SALES, 'KySupervisor'],
  levels: [JourneyLevel.Customer],
  async read(home, tx) {
    const { tolka, utils, visited } = home;
    // Whoever comes to a counter is the same customer there.
    if (!visited || tolka.isOwnerType(tolka.POS)) return undefined;
    const now = home.now();
    const of = (await tx.getRecord(OWED, visited.CustomerID, toTolkaString(now)))!;
    const [owed, orders] = [utils.toMoney(of.owed), ordersOnCredit(home, visited)];
    return {
      credit: creditOf({
        limit: visited.CustomerCreditLimit,
        owed: owed + orders,
        overdue: utils.toMoney(of.overdue),
      }),
      owed,
      orders,
      invoices: of.invoices,
      overdueDays: of.oldest ? diffDays(now, toTolkaDate(of.oldest)!) : 0,
    };
  },
  view: (home, account) => html`<section>
    ${creditView(home, account)}
    ${account.invoices > 0 ? invoicesRow(home, account) : nothing}
  </section>`,
  keys: { ShowOutstandingInvoices: ({ core }) => core.addPanel('sales-outstandinginvoice') },
});

/** Who has no credit leads with what he owes all the same, such as an invoice that he was to pay in cash. */
function creditView(home: HomeController, { credit, orders, owed }: Account): TemplateResult {
  const { utils } = home;
  const { left, limit, owedPercent } = credit;
  if (limit === 0 && owed === 0)
    return html`<p class="row">${icon('money', 'lead')}<span class="name">${home.text(words.owesNothing)}</span></p>`;
  const [name, value] =
    limit === 0 ? [words.owes, owed] : left < 0 ? [words.exceeded, -left] : [words.left, left];
  return html`<div class="pack">
    <div class="figure hero"><span>${home.text(name)}</span>${utils.money(value)}</div>
    ${
      limit > 0
        ? html`<div>
            ${scale(home.text(words.used), owedPercent)}
            <div class="sum quiet">
              <span>${home.text(words.owes)} ${utils.moneyText(owed)}</span>
              <span>${home.text(words.of)} ${utils.money(limit)}</span>
            </div>
          </div>`
        : nothing
    }
    ${
      orders > 0
        ? html`<dl class="facts">${fact(home.text(words.orders), utils.money(orders))}</dl>`
        : nothing
    }
  </div>`;
}

function invoicesRow(home: HomeController, { credit: { overdue }, invoices, overdueDays }: Account) {
  const since = overdueDays > 0 ? home.text(words.since, overdueDays) : home.text(words.sinceToday);
  return html`<button class="row" key="ShowOutstandingInvoices">
    ${icon('due', 'lead')}
    <span class="name">${home.text(overdue > 0 ? words.overdue : words.invoices)}</span>
    <b class="end">${overdue > 0 ? home.utils.money(overdue) : invoices}</b>
    ${overdue > 0 ? html`<span class="meta"><span class="state warn">${icon('warn')}${since}</span></span>` : nothing}
  </button>`;
}
