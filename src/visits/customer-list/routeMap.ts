/** The route list as a map: who is done, who still waits, and who could be visited on the way. */
import type { TemplateResult } from 'lit';
import { customerMap } from '../customers/customerMap.ts';
import { customerState } from '../customers/customerRow.ts';
import type { ListedCustomer } from '../customers/queries.ts';
import { actTexts } from '../customers/texts.ts';
import { mainKey, visitKey } from '../customers/visitKey.ts';
import type { CustomerListController } from './CustomerListController.ts';

/** Of a customer: on today's route or beside it, still to be visited or done. */
const COLORS = [
  ['CACCCC', '7da7d9'],
  ['FB5240', '8bc34a'],
] as const;

/** The colour alone would not tell everybody who is done. */
const looks = ({ CustomerSequence, InTodayRoute, IsVisited }: ListedCustomer) => ({
  color: COLORS[InTodayRoute][IsVisited],
  text: IsVisited ? '✓' : InTodayRoute ? CustomerSequence : undefined,
});

export const routeMap = (screen: CustomerListController): TemplateResult =>
  customerMap(screen, {
    customers: screen.customerStore.rows,
    me: screen.currentLocation,
    looks,
    state: (customer) => customerState(screen, customer),
    main: screen.isPicker ? mainKey('SelectCustomer', screen.text(actTexts.choose)) : visitKey(screen),
    tap: screen.onCustomerListItemTap,
  });
