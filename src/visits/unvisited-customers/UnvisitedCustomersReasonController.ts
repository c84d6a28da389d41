/**
 * Before a journey ends the salesman says why he left customers of his route out: for each of them, or once for all, as the
 * company wants it. Answers the reasons, which whoever asked saves.
 */
import { toDMYString } from '../../base/dates.ts';
import { ScreenController } from '../../core/screens/ScreenController.ts';
import type { SearchHit } from '../../core/screens/TitlebarState.ts';
import type { ReasonUseAC } from '../../data/tables/accessCards.ts';
import type { KeyTap } from '../../kit/label.ts';
import type { ListSeek, RecordTap } from '../../kit/list.ts';
import type { Approval, Reason } from '../../ui/access-card/Approvals.ts';
import { getReasonUseAC } from '../../ui/access-card/queries.ts';
import { askOrder, customerSearch, orderOptions, sortCustomers } from '../lists/findCustomers.ts';
import { getUnVisitedRoutedCustomers, UNVISITED, type UnvisitedCustomer } from './unvisited.ts';

/** A value of `UnvisitedReasonMode`: one answer for all customers. */
const ONE_FOR_ALL = 1;

export interface ExplainedCustomer extends UnvisitedCustomer {
  /** Whether he is to be given a reason, together with all others that are ticked. */
  Checked: 0 | 1;
  ReasonList: readonly Reason[];
  /** The reason in the salesman's own words. */
  CustomReason: string;
}

export const hasReasons = ({ CustomReason, ReasonList }: ExplainedCustomer): boolean =>
  ReasonList.length > 0 || CustomReason !== '';

const keyOf = ({ CustomerID, RouteDate }: UnvisitedCustomer): string => `Customer_${CustomerID}_${RouteDate}`;

export class UnvisitedCustomersReasonController extends ScreenController<object, Approval> {
  readonly customerStore = this.data.createStore<ExplainedCustomer>();
  /** What the company offers to choose from. */
  reasons: readonly ReasonUseAC[] = [];
  /** The last answer of the reason dialog. */
  answer: Approval | undefined;

  /** Days of which customers were left out, the first one first. */
  days: readonly number[] = [];
  FilterValue: 'All' | number = 'All';
  ShowCustomerWithoutReason: 0 | 1 = 1;
  readonly orders = orderOptions('customerName', 'customerNumber', 'unvisitDate', 'customerNumber2');
  /** The chosen order. Until there is one, the customers come in that of the route. */
  OrderID: number | undefined;
  seek: ListSeek<ExplainedCustomer> = {};

  async initPanel(): Promise<void> {
    const { app, core, data } = this;
    const customers = await core.busy('LoadingItem', () =>
      data.transaction(async (tx) => {
        this.reasons = await getReasonUseAC(tx, UNVISITED.id);
        return getUnVisitedRoutedCustomers(app, tx);
      }),
    );
    const Checked = this.isOneForAll ? 1 : 0;
    this.customerStore.load(customers.map((one) => ({ ...one, Checked, ReasonList: [], CustomReason: '' })));
    this.days = [...new Set(customers.map(({ RouteDate }) => RouteDate))];
    this.updateUnvisitedCustomerListFilter();
  }

  /** Whether one answer counts for all customers. Then none of them is ticked by itself. */
  get isOneForAll(): boolean {
    return this.tolka.getSetting('UnvisitedReasonMode', 0) === ONE_FOR_ALL;
  }

  get withoutReasons(): ExplainedCustomer[] {
    return this.customerStore.allRows.filter((customer) => !hasReasons(customer));
  }

  /** The customers in view that are to be given a reason. */
  get ticked(): ExplainedCustomer[] {
    return this.customerStore.rows.filter((customer) => customer.Checked && !hasReasons(customer));
  }

  get SelectedAll(): boolean {
    return this.customerStore.rows.every((customer) => customer.Checked || hasReasons(customer));
  }

  // What is shown ---------------------------------------------------------------------------------------------------

  updateUnvisitedCustomerListFilter(): void {
    const { customerStore, FilterValue, ShowCustomerWithoutReason } = this;
    customerStore.clearFilter(true);
    customerStore.filter(
      (customer) =>
        (FilterValue === 'All' || customer.RouteDate === FilterValue) &&
        !(ShowCustomerWithoutReason && hasReasons(customer)),
    );
  }

  getSearchData(text: string): SearchHit[] {
    const { core, customerStore } = this;
    return customerSearch[core.LangTag](text)(customerStore.allRows).map((customer) => ({
      key: keyOf(customer),
      name: this.lan(customer, 'CustomerDesc'),
      meta: customer.CustomerNumber,
      ...(this.days.length > 1 && { end: routeDayOf(customer) }),
    }));
  }

  /** Shows whoever was searched for, whatever was filtered. */
  onSearch(key: string): void {
    const record = this.customerStore.find((customer) => keyOf(customer) === key);
    this.FilterValue = 'All';
    if (record && hasReasons(record)) this.ShowCustomerWithoutReason = 0;
    this.updateUnvisitedCustomerListFilter();
    this.seek = { record };
  }

  // Taps ------------------------------------------------------------------------------------------------------------

  async onUnvisitedCustomersLabel2Tap({ key, element }: KeyTap): Promise<void> {
    if (key === 'OrderCustomer') await this.reorderCustomerList(element);
    if (key === 'AddReason') await this.#addReason();
    if (key === 'SelectAll') this.#tickAll();
    if (key === 'ShowCustomerWithoutReason')
      this.ShowCustomerWithoutReason = this.ShowCustomerWithoutReason ? 0 : 1;
    if (key === 'All') this.FilterValue = 'All';
    if (key.startsWith('RouteDate_')) this.FilterValue = Number(key.slice('RouteDate_'.length));
    this.updateUnvisitedCustomerListFilter();
  }

  async onUnvisitedCustomersItemTap({ key, record }: RecordTap<ExplainedCustomer>): Promise<void> {
    if (this.isOneForAll) return;
    if (key === 'Checked') record.Checked = record.Checked ? 0 : 1;
    if (key === 'ChangeReason') await this.#explain([record], record);
    this.updateUnvisitedCustomerListFilter();
  }

  async reorderCustomerList(anchor: Element | undefined): Promise<void> {
    const chosen = await askOrder(this, anchor);
    if (!chosen) return;
    this.OrderID = chosen.OrderID;
    sortCustomers(this.customerStore, chosen.order, this.core.LangTag);
  }

  #tickAll(): void {
    const Checked = this.SelectedAll ? 0 : 1;
    for (const customer of this.customerStore.rows) customer.Checked = Checked;
  }

  /** Reasons that were given are not lost by a slip. */
  async onBackButtonTap(): Promise<boolean> {
    return this.answer !== undefined && (await this.core.showConfirmMessage('cancelInvoice')) !== true;
  }

  // Reasons ---------------------------------------------------------------------------------------------------------

  async #addReason(): Promise<void> {
    const { customerStore, ticked } = this;
    if (this.isOneForAll) return this.#explain(customerStore.allRows, customerStore.allRows[0]);
    if (ticked.length === 0) return this.core.showMessage('SelectCustomerFirts');
    return this.#explain(ticked);
  }

  /** Asks for the reasons of these customers. The dialog begins with those of one who had some. */
  async #explain(customers: readonly ExplainedCustomer[], before?: ExplainedCustomer): Promise<void> {
    const isChosen = ({ ReasonUseACID }: Reason): boolean =>
      before?.ReasonList.some((reason) => reason.ReasonUseACID === ReasonUseACID) ?? false;
    const answer = await this.core.addPanelModal('tolka-accesscardreason', {
      ACTransCode: UNVISITED.code,
      reasonList: this.reasons.map((reason) => ({ ...reason, Checked: isChosen(reason) ? 1 : 0 })),
      customReason: before?.CustomReason ?? '',
    });
    if (!answer) return;
    this.answer = answer;
    const { CustomReason, ReasonList } = answer;
    for (const customer of customers) Object.assign(customer, { CustomReason, ReasonList });
  }

  async onConfirmUnvisitedCustomersLabelTap({ key }: Pick<KeyTap, 'key'>): Promise<void> {
    const { answer, customerStore } = this;
    if (key !== 'Confirm') return;
    if (!answer || this.withoutReasons.length > 0) return this.core.showMessage('AddReasonsForCustomers');
    const each = { CustomReason: '', ReasonList: customerStore.allRows.flatMap(entriesOf) };
    this.close(this.isOneForAll ? answer : { ...answer, ...each });
  }
}

export const routeDayOf = ({ RouteDate }: { RouteDate: number }): string =>
  toDMYString(`${RouteDate}000000000`);

/** The reasons for one customer as they are saved: each for him and that day, the salesman's own words first. */
function entriesOf({ CustomerID, CustomReason, ReasonList, RouteDate }: ExplainedCustomer): Reason[] {
  const inOwnWords: Reason = {
    ReasonUseACID: -1,
    ReasonUseACDescLan1: CustomReason,
    ReasonUseACDescLan2: CustomReason,
    ReasonUseACDescLan3: CustomReason,
    ReasonUseACDescLan4: CustomReason,
  };
  const reasons = CustomReason ? [inOwnWords, ...ReasonList] : ReasonList;
  return reasons.map((reason) => ({ ...reason, CustomerID, RouteDate }));
}
