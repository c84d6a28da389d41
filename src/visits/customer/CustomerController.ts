/** Customers and their visits, for the whole app. */
import type { App } from '../../app.ts';
import type { Transaction } from '../../data/database/types.ts';
import type { Customer } from '../../data/tables/customers.ts';
import { getCustomer } from './queries.ts';

/** A customer about to be visited, with how it came to that. */
export interface VisitedCustomer extends Customer {
  /** The access card that authorised the visit, if one was needed. */
  acCode?: string | null;
  isBarcode?: boolean;
  isNew?: boolean;
}

export class CustomerController {
  #app: App;

  constructor(app: App) {
    this.#app = app;
  }

  getCustomer(tx: Transaction, customerId: number): Promise<Customer | undefined> {
    return getCustomer(tx, customerId);
  }

  /** The survey groups that must be answered before any activity at the customer. */
  async getCustomerPreActivitySurveyGroupData(_tx: Transaction, _customerId: number): Promise<object[]> {
    return [];
  }

  /** Opens the visit; true once it is open. */
  async visitCustomer(customer: VisitedCustomer): Promise<boolean | undefined> {
    const { action, data, menu } = this.#app;
    const logged = await data.transaction((tx) => action.onVisitCustomer(tx, customer));
    if (!logged.ok) {
      await this.#app.core.showMessage(logged.message);
      return undefined;
    }
    await menu.setMenu(3);
    return true;
  }

  /** Closes the open visit; true once it is closed. */
  async exitCustomer(): Promise<boolean | undefined> {
    const { action, data, menu } = this.#app;
    const logged = await data.transaction((tx) => action.onExitCustomer(tx));
    if (!logged.ok) {
      await this.#app.core.showMessage(logged.message);
      return undefined;
    }
    await menu.setMenu(2, { hideMask: true, ignorePosition: true });
    return true;
  }
}
