import type { Transaction } from '../../data/database/Transaction.ts';
import { sql } from '../../data/sql.ts';
import type {
  Country,
  CustomerCategory,
  IdentificationSchema,
  PreparedCustomer,
} from '../../data/tables/customerChanges.ts';
import type { Geo, PaymentMethod, PaymentTerm } from '../../data/tables/customers.ts';
import type { Restriction } from '../../data/tables/notes.ts';
import type { PriceClass } from '../../data/tables/prices.ts';
import type { Route } from '../../data/tables/route.ts';

/** Records that the company has prepared for customers to come, by their class. */
const PREPARED = sql<PreparedCustomer>`SELECT * FROM bfrdCustomerNew ORDER BY ClassID, Id`;
export const preparedCustomers = (tx: Transaction) => tx.getData(PREPARED);

const AREAS = sql<Geo>`SELECT * FROM bfrdGeo ORDER BY GeoLevelNo, Id`;
export const allAreas = (tx: Transaction) => tx.getData(AREAS);

// What there is to choose from ----------------------------------------------------------------------------------------

/** A route with the next day on which it is driven. */
export type NextRoute = Omit<Route, 'CustomerID' | 'CustomerSequence'>;

const CLASSES = sql<PriceClass>`SELECT * FROM bfrdPriceClass ORDER BY ClassID`;
const ROUTES = sql<NextRoute, [today: number]>`
  SELECT RouteID, min(RouteDate) AS RouteDate, RouteDescLan1, RouteDescLan2, RouteDescLan3, RouteDescLan4
  FROM bfrdRoute WHERE RouteDate >= ? GROUP BY RouteID ORDER BY 2`;
const METHODS = sql<PaymentMethod>`SELECT * FROM bfrdPaymentMethod ORDER BY PaymentMethodID`;
const TERMS = sql<PaymentTerm>`SELECT * FROM bfrdPaymentTerm ORDER BY PaymentTermID`;
const CATEGORIES = sql<CustomerCategory>`SELECT * FROM bfrdCustomerCategory ORDER BY Id`;
const COUNTRIES = sql<Country>`SELECT * FROM bfrdCountry ORDER BY Id`;
const SCHEMAS = sql<IdentificationSchema>`SELECT * FROM bfrdIdentificationSchema ORDER BY Id`;
const RESTRICTIONS = sql<Restriction>`SELECT * FROM bfrdRestriction ORDER BY Id`;

export const readChoices = async (tx: Transaction, today: number) => ({
  classes: await tx.getData(CLASSES),
  routes: await tx.getData(ROUTES, today),
  paymentMethods: await tx.getData(METHODS),
  paymentTerms: await tx.getData(TERMS),
  categories: await tx.getData(CATEGORIES),
  countries: await tx.getData(COUNTRIES),
  identifications: await tx.getData(SCHEMAS),
  restrictions: await tx.getData(RESTRICTIONS),
});
export type Choices = Awaited<ReturnType<typeof readChoices>>;
