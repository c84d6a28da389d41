/** What the tracked vouchers are narrowed by. Unless he has chosen other days they are the last ones, up to now. */
import { addDays, getEndOfDayDate, toToday, toTolkaString } from '../../base/dates.ts';
import { fold, plainDigits } from '../../base/fold.ts';
import { JourneyLevel } from '../../core/menu/menuEntries.ts';
import type { ScreenController } from '../../core/screens/ScreenController.ts';
import {
  type CheckListTab,
  captionOf,
  checkedIn,
  checkList,
  type DatesTab,
  showDynamicFilter,
} from '../../ui/dynamic-filter/showDynamicFilter.ts';
import texts from './texts.ts';
import { type TrackedCustomer, trackedKinds } from './trackedVouchers.ts';
import type { ListedVoucher } from './waitingVouchers.ts';

type Days = readonly [from: Date, to: Date];

export class TrackingFilter {
  /** Those that he has chosen. */
  days: Days | undefined;
  types: readonly number[] | undefined;
  customers: readonly number[] | undefined;
  voucherNumber = '';
  readonly #screen: ScreenController;

  constructor(screen: ScreenController) {
    this.#screen = screen;
  }

  get isNarrowed(): boolean {
    return Boolean(this.days || this.types || this.customers || this.voucherNumber);
  }
  clear(): void {
    Object.assign(this, { days: undefined, types: undefined, customers: undefined, voucherNumber: '' });
  }

  /** In a visit it is about this customer alone. */
  get visited(): number | undefined {
    const { core, menu } = this.#screen;
    return menu.menuLevel === JourneyLevel.Customer ? core.getIntSetting('VisitCustomerID', 0) : undefined;
  }

  /** So many days are listed at first. */
  get period(): number {
    return this.#screen.tolka.getSetting('VoucherTrackingPeriod', 7);
  }
  get #usual(): Days {
    const now = this.#screen.now();
    return [toToday(addDays(now, -this.period)), now];
  }

  /** As the company is asked. Where no customers are named it tells of all. */
  get fields() {
    const { customers = [], days, types = trackedKinds.map(({ VouTypeID }) => VouTypeID), visited } = this;
    const [from, to] = days ?? this.#usual;
    return {
      selectedCustomers: String(visited ?? customers),
      selectedTypes: String(types),
      voucherNumber: this.voucherNumber,
      fromDate: toTolkaString(from),
      toDate: toTolkaString(to),
    };
  }

  /** For vouchers that nobody has asked the company for. What waits here is listed however old it is, unless he has chosen days. */
  admits({ CustomerID, VouDate, VouNumber, VouType }: ListedVoucher): boolean {
    const { customers, days, types, visited, voucherNumber } = this;
    const [from, to] = days?.map(toTolkaString) ?? [VouDate, VouDate];
    return (
      (visited === undefined || CustomerID === visited) &&
      (customers?.includes(CustomerID ?? 0) ?? true) &&
      (types?.includes(VouType) ?? true) &&
      fold(VouNumber).includes(fold(voucherNumber)) &&
      VouDate >= from! &&
      VouDate <= to!
    );
  }

  /** Whether he has applied it. */
  async ask(listed: readonly TrackedCustomer[]): Promise<boolean> {
    const { customers, days, types, visited, voucherNumber } = this;
    const [OriginalFromDate, OriginalToDate] = this.#usual;
    const [fromDate, toDate] = days ?? this.#usual;
    const kinds = checkList(
      texts.kinds,
      trackedKinds.map(({ name, VouTypeID }) => ({ FilterID: VouTypeID, ...captionOf(name) })),
      types,
    );
    const period: DatesTab = {
      ...captionOf(texts.days),
      Selected: 0,
      filterType: 2,
      filterMessage: 'FromToDateVouchersFilterTplMessage',
      fromDate,
      toDate,
    };
    const whose = checkList(
      texts.customers,
      listed.map(({ CustomerID, ...names }) => ({ FilterID: CustomerID, ...names })),
      customers,
    );
    const isWhoseAsked = visited === undefined && listed.length > 0;
    const answer = await showDynamicFilter(this.#screen.app, {
      FilterList: [{ ...kinds, Selected: 1, hidesIds: true }, period, ...(isWhoseAsked ? [whose] : [])],
      fromDate,
      toDate,
      OriginalFromDate,
      OriginalToDate,
      voucherNumber,
    });
    if (!answer) return false;
    this.types = chosenIn(kinds);
    this.customers = isWhoseAsked ? chosenIn(whose) : undefined;
    this.days = period.ApplyFilter ? [answer.fromDate!, getEndOfDayDate(answer.toDate!)] : undefined;
    this.voucherNumber = plainDigits(answer.voucherNumber.trim());
    return true;
  }
}

/** Nobody wants to see nothing. */
function chosenIn(tab: CheckListTab): readonly number[] | undefined {
  const chosen = checkedIn(tab);
  return chosen?.length ? chosen : undefined;
}
