/** A customer's record as it is written: for the company, and in what the device works with until the next download. */
import type { App } from '../../app.ts';
import { dayNumber } from '../../base/dates.ts';
import { plainDigits } from '../../base/fold.ts';
import type { GeoPoint } from '../../base/geoPoint.ts';
import { emptyDashboard } from '../../core/product/customerDashboard.ts';
import type { Transaction } from '../../data/database/Transaction.ts';
import { bfruCustomerNew } from '../../data/tables/customerChanges.ts';
import { customerMaster } from '../../data/tables/customerMaster.ts';
import type { Customer } from '../../data/tables/customers.ts';
import { isNumeric } from '../../data/tables/table.ts';
import type { Approvals } from '../../ui/access-card/Approvals.ts';
import { type CustomerRecord, changedRecord, newCustomer, routeOf } from '../customer/newCustomers.ts';
import { getCustomer } from '../customer/queries.ts';
import { insertPosition } from '../position/customerPosition.ts';
import { type CustomerValues, isEmpty } from './customerFields.ts';
import type { NextRoute } from './queries.ts';

interface CustomerSave {
  /** The record as the form holds it. */
  values: CustomerValues;
  /** Where he is now, and where he was known to be. */
  place: GeoPoint | undefined;
  oldPlace: GeoPoint | undefined;
  /** The route of a new customer, where one was chosen. */
  route: NextRoute | undefined;
  approvals: Approvals;
  isNewCustomer: boolean;
  whenSaved?: (tx: Transaction) => void;
}

/** Saves a record. Answers the customer as he is stored; nothing when the record was refused, which the user knows. */
export function saveCustomer(app: App, changes: CustomerSave): Promise<Customer | undefined> {
  const { approvals, isNewCustomer, oldPlace, place, route, values, whenSaved } = changes;
  const { action, core, tolka } = app;
  const { latitude: Latitude = null, longitude: Longitude = null } = place ?? {};
  const record = { ...typedRecord(values), Latitude, Longitude };
  const { CustomerID } = record;

  return tolka.saveDocument<Customer>(async (tx, save) => {
    const known = isNewCustomer ? undefined : await getCustomer(tx, CustomerID);
    const customer = known ? { ...known, ...record } : newCustomer(record, values);
    const given = route
      ? { RouteID: route.RouteID, _RouteDate: route.RouteDate }
      : await routeOf(tx, CustomerID);
    await tx.deleteData({ bfruCustomerNew: { CustomerID } });
    await save.insertData({ bfruCustomerNew: [changedRecord(customer, given, save.date)] });
    await insertPosition(tx, CustomerID, place ?? { latitude: 0, longitude: 0 }, { date: save.date });

    if (isNewCustomer) {
      // Two customers in one record would be one to the company.
      const taken = await tx.executeSql('DELETE FROM bfrdCustomerNew WHERE CustomerID = ?', [CustomerID]);
      if (taken === 0) save.refuse('noNewCustomer');
      customer.InTodayRoute = route?.RouteDate === dayNumber(core.getDate()) ? 1 : 0;
      await tx.insertData({ bfrdCustomer: [customer], bfrdDashboard: emptyDashboard(CustomerID) });
      if (route) await tx.insertData({ bfrdRoute: [{ ...route, CustomerID, CustomerSequence: 0 }] });
    } else {
      await tx.updateData({ bfrdCustomer: [{ pk: { CustomerID }, dt: { ...record } }] });
      await save.demand(action.onEditCustomerInfo(tx, CustomerID, save.date));
      if (Latitude !== (oldPlace?.latitude ?? null) || Longitude !== (oldPlace?.longitude ?? null)) {
        const from = [oldPlace?.latitude ?? null, oldPlace?.longitude ?? null] as const;
        const { code } = approvals;
        await save.demand(
          action.onEditCustomerLocation(tx, code, CustomerID, ...from, Latitude, Longitude, save.date),
        );
      }
    }
    await approvals.save(tx);
    whenSaved?.(tx);
    return customer;
  });
}

/** What was typed, in the form of its column. Numbers that are missing count as 0 where there has to be one. */
function typedRecord(values: CustomerValues): CustomerRecord {
  const columns = Object.keys(customerMaster) as (keyof CustomerRecord)[];
  return Object.fromEntries(
    columns.map((name) => {
      const { ColumnType, nullable } = bfruCustomerNew.columns[name];
      const value = values[name];
      if (isEmpty(value)) return [name, nullable ? null : isNumeric(ColumnType) ? 0 : ''];
      if (!isNumeric(ColumnType)) return [name, String(value).trim()];
      const number = Number(plainDigits(String(value)));
      // What is no number is refused with its name.
      return [name, Number.isNaN(number) ? value : number];
    }),
  ) as unknown as CustomerRecord;
}
