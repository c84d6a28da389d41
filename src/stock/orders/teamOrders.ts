/** The screens from which an order is chosen, alike but for their kind. */
import { html, type TemplateResult } from 'lit';
import { toDMYString } from '../../base/dates.ts';
import { type ScreenDefinition, screen } from '../../core/screens/screen.ts';
import { icon } from '../../kit/icon.ts';
import { label } from '../../kit/label.ts';
import { list } from '../../kit/list.ts';
import { blank } from '../../kit/parts.ts';
import { marked } from '../../kit/search.ts';
import { type OrderKindName, orderKinds } from './orderKinds.ts';
import type { OrderOwner } from './orderRows.ts';
import { TeamOrdersController } from './TeamOrdersController.ts';
import texts from './texts.ts';

export const teamOrders = (kindName: OrderKindName): ScreenDefinition =>
  screen({
    type: kindName,
    controller: class extends TeamOrdersController {
      readonly kindName = kindName;
    },
    view: teamOrdersView,
    titlebar: { title: orderKinds[kindName].title, option2: 'titlebarSearch' },
  });

function teamOrdersView(orders: TeamOrdersController): TemplateResult {
  const [sign, title, hint] = orders.kind.nothing;
  return html`<div class="body">${list({
    store: orders.salesmen,
    key: ({ OwnerID, SRNumber }) => `${OwnerID} ${SRNumber}`,
    row: (owner) => ownerRow(orders, owner),
    tap: orders.onSalesmanListTap,
    blank: orders.typed
      ? blank('search', orders.text('nothingFound'))
      : blank(sign, orders.text(title), orders.text(hint)),
  })}</div>
  <footer class="foot" ${label({ tap: orders.onFootTap })}>
    <div class="acts"><button class="btn" key="Refresh">${icon('sync')}${orders.text(texts.refresh)}</button></div>
  </footer>`;
}

function ownerRow(orders: TeamOrdersController, owner: OrderOwner): TemplateResult {
  const { AutoSRLoadDate, LockUnload, OwnerNumber, SRNumber } = owner;
  const date = AutoSRLoadDate ? toDMYString(AutoSRLoadDate) : '';
  return html`<button class="row" key="salesman">
    ${icon('user', 'lead')}
    <span class="name">${marked(orders.lan(owner, 'OwnerDesc'), orders.typed)}</span>
    <span class="meta"><span>${[SRNumber ?? OwnerNumber, date].filter(Boolean).join(' · ')}</span>
      ${LockUnload ? html`<span class="state warn">${icon('lock')}${orders.text(texts.isUnloading)}</span>` : ''}</span>
  </button>`;
}
