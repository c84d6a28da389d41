/**
 * Where a supervisor answers her salesmen: the requests that come over the network, the codes that are read to her over the
 * phone, and how much she and her colleagues have allowed. The list follows the company by itself.
 */
import { toTolkaString } from '../../base/dates.ts';
import { namesOf } from '../../base/names.ts';
import { keepApprovals } from '../../core/product/pendingRequests.ts';
import { ScreenController } from '../../core/screens/ScreenController.ts';
import type { Titlebar } from '../../core/screens/screen.ts';
import type { Failure, Outcome } from '../../data/outcomes.ts';
import type { KeyTap } from '../../kit/label.ts';
import type { RecordTap } from '../../kit/list.ts';
import { searchBy } from '../../kit/search.ts';
import { neededValue } from '../../ui/access-card/approvalLimits.ts';
import { AnswerGenerator, decide } from '../answer/AnswerGenerator.ts';
import { limitsOnline } from '../answer/readCode.ts';
import { RequestDetails } from './RequestDetails.ts';
import { type AccessCardRequest, approvalDetails, readRequests, sentRequests } from './readRequests.ts';
import { readStatistics, type SentStatistics, type Statistics } from './statistics.ts';

export type Tab = 'requestsButton' | 'generatorButton' | 'statisticsButton';

/** Which requests the list shows, by the states that they are in. */
export const filters = { 3: ['N'], 1: ['A'], 2: ['R', 'D'], 0: undefined } as const;
export type RequestFilter = keyof typeof filters;

/** The milliseconds between two questions for new requests. */
const PAUSE = 10_000;

export class AccessCardRequestController extends ScreenController {
  readonly requestStore = this.data.createStore<AccessCardRequest>();
  readonly generator = new AnswerGenerator(this, limitsOnline);
  readonly details = new RequestDetails(this);

  tab: Tab = 'requestsButton';
  RequestStatus: RequestFilter = 3;
  /** True until the first requests are there. */
  isLoading = true;
  /** Why the list may be out of date. */
  failure: Failure | undefined;
  /** When the company answered last. */
  refreshedAt: Date | undefined;

  statistics: Statistics | undefined;
  showsOwners = true;
  showsOperations = true;

  #search = '';
  #opened: AccessCardRequest | undefined;
  /** True while the supervisor is asked whether she means it, and while the company is told. */
  #isDeciding = false;
  #timer: ReturnType<typeof setTimeout> | undefined;
  #isClosed = false;
  #questions = 0;

  initPanel(): void {
    this.openPage({ name: 'tabs' });
    this.#showTab('requestsButton');
    this.FilterRequests(3);
    this.run(() => this.refreshAccessCardRequest());
  }

  onRemovePanel(): void {
    this.#isClosed = true;
    clearTimeout(this.#timer);
  }

  /** Reads the list again when a code was answered on the screen above. */
  onDialogClose(): Promise<void> {
    return this.refreshAccessCardRequest();
  }
  pushNotification(): Promise<void> {
    return this.refreshAccessCardRequest();
  }

  // The list --------------------------------------------------------------------------------------------------------

  async refreshAccessCardRequest(): Promise<void> {
    clearTimeout(this.#timer);
    try {
      await this.#readRequests();
      if (this.tab === 'statisticsButton') await this.#readStatistics();
    } finally {
      clearTimeout(this.#timer);
      if (!this.#isClosed)
        this.#timer = setTimeout(() => this.run(() => this.refreshAccessCardRequest()), PAUSE);
    }
  }

  async #readRequests(): Promise<void> {
    const question = ++this.#questions;
    const outcome = await this.sync.request<{ data?: unknown }>(
      'GetAvailableRequestedACs',
      {},
      // After a failure another of the company's addresses may answer.
      { silent: true, followsUp: this.refreshedAt !== undefined && !this.failure },
    );
    // An answer that is overtaken does not know what she has decided since.
    if (question !== this.#questions) return;
    this.#noteFailure(outcome);
    if (!outcome.ok) return;
    const sent = sentRequests(outcome.reply.data);
    await keepApprovals(this.app, sent);
    this.requestStore.load(await readRequests(this.app, sent, this.requestStore.allRows));
    this.refreshedAt = this.now();
    this.isLoading = false;
  }

  #noteFailure(outcome: Outcome): void {
    this.failure = outcome.ok || outcome.reason === 'diverted' ? undefined : outcome;
  }

  async onRefreshLabelTap({ key }: KeyTap): Promise<void> {
    if (key === 'refresh') return this.refreshAccessCardRequest();
    this.FilterRequests(Number(key) as RequestFilter);
    // Beside another list it would look like one of its requests.
    const { acRecord } = this;
    if (acRecord && !this.requestStore.rows.includes(acRecord)) this.#leaveRequest();
  }

  FilterRequests(value: RequestFilter): void {
    this.RequestStatus = value in filters ? value : 0;
    const states: readonly string[] | undefined = filters[this.RequestStatus];
    this.requestStore.clearFilter(states !== undefined || this.#search !== '');
    if (states) this.requestStore.filter(({ ACRequestStatusID }) => states.includes(ACRequestStatusID));
    if (this.#search) this.requestStore.search(requestSearch(this.#search));
  }

  geTitlebarSearchData(text: string): void {
    if (this.page?.name === 'details') {
      this.details.search(text);
    } else {
      this.#search = text;
      this.FilterRequests(this.RequestStatus);
    }
  }

  // Tabs ------------------------------------------------------------------------------------------------------------

  async onSegmentedButtonTap({ key }: KeyTap): Promise<void> {
    if (key === this.tab) return;
    this.core.endSearch();
    this.#leaveRequest();
    this.#showTab(key as Tab);
    if (key === 'statisticsButton') await this.#readStatistics();
  }

  #showTab(tab: Tab): void {
    this.tab = tab;
    const isList = tab === 'requestsButton';
    const titlebar: Titlebar = { title: 'accesscard' };
    if (isList) titlebar.option2 = 'titlebarSearch';
    // The app of the approvals has nothing behind its list.
    if (isList && this.core.hhType === 'KyAC') titlebar.hideBack = true;
    this.titlebar = titlebar;
  }

  /** Back from the other tabs leads to the list, where that is the home of the app. */
  onBackButtonTap(): boolean {
    if (this.core.hhType !== 'KyAC' || this.page?.name !== 'tabs') return false;
    this.#leaveRequest();
    this.#showTab('requestsButton');
    return true;
  }

  accessNumpadByKeyboard(keyCode: number): void {
    if (this.tab === 'generatorButton' && !this.generator.asked)
      this.generator.entry.press(keyCode, this.core.LangDir);
  }

  // One request -----------------------------------------------------------------------------------------------------

  /** Whether the open request stands beside the list, as on a wide screen. Else it has a page of its own. */
  get opensBeside(): boolean {
    return this.core.deviceType !== 'Phone';
  }

  #leaveRequest(): void {
    this.generator.forget();
    this.#opened = undefined;
  }

  /** The open request, as it stands now: it may be taken back while she looks at it. */
  get acRecord(): AccessCardRequest | undefined {
    const id = this.#opened?.ACRequestID;
    return this.requestStore.find(({ ACRequestID }) => ACRequestID === id) ?? this.#opened;
  }

  async onRequestListItemTap({ record }: RecordTap<AccessCardRequest>): Promise<void> {
    const { ACKeyCode, ACRequestStatusID, ACTransID } = record;
    if (ACRequestStatusID === 'A') return this.core.showMessage('ACAlreadyApproved');
    if (ACRequestStatusID === 'R') return this.core.showMessage('ACAlreadyRejected');
    this.#leaveRequest();
    const needed = neededValue(ACTransID, approvalDetails(record));
    if (!(await this.generator.check(ACKeyCode, needed))) return;
    this.#opened = record;
    if (!this.opensBeside) this.openPage({ name: 'request', titlebar: { title: 'ACDetails' } });
  }

  async onRejectButtonTap({ key }: KeyTap): Promise<void> {
    if (key === 'more') return this.#showDetails();
    const decided = this.acRecord;
    if (!decided || this.#isDeciding || (key !== 'reject' && key !== 'confirm')) return;
    this.#isDeciding = true;
    const status = await decide(this, this.generator, decided, key === 'reject' ? 'R' : 'A').finally(() => {
      this.#isDeciding = false;
    });
    if (!status) return;
    // The list may have been read again meanwhile.
    const { ACRequestID } = decided;
    const listed = this.requestStore.allRows.find((request) => request.ACRequestID === ACRequestID);
    const now = { ACRequestStatusID: status, ApproveTime: toTolkaString(this.now()) };
    for (const record of [decided, listed]) if (record) Object.assign(record, now);
    // While the company was told, she may have gone on to another one.
    if (this.acRecord?.ACRequestID === ACRequestID) {
      this.#leaveRequest();
      this.FilterRequests(3);
      await this.closePage();
    }
    await this.refreshAccessCardRequest();
  }

  // What came with it -----------------------------------------------------------------------------------------------

  #showDetails(): void {
    if (!this.acRecord) return;
    this.details.show(this.acRecord);
    this.openPage({ name: 'details', titlebar: { title: 'ACDetails', option2: 'titlebarSearch' } });
  }

  async onAccessCardDetailsLabelTap({ element, key }: KeyTap): Promise<void> {
    if (key === 'OrderBy') await this.details.chooseOrder(element);
    if (key === 'ok') await this.closePage();
  }

  changeLanguage(): void {
    this.details.reorder(this.details.OrderID);
  }

  // Statistics ------------------------------------------------------------------------------------------------------

  async #readStatistics(): Promise<void> {
    const outcome = await this.sync.request<SentStatistics>('GetACStatistics', {}, { silent: true });
    this.#noteFailure(outcome);
    if (outcome.ok) this.statistics = readStatistics(outcome.reply);
  }

  onACOwnersLabelTap(): void {
    this.showsOwners = !this.showsOwners;
  }
  onACOperationsLabelTap(): void {
    this.showsOperations = !this.showsOperations;
  }
}

const requestSearch = searchBy<AccessCardRequest>((request) => [
  ...namesOf(request, 'OwnerDesc'),
  ...namesOf(request, 'ACTransDesc'),
]);
