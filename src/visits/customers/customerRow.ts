/** A customer in a list: who he is, how far away, and the one thing to know about him today. */
import { html, nothing, type TemplateResult } from 'lit';
import type { ScreenController } from '../../core/screens/ScreenController.ts';
import { toInt } from '../../core/utils/numbers.ts';
import { type IconName, icon } from '../../kit/icon.ts';
import { marked } from '../../kit/search.ts';
import { distance } from './distance.ts';
import { hasDelivery, hasTask } from './filters.ts';
import type { ListedCustomer } from './queries.ts';
import { stateTexts } from './texts.ts';

export interface CustomerRowOptions {
  /** On whom the keys of the screen act. */
  current?: ListedCustomer | undefined;
  /** What the list is searched for. */
  typed?: string;
  /** In place of what there is to know of him today. */
  state?: (customer: ListedCustomer) => unknown;
}

/** What is the same for all rows is found once. */
export function customerRow(screen: ScreenController, options: CustomerRowOptions = {}) {
  const today = toInt(screen.now());
  const { current, typed = '', state = (customer) => customerState(screen, customer, today) } = options;
  return (customer: ListedCustomer): TemplateResult => {
    const { CustomerNumber, CustomerSequence, Distance, InTodayRoute, IsVisited } = customer;
    const isCurrent = customer === current;
    const area = screen.lan(customer, 'GeoDesc');
    return html`<button class="row ${isCurrent ? 'on' : ''} ${IsVisited ? 'past' : ''}" key="customer"
      aria-current=${isCurrent || nothing}>
      <b class="lead">${InTodayRoute ? CustomerSequence : nothing}</b>
      <span class="name">${marked(screen.lan(customer, 'CustomerDesc'), typed)}</span>
      <span class="end">${Distance === null ? nothing : distance(screen.app, Distance)}</span>
      <span class="meta">
        <span>${marked(CustomerNumber, typed)}${area ? html` · ${marked(area, typed)}` : nothing}</span>
        ${state(customer)}
      </span>
    </button>`;
  };
}

export function customerState(
  screen: ScreenController,
  customer: ListedCustomer,
  today = toInt(screen.now()),
): TemplateResult | typeof nothing {
  const show = (name: IconName, text: string, className = '') =>
    html`<span class="state ${className}">${icon(name)}${text}</span>`;
  if (customer.IsVisited) return show('check', visited(screen, customer, today));
  if (hasDelivery(customer)) return show('box', screen.text(stateTexts.deliveryWaiting), 'warn');
  if (customer.PendingReturnRequestCount > 0)
    return show('box', screen.text(stateTexts.returnWaiting), 'warn');
  return hasTask(customer, today) ? show('list', screen.text(stateTexts.taskToday), 'warn') : nothing;
}

/** With the time of the visit, when it is known to have been today. */
function visited(screen: ScreenController, { _LastVisitDate: time }: ListedCustomer, today: number): string {
  if (!time || toInt(time.slice(0, 8)) !== today) return screen.text(stateTexts.visited);
  return screen.text(stateTexts.visitedAt, screen.utils.toLocalizationString(time, true));
}
