/** The customers whose technicians wait for rewards, and the requests of one of them. */
import { html, type TemplateResult } from 'lit';
import { namesOf } from '../../base/names.ts';
import { JourneyLevel } from '../../core/menu/menuEntries.ts';
import { loyaltyUser } from '../../core/product/notedPayouts.ts';
import { type ScreenConfig, screen } from '../../core/screens/screen.ts';
import { loyaltyTime } from '../../data/sync/loyaltyService.ts';
import { icon } from '../../kit/icon.ts';
import { type KeyTap, label } from '../../kit/label.ts';
import { list, type RecordTap } from '../../kit/list.ts';
import { code } from '../../kit/number.ts';
import { blank, choiceChips } from '../../kit/parts.ts';
import { marked, searchBy } from '../../kit/search.ts';
import { customersOf, type NamedCustomer, technicianIds } from './queries.ts';
import type { RewardsAsked } from './Rewards.ts';
import { RewardsController } from './RewardsController.ts';
import { askService, type WaitingCustomer } from './readRequests.ts';
import { rewardsView } from './rewardsView.ts';
import texts from './texts.ts';

interface Config {
  /** Where he is. Without it he may pay wherever that is. */
  menuLevel?: number;
}

/**
 * The count comes from the service; the other fields come from the device's own customer records.
 */
type Waiting = NamedCustomer & { RequestCount: number };

const search = searchBy<Waiting>((customer) => [
  customer.CustomerNumber,
  ...namesOf(customer, 'CustomerDesc'),
]);

/**
 * Two steps share this controller: #readCustomers fills the store with customers, then a tap sets
 * selectedCustomerID, which asked() hands to the inherited readRewards. FilterID steers both
 * reads.
 */
class CustomerPendingRequestController extends RewardsController<Config> {
  readonly customerStore = this.data.createStore<Waiting>();
  FilterID: 'All' | 'Today' = 'All';
  searchtext = '';
  /**
   * Zero until a customer is tapped.
   */
  selectedCustomerID = 0;

  override get mayPay(): boolean {
    // A missing level counts as Customer, so the answer is yes; with any other level it is no.
    return (this.config.menuLevel ?? JourneyLevel.Customer) === JourneyLevel.Customer;
  }

  override isHere(): boolean {
    return true;
  }

  async initPanel(): Promise<unknown> {
    const visited = this.core.getIntSetting('VisitCustomerID', 0);
    const { technicians, user } = await this.data.transaction(async (tx) => ({
      user: await loyaltyUser(tx),
      technicians: await technicianIds(tx, visited),
    }));
    // Both checks need only the device, so they come before the service is asked.
    if (!user) return this.refuse('unauthorizedToken');
    if (technicians.length === 0) return this.refuse('NoDefinedTechnicians');
    if (!(await this.#readCustomers())) return this.refuse('rewardUntold');
    this.openPage({ name: 'customers' });
    return this.#choose();
  }

  /** A visit may have begun since it was opened. */
  async refreshPanel(config: Config & ScreenConfig): Promise<void> {
    // Replaced first, since mayPay takes the level from it.
    this.config = config;
    // Closes page after page until closePage has no more to report, so that the requests of an
    // earlier customer do not stay open over the new list.
    while (await this.closePage());
    if (await this.#readCustomers()) await this.#choose();
    else await this.core.showMessage('rewardUntold');
  }

  /** In a visit there is nobody else to choose. */
  async #choose(): Promise<void> {
    // During a visit #readCustomers keeps at most the visited customer, so the first row is the
    // only one. If he has no requests there is no row, and the empty list stays.
    const [only] = this.customerStore.rows;
    if (this.core.getIntSetting('VisitCustomerID', 0) && only)
      await this.onPendingRequestListTap({ record: only });
  }

  // The customers ---------------------------------------------------------------------------------------------------------

  #readCustomers(): Promise<boolean> {
    // False means that the service gave no answer; the store then keeps its former rows, and the
    // caller has to tell the user.
    return this.core.busy('CheckRequests', async () => {
      const RequestDate = loyaltyTime(this.now());
      const visited = this.core.getIntSetting('VisitCustomerID', 0);
      const technicians = await this.data.transaction((tx) => technicianIds(tx, visited));
      // For all days the technicians' ids travel as one JSON string: a and b become { "T": "a,
      // b"}.
      const waiting =
        this.FilterID === 'Today'
          ? await askService<WaitingCustomer>(this.app, 'General.CustomerPendingRequestGet', { RequestDate })
          : await askService<WaitingCustomer>(this.app, 'General.CustomerPendingRequestGetByTechnician', {
              ExtraParm: `{ "T": ${JSON.stringify(technicians.join(', '))}}`,
              RequestDate,
            });
      if (!waiting) return false;
      // The keys are made numbers because they are compared strictly with the visited id and
      // looked up by CustomerID: "17" would not find 17.
      const counts = new Map(waiting.map((one) => [Number(one.ReferenceCustomerID), one.RequestCount]));
      // Zero means no visit and keeps every id; with 17 visited, 12 and 17 shrink to 17.
      const ids = [...counts.keys()].filter((id) => !visited || id === visited);
      const customers = await this.data.transaction((tx) => customersOf(tx, ids));
      // Each customer was looked up by an id out of counts, so a count is there. One that the
      // device does not find gets no row.
      this.customerStore.load(
        customers.map((one) => ({ ...one, RequestCount: counts.get(one.CustomerID)! })),
      );
      return true;
    });
  }

  async onPendingRequestFilterLabelTap({ key }: Pick<KeyTap, 'key'>): Promise<void> {
    // #readCustomers reads FilterID, so it changes before the call and goes back if that fails:
    // the chip then still fits the rows shown.
    const before = this.FilterID;
    this.FilterID = key === 'Today' ? 'Today' : 'All';
    if (await this.#readCustomers()) return;
    this.FilterID = before;
    await this.core.showMessage('rewardUntold');
  }

  geTitlebarSearchData(text: string): void {
    this.searchtext = text;
    // Cleared first, so that an empty text brings back the whole list.
    this.customerStore.clearFilter();
    if (text) this.customerStore.search(search(text));
  }

  // One of them -----------------------------------------------------------------------------------------------------------

  async onPendingRequestListTap({ record }: Pick<RecordTap<Waiting>, 'record'>): Promise<void> {
    // Set before the read, as asked() takes the customer from here.
    this.selectedCustomerID = record.CustomerID;
    // Rewards.read carries over requests already shown, those of other customers too and
    // everything when offline. Without this, the previous customer's would turn up under the new
    // name.
    this.rewards.requests = [];
    await this.core.busy('CheckRequests', () => this.readRewards());
    const title = this.lan(record, 'CustomerDesc');
    this.openPage({ name: 'requests', titlebar: { title } });
  }

  protected asked(): RewardsAsked {
    // No technicians are named, so the requests of everybody at this customer count.
    return { customers: [this.selectedCustomerID], isToday: this.FilterID === 'Today' };
  }
}

function view(screen: CustomerPendingRequestController): TemplateResult {
  // Any other page, or none yet, shows the customers.
  if (screen.page?.name === 'requests') return rewardsView(screen);
  return html`<div class="chips" role="group" ${label({ tap: screen.onPendingRequestFilterLabelTap })}>
      ${choiceChips(screen.FilterID, [
        { key: 'All', text: screen.text(texts.all) },
        { key: 'Today', text: screen.text(texts.today) },
      ])}
    </div>
    <div class="body">
      ${list({
        store: screen.customerStore,
        key: ({ CustomerID }) => CustomerID,
        tap: screen.onPendingRequestListTap,
        row: (customer) => html`<button class="row" key="customer">
          ${icon('store', 'lead')}
          <span class="name">${marked(screen.lan(customer, 'CustomerDesc'), screen.searchtext)}</span>
          <span class="meta"><span>${code(customer.CustomerNumber)}</span><span>${screen.text(texts.requests, customer.RequestCount)}</span></span>
        </button>`,
        blank: screen.searchtext
          ? blank('search', screen.text('nothingFound'))
          : blank('award', screen.text(texts.none), screen.text(texts.noneHint)),
      })}
    </div>`;
}

declare global {
  interface Screens {
    'foil-customerpendingrequest': CustomerPendingRequestController;
  }
}

export default screen({
  type: 'customerpendingrequest',
  controller: CustomerPendingRequestController,
  view,
  titlebar: { title: texts.title, option2: 'titlebarSearch' },
});
