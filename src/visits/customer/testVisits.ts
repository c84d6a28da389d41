/** A salesman on the road with one customer, for tests of visits: real rules and rows, and a user who answers. */
import type { App } from '../../app.ts';
import { settings, startRules } from '../../core/product/testRules.ts';
import type { Statement } from '../../data/sql.ts';
import { explain } from '../../data/sync/failures.ts';
import { getRoutine, type Routine } from '../../data/sync/loyaltyService.ts';
import type { SyncController } from '../../data/sync/SyncController.ts';
import type { Customer } from '../../data/tables/customers.ts';
import { SalesController } from '../../payments/SalesController.ts';
import type { MemoryDisk } from '../../platform/storage/memoryStorage.ts';
import { ActionController } from '../action/ActionController.ts';
import { CustomerController } from './CustomerController.ts';
import type { VisitedCustomer } from './queries.ts';

export const CUSTOMER = 7;

export interface TestVisits {
  app: App;
  /** What happened outside the rows, in its order: messages, opened screens, menu levels, synchronisation events. */
  steps: string[];
  /** The user's answers to questions and dialogs, by message or screen. Without one he turns away. */
  answers: Record<string, unknown>;
  visit(changes?: Partial<VisitedCustomer>): Promise<boolean | undefined>;
  /** The rows of a table, reduced to some of its columns. */
  rows(table: string, ...columns: string[]): Promise<unknown[][]>;
}

/**
 * With this row alone, routeGap finds the customer at place 0, which is also the next unvisited
 * one, and gives 0. Changes are spread last and win over every default.
 */
export const testCustomer = (changes: Partial<Customer> = {}): Partial<Customer> => ({
  CustomerID: CUSTOMER,
  CustomerDescLan1: 'Corner Market',
  Latitude: 24.7,
  Longitude: 46.7,
  InTodayRoute: 1,
  IsVisited: 0,
  CustomerSequence: 1,
  IsConfirmed: 1,
  IsStandby: 0,
  _LastVisitDate: null,
  _LastInvoiceDate: null,
  _LastReturnDate: null,
  _LastPricingDate: null,
  _LastFixtureCheckDate: null,
  LastFixtureCheck: null,
  LastShareOfShelf: null,
  ...changes,
});

/**
 * Starts the app on the given rows, then replaces what would reach the user, the device or the
 * service. The rules go into the settings table.
 */
export async function startVisits(
  rules: Record<string, string | number> = {},
  rows: Record<string, object[]> = {},
  disk?: MemoryDisk,
): Promise<TestVisits> {
  // Given rows replace a whole table and are not merged with it: passing bfrdCustomer drops the
  // default customer, and passing bfrdSetting drops the rules.
  const company = {
    bfrdCustomer: [testCustomer()],
    bfrdOwnerVou: [{ VouTypeID: 1, VouTypeCode: 'LOGSERIAL', CurrentSerial: 50, VouTypeBarcodeID: 1 }],
    bfrdSetting: settings(rules),
    ...rows,
  };
  const app = await startRules(company, disk);
  // The replaced functions below hold on to these two objects. Tests have to fill answers by key;
  // putting a new object in its place on the result would go unnoticed.
  const steps: string[] = [];
  const answers: Record<string, unknown> = {};

  const { core } = app;
  core.showMessage = async (key) => void steps.push(key);
  core.showConfirmMessage = async (key) => {
    steps.push(key);
    return answers[key] as boolean | undefined;
  };
  // A dialog is recorded and answered under its ACTransCode, else its tplMessage, else the panel's
  // code, so that is the key to use in answers. Plain panels are only recorded.
  Object.assign(core, {
    addPanel: async (code: string) => void steps.push(code),
    addPanelModal: async (code: string, config: { ACTransCode?: string; tplMessage?: string } = {}) => {
      const name = config.ACTransCode ?? config.tplMessage ?? code;
      steps.push(name);
      return answers[name];
    },
  });
  // The controllers are constructed while this object is still being built, before app receives
  // any of it. Their constructors therefore cannot count on finding the device, menu or sync given
  // here.
  Object.assign(app, {
    device: {
      batteryStatus: { level: 80 },
      lastPosition: { latitude: 999, longitude: 999, LivePosition: false },
      checkHardwareFeaturesControl: () => true,
    },
    menu: { setMenu: async (level: number) => void steps.push(`level ${level}`), offers: () => true },
    sales: Object.assign(new SalesController(app), {
      // By default there are no rejected vouchers, so settleRejectedInvoices returns before it
      // checks or synchronises anything. Put some in answers.rejectedVouchers to get the steps
      // checkVoucherStatus and then fullSync.
      getPendingZatcaRejectedVouchers: async () => answers.rejectedVouchers ?? [],
      checkVoucherStatus: async () => void steps.push('checkVoucherStatus'),
    }),
    sync: {
      insertSyncException: () => {},
      // Explaining failures and calling routines use the real functions, bound to this app.
      // Connecting fails whatever answers holds, while fullSync and checkSyncEvent succeed unless
      // an answer says otherwise.
      explain: (...failure: Parameters<SyncController['explain']>) => explain(app, ...failure),
      connect: async () => ({ ok: false }),
      getRoutine: (routine: Routine) => getRoutine(app, routine),
      fullSync: async () => {
        steps.push('fullSync');
        return answers.fullSync ?? { ok: true };
      },
      checkSyncEvent: async (event: string) => {
        steps.push(event);
        return answers[event] ?? { ok: true };
      },
    },
    action: new ActionController(app),
    customer: new CustomerController(app),
  });

  return {
    app,
    steps,
    answers,
    // Changes reach only the customer handed to the controller. The stored row stays as
    // startVisits wrote it, so code that reads the table does not see them.
    visit: (changes = {}) => app.customer.visitCustomer({ ...(testCustomer() as Customer), ...changes }),
    rows: async (table, ...columns) => {
      // Names are joined into the text as they are, and the table needs an Id column to sort by.
      const statement = { text: `SELECT ${columns.join(', ')} FROM ${table} ORDER BY Id` } as Statement;
      const found = await app.data.transaction((tx) => tx.getData(statement));
      return found.map((row) => Object.values(row as object));
    },
  };
}
