/** What the company has noticed about customers and salesmen: whom it is about, what there is about one of them, and one exception. */
import { readExceptions, type TrackedException } from '../core/product/exceptions.ts';
import { ScreenController } from '../core/screens/ScreenController.ts';
import type { Customer } from '../data/tables/customers.ts';
import { TaskStatus } from '../data/tables/exceptions.ts';
import type { KeyTap } from '../kit/label.ts';
import type { RecordTap } from '../kit/list.ts';
import { searchBy } from '../kit/search.ts';
import { ListOrder } from '../ui/pick-list/ListOrder.ts';
import { SmartFilter } from './SmartFilter.ts';
import { type Compare, isIn, Level, orders, type TargetExceptions, targetsOf } from './targets.ts';
import texts from './texts.ts';

interface ExceptionConfig {
  /** Whom it is about; the visited customer unless said otherwise, else everybody. */
  customerRecord?: Pick<Customer, 'CustomerID'> | undefined;
}

const LANGUAGES = [1, 2, 3, 4] as const;
const exceptionSearch = searchBy<TrackedException>((one) => [
  ...(['TargetDesc', 'ExceptionDesc', 'ExceptionAdminDesc'] as const).flatMap((name) =>
    LANGUAGES.map((language) => one[`${name}Lan${language}`]),
  ),
  String(one.TargetCustomerID ?? ''),
  one.CustomerNumber,
]);

/** The pages, each inside the one before. */
export type ExceptionPage = 'targets' | 'target' | 'exception';

export class ExceptionController extends ScreenController<ExceptionConfig> {
  readonly filter = new SmartFilter<TrackedException>(this, { due: 'ExceptionDueDate' });
  readonly order = new ListOrder(this, [texts.oldest, texts.mostImportant]);
  search = '';
  #exceptions: readonly TrackedException[] = [];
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
    this.#exceptions = await data.transaction((tx) => readExceptions(app, tx, this.#customerId));
  }
  /** A task may have been done above, and there may be others after a download. */
  onDialogClose = (): Promise<void> => this.#read();
  onPanelChange = (): Promise<void> => this.#read();

  // What is listed --------------------------------------------------------------------------------------------------

  get #found(): readonly TrackedException[] {
    const admitted = this.#exceptions.filter(this.filter.admits);
    return this.search ? exceptionSearch(this.search)(admitted) : admitted;
  }
  get #compare(): Compare {
    return orders[this.order.OrderID]!;
  }

  get level(): Level {
    return this.#levels[this.page!.name] ?? Level.new;
  }
  targets(level = this.level): readonly TargetExceptions[] {
    return targetsOf(this.#found, level, this.#compare);
  }
  /** Those about the customer or the salesman who is open. */
  ofTarget(level = this.level): readonly TrackedException[] {
    return this.#found
      .filter((one) => one.Target === this.#target && isIn(level, [one]))
      .toSorted(this.#compare);
  }
  /** The one that is open, as it is now. */
  get exception(): TrackedException | undefined {
    return this.#exceptions.find(({ ExceptionResultID }) => ExceptionResultID === this.#openedId);
  }

  async onExceptionLevelsLabelTap({ element, key }: KeyTap): Promise<void> {
    if (!key) return;
    if (key === 'OrderBy') await this.order.ask(element);
    else if (key === 'ShowAll') this.filter.clear();
    else this.#levels[this.page!.name] = Object.values(Level).find((level) => level === key) ?? Level.all;
    this.changeLanguage();
  }

  async onTitlebarButtonTap(key: string): Promise<void> {
    if (key === 'smartFilter' && (await this.filter.ask(this.#exceptions))) this.changeLanguage();
  }

  geTitlebarSearchData(text: string): void {
    this.search = text;
  }

  // Pages -----------------------------------------------------------------------------------------------------------

  #open(name: ExceptionPage): void {
    this.openPage({ name });
    this.changeLanguage();
  }

  #openTarget(target: string): void {
    this.#target = target;
    this.#levels.target = this.ofTarget(Level.new).length > 0 ? Level.new : Level.all;
    this.#open('target');
  }

  async onBackButtonTap(): Promise<boolean> {
    const hasPage = await this.closePage();
    this.changeLanguage();
    return hasPage;
  }

  /** The title bar tells whom the page is about, and whether the filter is on. */
  changeLanguage(): void {
    const { filter, page } = this;
    const [one] = this.#exceptions.filter(({ Target }) => Target === this.#target);
    if (page?.name === 'exception') this.titlebar = { title: texts.exception };
    else if (page?.name === 'target' && one)
      this.titlebar = filter.titlebar({ title: this.lan(one, 'TargetDesc') });
    else this.titlebar = filter.titlebar({ title: texts.title });
  }

  /** Where there is but one exception, it is what she wants to see. */
  onExceptionListItemTap({ record: { exceptions, Target } }: RecordTap<TargetExceptions>): void {
    if (exceptions.length > 1) this.#openTarget(Target);
    else this.onCustomerExceptionListItemTap({ record: exceptions[0]! });
  }

  onCustomerExceptionListItemTap({ record }: Pick<RecordTap<TrackedException>, 'record'>): void {
    this.#openedId = record.ExceptionResultID;
    this.#open('exception');
  }

  // An exception ----------------------------------------------------------------------------------------------------

  /** Its task is the user's own, and still to be done. */
  isOwnTask({ HHUserID, TaskStatusID }: TrackedException): boolean {
    return HHUserID === this.core.getIntSetting('HHUserID', 0) && TaskStatusID === TaskStatus.open;
  }

  async onExceptionDetailsLabelTap({ key }: KeyTap): Promise<void> {
    const { core, exception } = this;
    if (!exception) return;
    const { MSReportID, TargetCustomerID, UserTaskID } = exception;
    if (key === 'Task') await core.addPanel('taskmanagement-task', { UserTaskID });
    else if (key === 'Customer' && TargetCustomerID)
      await core.addPanel('tolka-customerinfo', { CustomerID: TargetCustomerID });
    else if (key === 'Shelves' && MSReportID)
      await core.addPanel('exceptionmanagement-exceptionsurveydetails', { MSReportID });
  }
}
