/** What the company has noticed about customers and salesmen: whom it is about, what there is about one of them, and one exception. */
import { namesOf } from '../base/names.ts';
import { readExceptions, type TrackedException } from '../core/product/exceptions.ts';
import { ScreenController } from '../core/screens/ScreenController.ts';
import type { Customer } from '../data/tables/customers.ts';
import { TaskStatus } from '../data/tables/exceptions.ts';
import type { KeyTap } from '../kit/label.ts';
import type { RecordTap } from '../kit/list.ts';
import { searchBy } from '../kit/search.ts';
import { ListOrder } from '../ui/pick-list/ListOrder.ts';
import { readStates, type States } from './exceptionState.ts';
import { SmartFilter } from './SmartFilter.ts';
import {
  byTarget,
  type Compare,
  isIn,
  Level,
  type OfTarget,
  orders,
  type TargetExceptions,
  targetsIn,
} from './targets.ts';
import texts from './texts.ts';

interface ExceptionConfig {
  /** Whom it is about; the visited customer unless said otherwise, else everybody. */
  customerRecord?: Pick<Customer, 'CustomerID'> | undefined;
}

const exceptionSearch = searchBy<TrackedException>((one) => [
  ...namesOf(one, 'TargetDesc'),
  ...namesOf(one, 'ExceptionDesc'),
  ...namesOf(one, 'ExceptionAdminDesc'),
  String(one.TargetCustomerID ?? ''),
  one.CustomerNumber,
]);

/** The pages, each inside the one before. */
export type ExceptionPage = 'targets' | 'target' | 'exception';

export class ExceptionController extends ScreenController<ExceptionConfig> {
  readonly filter = new SmartFilter<TrackedException>(this, { due: 'ExceptionDueDate' });
  readonly order = new ListOrder(this, [texts.oldest, texts.mostImportant]);
  search = '';
  states: States = new Map();
  #exceptions: readonly TrackedException[] = [];
  /** What is left of them by the filter and the search. */
  #targets: readonly OfTarget[] = [];
  /** What the lists of the pages are narrowed to. */
  #levels: Partial<Record<string, Level>> = {};
  #target = '';
  #openedId: number | undefined;

  async initPanel(): Promise<void> {
    await this.core.busy('LoadingItem', () => this.#read());
    if (this.#customerId === 0) this.#open('targets');
    else this.#openTarget(`C${this.#customerId}`);
  }

  /** Asked for again, maybe for another customer. */
  refreshPanel(config: ExceptionConfig): Promise<void> {
    this.config = config;
    this.page = undefined;
    this.containerList = [];
    this.filter.clear();
    return this.initPanel();
  }

  get #customerId(): number {
    return this.config.customerRecord?.CustomerID ?? this.core.getIntSetting('VisitCustomerID', 0);
  }

  async #read(): Promise<void> {
    const { app, data } = this;
    await data.transaction(async (tx) => {
      this.#exceptions = await readExceptions(app, tx, this.#customerId);
      this.states = await readStates(tx);
    });
    // The company has withdrawn the one that was open.
    if (this.page?.name === 'exception' && !this.exception) await this.closePage();
    this.#show();
  }
  /** A task may have been done above, and there may be others after a download. */
  onDialogClose = (): Promise<void> => this.#read();
  onPanelChange = (): Promise<void> => this.#read();

  // What is listed --------------------------------------------------------------------------------------------------

  /** After each change of what there is, or of what she wants to see of it. */
  #show(): void {
    const { filter, page, search } = this;
    const admitted = this.#exceptions.filter(filter.admits);
    this.#targets = byTarget(search ? exceptionSearch(search)(admitted) : admitted);

    const ofTarget = this.#exceptions.find(({ Target }) => Target === this.#target);
    if (page?.name === 'exception') this.titlebar = { title: texts.exception };
    else if (page?.name === 'target' && ofTarget)
      this.titlebar = filter.titlebar({ title: this.lan(ofTarget, 'TargetDesc') });
    else this.titlebar = filter.titlebar({ title: texts.title });
  }
  changeLanguage = (): void => this.#show();

  get #compare(): Compare {
    return orders[this.order.OrderID]!;
  }

  get level(): Level {
    return this.#levels[this.page!.name] ?? Level.new;
  }
  get targets(): readonly TargetExceptions[] {
    return targetsIn(this.level, this.#targets, this.#compare);
  }
  /** Those about the customer or the salesman who is open. */
  get ofTarget(): readonly TrackedException[] {
    return this.#ofTarget.filter((one) => isIn(this.level, [one])).toSorted(this.#compare);
  }
  get #ofTarget(): OfTarget {
    return this.#targets.find(([one]) => one!.Target === this.#target) ?? [];
  }
  /** How many the page would list. */
  count(level: Level): number {
    const listed = this.page!.name === 'target' ? this.#ofTarget.map((one) => [one]) : this.#targets;
    return listed.filter((exceptions) => isIn(level, exceptions)).length;
  }
  /** The one that is open, as it is now. */
  get exception(): TrackedException | undefined {
    return this.#exceptions.find(({ ExceptionResultID }) => ExceptionResultID === this.#openedId);
  }

  /** Beside the list of one customer or salesman, where there is room for it. */
  get marked(): TrackedException | undefined {
    if (!this.#isWide || this.page?.name !== 'target') return undefined;
    const { ofTarget } = this;
    return ofTarget.find(({ ExceptionResultID }) => ExceptionResultID === this.#openedId) ?? ofTarget[0];
  }
  get #isWide(): boolean {
    return this.core.deviceType === 'Desktop';
  }

  async onExceptionLevelsLabelTap({ element, key }: KeyTap): Promise<void> {
    if (!key) return;
    if (key === 'OrderBy') await this.order.ask(element);
    else if (key === 'ShowAll') this.filter.clear();
    else this.#levels[this.page!.name] = Object.values(Level).find((level) => level === key) ?? Level.all;
    this.#show();
  }

  async onTitlebarButtonTap(key: string): Promise<void> {
    if (key === 'smartFilter' && (await this.filter.ask(this.#exceptions))) this.#show();
  }

  geTitlebarSearchData(text: string): void {
    this.search = text;
    this.#show();
  }

  // Pages -----------------------------------------------------------------------------------------------------------

  #open(name: ExceptionPage): void {
    this.openPage({ name });
    this.#show();
  }

  #openTarget(target: string): void {
    this.#target = target;
    this.#openedId = undefined;
    this.#levels.target = isIn(Level.new, this.#ofTarget) ? Level.new : Level.all;
    this.#open('target');
  }

  async onBackButtonTap(): Promise<boolean> {
    const hasPage = await this.closePage();
    this.#show();
    return hasPage;
  }

  /** Where there is but one exception, it is what she wants to see. */
  onExceptionListItemTap({ record: { exceptions, shown } }: RecordTap<TargetExceptions>): void {
    if (exceptions.length > 1 || this.#isWide) this.#openTarget(shown[0].Target);
    else this.onCustomerExceptionListItemTap({ record: shown[0] });
  }

  onCustomerExceptionListItemTap({ record }: Pick<RecordTap<TrackedException>, 'record'>): void {
    this.#openedId = record.ExceptionResultID;
    if (!this.marked) this.#open('exception');
  }

  // An exception ----------------------------------------------------------------------------------------------------

  /** Its task is the user's own, and still to be done. */
  isOwnTask({ HHUserID, TaskStatusID }: TrackedException): boolean {
    return HHUserID === this.core.getIntSetting('HHUserID', 0) && TaskStatusID === TaskStatus.open;
  }

  async onExceptionDetailsLabelTap({ key }: KeyTap): Promise<void> {
    const { core } = this;
    const exception = this.marked ?? this.exception;
    if (!exception) return;
    const { MSReportID, TargetCustomerID, UserTaskID } = exception;
    if (key === 'Task') await core.addPanel('taskmanagement-task', { UserTaskID });
    else if (key === 'Customer' && TargetCustomerID)
      await core.addPanel('tolka-customerinfo', { CustomerID: TargetCustomerID });
    else if (key === 'Shelves' && MSReportID)
      await core.addPanel('exceptionmanagement-exceptionsurveydetails', { MSReportID });
  }
}
