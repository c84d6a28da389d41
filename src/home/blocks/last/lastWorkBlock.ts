/**
 * When a customer was last visited, and his last documents, each of which opens with a tap. Who sells has such a block, and so have merchandisers,
 * with an indicator of their own.
 */
import { html, nothing, type TemplateResult } from 'lit';
import { type Text, texts } from '../../../base/translations.ts';
import { JourneyLevel } from '../../../core/menu/menuEntries.ts';
import { getCustomerDashboardValue, LAST_VISIT } from '../../../core/product/customerDashboard.ts';
import { type IconName, icon } from '../../../kit/icon.ts';
import { code } from '../../../kit/number.ts';
import type { HomeController } from '../../HomeController.ts';
import { type HomeBlock, homeBlock } from '../HomeBlock.ts';
import { canOpen, openLastVoucher } from './lastVoucher.ts';
import { type DocumentKind, type LastDocument, type LastWork, lastWork, MADE } from './lastWork.ts';

/**
 * Besides `visit` the keys are the kinds of document, as `view` looks up a title with
 * `words[one.kind]`: a new kind needs its entry here too.
 */
const words = texts({
  visit: ['Last visit', 'آخر زيارة', 'Dernière visite'],
  Invoice: ['Last invoice', 'آخر فاتورة', 'Dernière facture'],
  Order: ['Last order', 'آخر طلبية', 'Dernière commande'],
  Distribution: ['Last shop check', 'آخر فحص للمتجر', 'Dernier relevé'],
  Return: ['Last return', 'آخر مرتجع', 'Dernier retour'],
  Collection: ['Last collection', 'آخر تحصيل', 'Dernier encaissement'],
});

/**
 * A `Record` over the kinds, so that a kind added to `LAST_DOCUMENTS` does not compile until it
 * has an icon here.
 */
const ICONS: Record<DocumentKind, IconName> = {
  ...{ Invoice: 'invoice', Order: 'list', Distribution: 'shelf', Return: 'goodsBack', Collection: 'cash' },
};

interface Seen extends LastWork {
  /** Who visited him, where it was a colleague. */
  visitedBy?: string | undefined;
}

/**
 * With a `key` the row is a button that can be tapped; without one it is a plain paragraph. An
 * empty `meta` leaves no second line behind.
 */
function row(
  home: HomeController,
  picture: IconName,
  { date, key, meta, name }: { name: Text; date: string; meta?: unknown; key?: string | undefined },
): TemplateResult {
  const content = html`${icon(picture, 'lead')}<span class="name">${home.text(name)}</span>
    <span class="end">${home.utils.dayText(date)}</span>
    ${meta ? html`<span class="meta">${meta}</span>` : nothing}`;
  return key ? html`<button class="row" key=${key}>${content}</button>` : html`<p class="row">${content}</p>`;
}

/**
 * Shared by the four kinds that can open. The key is that of the `LastDocument`, such as
 * `lastInvoice`, so the tapped row is found again among the documents that were read. If it is not
 * among them, nothing happens.
 */
const open = (home: HomeController, { documents }: Seen, { key }: { key: string }): unknown => {
  const document = documents.find((one) => one.key === key);
  return document && openLastVoucher(home, document);
};

/**
 * `kpi` does two things: it is the indicator of the block, and its parameters choose which rows
 * are shown. Two blocks with different indicators can therefore show different rows of the same
 * customer.
 */
export const lastWorkBlock = ({ apps, kpi, name }: Pick<HomeBlock, 'apps' | 'name'> & { kpi: number }) =>
  homeBlock<Seen>({
    ...{ name, apps, kpi, levels: [JourneyLevel.Customer] },
    async read(home, tx) {
      const { core, tolka, visited } = home;
      // Whoever comes to a counter is the same customer there.
      if (!visited || tolka.isOwnerType(tolka.POS)) return undefined;
      const told = await getCustomerDashboardValue(tx, visited.CustomerID);
      const made = await tx.getData(MADE, visited.CustomerID);
      // Both sources are needed: for each kind `lastWork` keeps the newer document, and that of
      // this device where the dates are equal.
      const work = lastWork(told, made, tolka.getSmartKpiDetails(kpi)?.ParamJson);
      if (!work.visit && work.documents.length === 0) return undefined;
      // The user's own visit needs no name beside it. Without a visit this is false as well, but
      // `view` then draws no row that could use the name.
      const isOwn = work.visit?.ownerId === core.getIntSetting('ownerId', 0);
      return { ...work, visitedBy: isOwn ? undefined : home.lan(told, LAST_VISIT.userName) };
    },
    // A distribution is shown but does not open: `canOpen` finds no voucher for that kind, so its
    // row gets no key.
    view: (home, { documents, visit, visitedBy }) => html`<section>
      ${visit ? row(home, 'store', { name: words.visit, date: visit.date, meta: visitedBy }) : nothing}
      ${documents.map((one: LastDocument) => {
        const key = canOpen(one) ? one.key : undefined;
        return row(home, ICONS[one.kind], {
          name: words[one.kind],
          date: one.date,
          meta: code(one.number),
          key,
        });
      })}
    </section>`,
    keys: { lastInvoice: open, lastOrder: open, lastReturn: open, lastCollection: open },
  });
