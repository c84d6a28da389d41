/*
 * Draws the promotions with lit templates, for narrow and for wide screens. The first view shows
 * either the list or one card with buttons to step through the store; the desktop view shows the
 * list with the card below it. Both share the same list and card functions, which keep no state:
 * what to draw and the tap handlers come from the controller passed as `screen`. Taps are told
 * apart by the `key` on each button.
 */
import { html, nothing, type TemplateResult } from 'lit';
import { toDMYString } from '../../base/dates.ts';
import type { PromotionRow } from '../../data/tables/promotions.ts';
import { icon } from '../../kit/icon.ts';
import { label } from '../../kit/label.ts';
import { list } from '../../kit/list.ts';
import { code } from '../../kit/number.ts';
import { blank, fact, initials } from '../../kit/parts.ts';
import { marked } from '../../kit/search.ts';
import type { InvoicePromotionController } from './InvoicePromotionController.ts';
import texts from './texts.ts';

type Screen = InvoicePromotionController;

export function invoicePromotionView(screen: Screen): TemplateResult {
  const { current, isList, place, promotionStore } = screen;
  if (isList) {
    return html`<div class="body">${promotionList(screen)}</div>
      <footer class="foot" ${label({ tap: screen.onInvoicePromotionHeaderTap })}>
        <button class="btn" key="ListVeiw">${icon('gift')}${screen.text(texts.cards)}</button>
      </footer>`;
  }
  // The name serves three times: as the key of the tap, as the entry in `texts` and as the icon,
  // so all three must know it.
  const step = (name: 'previous' | 'next', isLast: boolean) =>
    html`<button class="btn" key=${name} aria-label=${screen.text(texts[name])} ?disabled=${isLast}>${icon(name)}</button>`;
  // `place` counts from 0: with 5 promotions, place 0 reads "1 / 5" and disables previous, and
  // place 4 reads "5 / 5" and disables next. In an empty store both are disabled.
  return html`<div class="body" ${label({ turn: screen.turn })}>${current ? card(screen, current) : nothing}</div>
    <footer class="foot" ${label({ tap: screen.onInvoicePromotionHeaderTap })}>
      <div class="acts">
        ${step('previous', place <= 0)}
        <button class="btn" key="ListVeiw">
          <span>${screen.text(texts.list)}<small>${code(`${place + 1} / ${promotionStore.count}`)}</small></span>
        </button>
        ${step('next', place >= promotionStore.count - 1)}
      </div>
    </footer>`;
}

export const invoicePromotionDesktopView = (screen: Screen): TemplateResult => html`
  <div class="body">${promotionList(screen)}</div>
  <footer class="foot" ${label({ tap: screen.onInvoicePromotionHeaderTap })}>
    <div class="pack">${screen.current ? card(screen, screen.current) : nothing}</div>
    <div class="acts"><button class="btn main" key="Exit">${screen.text(texts.exit)}</button></div>
  </footer>`;

function promotionList(screen: Screen): TemplateResult {
  const row = (promotion: PromotionRow) => {
    const name = screen.lan(promotion, 'ProDesc');
    const obstacle = screen.obstacleOf(promotion);
    // Compares by identity, so `current` has to be the very row object of the store, not a copy of
    // it.
    const isOn = screen.core.deviceType === 'Desktop' && promotion === screen.current;
    return html`<button class="row ${obstacle ? 'past' : ''} ${isOn ? 'on' : ''}" key="PromotionDetails">
      <span class="lead" aria-hidden="true">${initials(name)}</span>
      <span class="name">${marked(name, screen.searchtext)}</span>
      <span class="meta">
        <span>${screen.text(texts.until)} ${toDMYString(promotion.ProActiveToDate)}</span>
        ${obstacle ? html`<span class="state">${screen.text(obstacle)}</span>` : nothing}
      </span>
    </button>`;
  };
  return html`${list({
    store: screen.promotionStore,
    row,
    key: ({ ProID }) => ProID,
    tap: screen.onPromotionListTap,
    name: (promotion) => screen.lan(promotion, 'ProDesc'),
    blank: blank('search', screen.text(texts.nothingFound)),
  })}`;
}

function card(screen: Screen, promotion: PromotionRow): TemplateResult {
  const name = screen.lan(promotion, 'ProDesc');
  const about = screen.lan(promotion, 'ProFullDesc');
  const obstacle = screen.obstacleOf(promotion);
  const limit = promotion.ProApplyExecutionLimit ? promotion.ProExecutionLimitPerCustomer : 0;
  // Cash and credit count only when invoices are on as well; orders and returns stand alone. With
  // invoice, cash and orders set but not credit, this gives "cash sales" and "orders". Unset flags
  // are dropped by the empty array.
  const occasions = [
    promotion.ProApplyInInvoice && promotion.ProApplyInCashInvoice && texts.cash,
    promotion.ProApplyInInvoice && promotion.ProApplyInCreditInvoice && texts.credit,
    promotion.ProApplyInOrder && texts.orders,
    promotion.ProApplyInReturn && texts.returns,
  ].flatMap((occasion) => (occasion ? screen.text(occasion) : []));
  const facts = [
    [texts.from, toDMYString(promotion.ProActiveFromDate)],
    [texts.until, toDMYString(promotion.ProActiveToDate)],
    [texts.appliesTo, screen.utils.series(occasions)],
    [texts.times, limit && screen.text(texts.timesCount, limit)],
  ] as const;
  return html`<article class="pack">
    ${icon('gift')}
    <h2 class="title">${name}</h2>
    ${obstacle ? html`<span class="state warn">${icon('warn')}${screen.text(obstacle)}</span>` : nothing}
    ${about && about !== name ? html`<p>${about}</p>` : nothing}
    <dl class="facts fields">
      ${facts.map(([title, value]) => fact(screen.text(title), value))}
    </dl>
  </article>`;
}
