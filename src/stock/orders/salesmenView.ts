/*
 * Draws the salesmen to choose from, above a foot with the refresh button. The rows come from
 * screen.salesmen, and taps go back to the handlers of the screen, so nothing is changed here.
 * When the list is empty, it says that nothing was found if something is typed, and otherwise
 * shows the sign, title and hint of the screen.
 */
import { html, nothing, type TemplateResult } from 'lit';
import { toDMYString } from '../../base/dates.ts';
import { icon } from '../../kit/icon.ts';
import { label } from '../../kit/label.ts';
import { list } from '../../kit/list.ts';
import { blank } from '../../kit/parts.ts';
import { marked } from '../../kit/search.ts';
import type { OrderOwner } from './orderRows.ts';
import type { SalesmenController } from './SalesmenController.ts';
import texts from './texts.ts';

export function salesmenView(screen: SalesmenController): TemplateResult {
  const [sign, title, hint] = screen.nothing;
  // OwnerID and SRNumber together make the key, so two orders of one salesman stay two rows.
  return html`<div class="body">${list({
    store: screen.salesmen,
    key: ({ OwnerID, SRNumber }) => `${OwnerID} ${SRNumber}`,
    row: (owner) => ownerRow(screen, owner),
    tap: screen.onSalesmanListTap,
    blank: screen.typed
      ? blank('search', screen.text('nothingFound'))
      : blank(sign, screen.text(title), screen.text(hint)),
  })}</div>
  <footer class="foot" ${label({ tap: screen.onFootTap })}>
    <div class="acts"><button class="btn" key="Refresh">${icon('sync')}${screen.text(texts.refresh)}</button></div>
  </footer>`;
}

/** With the order, where one has come back. */
function ownerRow(screen: SalesmenController, owner: OrderOwner): TemplateResult {
  const { AutoSRLoadDate, LockUnload, OwnerNumber, SRNumber } = owner;
  // The number of the order takes the place of his own where there is one. Empty parts are dropped
  // before joining, so no dot is left over.
  return html`<button class="row" key="salesman">
    ${icon('user', 'lead')}
    <span class="name">${marked(screen.lan(owner, 'OwnerDesc'), screen.typed)}</span>
    <span class="meta"><span>${[SRNumber ?? OwnerNumber, toDMYString(AutoSRLoadDate)].filter(Boolean).join(' · ')}</span>
      ${LockUnload ? html`<span class="state warn">${icon('lock')}${screen.text(texts.isUnloading)}</span>` : nothing}</span>
  </button>`;
}
