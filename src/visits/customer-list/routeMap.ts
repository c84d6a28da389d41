/** The route list as a map: who is done, who still waits, and who could be visited on the way. */
import type { TemplateResult } from 'lit';
import { customerMap } from '../customers/customerMap.ts';
import { customerState } from '../customers/customerRow.ts';
import { looks } from '../customers/looks.ts';
import { actTexts } from '../customers/texts.ts';
import { mainKey, visitKey } from '../customers/visitKey.ts';
import type { CustomerListController } from './CustomerListController.ts';

export const routeMap = (screen: CustomerListController): TemplateResult =>
  customerMap(screen, {
    customers: screen.customerStore.rows,
    me: screen.currentLocation,
    looks,
    state: (customer) => customerState(screen, customer),
    main: screen.isPicker ? mainKey('SelectCustomer', screen.text(actTexts.choose)) : visitKey(screen),
    tap: screen.onCustomerListItemTap,
  });
