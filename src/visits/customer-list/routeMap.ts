/** The route list as a map: who is done, who still waits, and who could be visited on the way. */
import type { TemplateResult } from 'lit';
import type { GeoPoint } from '../../base/geoPoint.ts';
import { customerMap } from '../customers/customerMap.ts';
import { customerState } from '../customers/customerRow.ts';
import { looks } from '../customers/looks.ts';
import { comparisons } from '../customers/orders.ts';
import type { ListedCustomer } from '../customers/queries.ts';
import { actTexts } from '../customers/texts.ts';
import { mainKey, visitKey } from '../customers/visitKey.ts';
import { placeOf } from '../position/PlaceChoice.ts';
import type { CustomerListController } from './CustomerListController.ts';

/** The places of today's route, as they follow each other. */
const stillToVisit = (customers: readonly ListedCustomer[]): GeoPoint[] =>
  customers
    .filter(({ InTodayRoute, IsVisited }) => InTodayRoute && !IsVisited)
    .toSorted(comparisons.visitSequence)
    .flatMap((customer) => placeOf(customer) ?? []);

export const routeMap = (screen: CustomerListController): TemplateResult =>
  customerMap(screen, {
    customers: screen.customerStore.rows,
    me: screen.currentLocation,
    order: stillToVisit(screen.customerStore.rows),
    looks,
    state: (customer) => customerState(screen, customer),
    main: screen.isPicker ? mainKey('SelectCustomer', screen.text(actTexts.choose)) : visitKey(screen),
    tap: screen.onCustomerListItemTap,
  });
