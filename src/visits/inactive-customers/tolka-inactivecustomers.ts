import { html, type TemplateResult } from 'lit';
import { screen } from '../../core/screens/screen.ts';
import type { InactiveCustomer } from '../../data/tables/customers.ts';
import { type IconName, icon } from '../../kit/icon.ts';
import { label } from '../../kit/label.ts';
import { list } from '../../kit/list.ts';
import { blank } from '../../kit/parts.ts';
import { marked } from '../../kit/search.ts';
import { initialsOf } from '../../ui/item-category/categories.ts';
import { customerMap } from '../customers/customerMap.ts';
import { listTexts } from '../customers/texts.ts';
import { InactiveCustomersController } from './InactiveCustomersController.ts';
import texts from './texts.ts';

type Screen = InactiveCustomersController;

const CUSTOMER = '3498db';
const OWN = 'c24242';

function inactiveCustomersView(screen: Screen): TemplateResult {
  const { currentLocation: me, customerStore, isList } = screen;
  if (!isList) {
    return customerMap(screen, {
      customers: customerStore.rows,
      me,
      ownColor: OWN,
      looks: () => ({ color: CUSTOMER }),
      tap: screen.onCustomerListItemTap,
    });
  }
  const key = (name: string, sign: IconName, text: string) =>
    html`<button class="btn" key=${name}>${icon(sign)}${text}</button>`;
  return html`<div class="body">
      ${list({
        store: customerStore,
        row: customerRow(screen),
        key: ({ CustomerID }) => CustomerID,
        tap: screen.onCustomerListItemTap,
        taphold: screen.showCustomerListItemTapHold,
        blank: blank('search', screen.text(listTexts.nobodyFound)),
      })}
    </div>
    <footer class="foot" ${label({ tap: screen.onInactiveCustomersLabelTap })}>
      <div class="acts">
        ${key('OrderBy', 'sort', screen.lan(screen.orders[screen.OrderID]!, 'OrderDesc'))}
        ${key('Print', 'print', screen.text('print'))}
      </div>
    </footer>`;
}

const customerRow =
  (screen: Screen) =>
  (customer: InactiveCustomer): TemplateResult => {
    const name = screen.lan(customer, 'CustomerDesc');
    // Arabic letters would join and no longer look like initials.
    const CustomerLogo = [...initialsOf(name)].join('\u200c');
    return html`<button class="row" key="customer">
    <b class="lead" aria-hidden="true">${CustomerLogo}</b>
    <span class="name">${marked(name, screen.typed)}</span>
    <span class="meta">${marked(customer.CustomerNumber, screen.typed)}</span>
  </button>`;
  };

declare global {
  interface Screens {
    'tolka-inactivecustomers': InactiveCustomersController;
  }
}

export default screen({
  type: 'inactivecustomers',
  controller: InactiveCustomersController,
  view: inactiveCustomersView,
  titlebar: {
    title: texts.title,
    option2: 'CustomerListButton',
    option3: 'titlebarSearch',
    icons: { CustomerListButton: 'pin' },
  },
});
