/**
 * The record of a customer. A new one is filled into a record that the company has prepared, and his visit begins with it;
 * one who is known already is corrected. What can be seen and changed, and what must be there, the company decides.
 */
import { dayNumber } from '../../base/dates.ts';
import { plainDigits } from '../../base/fold.ts';
import type { GeoPoint } from '../../base/geoPoint.ts';
import { JourneyLevel } from '../../core/menu/menuEntries.ts';
import { ScreenController } from '../../core/screens/ScreenController.ts';
import type { Transaction } from '../../data/database/Transaction.ts';
import type { PreparedCustomer } from '../../data/tables/customerChanges.ts';
import type { Customer } from '../../data/tables/customers.ts';
import { SmartKpiNumber } from '../../data/tables/dashboard.ts';
import { UnsavedWork } from '../../documents/UnsavedWork.ts';
import type { KeyTap, LabelChange } from '../../kit/label.ts';
import type { RecordTap } from '../../kit/list.ts';
import { loadMap } from '../../kit/map/map.ts';
import { UserAsker } from '../../ui/asking/UserAsker.ts';
import { Form } from '../../ui/form/Form.ts';
import { PlaceChoice, placeOf } from '../../ui/place/PlaceChoice.ts';
import { type Area, AreaTree } from '../areas/AreaTree.ts';
import { mayWork, startVisit } from '../customer/visitCustomer.ts';
import { positionRule } from '../position/customerPosition.ts';
import { askForCorrection } from '../position/PositionPage.ts';
import {
  type ColumnRules,
  type CustomerField,
  type CustomerValues,
  columnRules,
  customerFields,
  FORM_PAGES,
  type FormPage,
  isEmpty,
  RESTRICTED_WORK,
} from './customerFields.ts';
import { allAreas, type Choices, preparedCustomers, readChoices } from './queries.ts';
import { saveCustomer } from './saveCustomer.ts';
import texts from './texts.ts';

export interface CustomerFormConfig {
  /** Whose record is corrected: the visited customer's unless said otherwise. */
  CustomerID?: number;
}

/** What a killed app has left of the form. */
interface KeptCustomer {
  CustomerID: number;
  typed: Partial<CustomerValues>;
  place: GeoPoint | undefined;
}

const MONEY = ['CustomerCreditLimit', 'CustomerMinCheck', 'CustomerMaxCheck', 'CustomerCheckLimit'] as const;

export class CustomerNewController extends ScreenController<CustomerFormConfig> {
  form!: Form<CustomerValues>;
  fields: Partial<Record<FormPage, readonly CustomerField[]>> = {};
  choices!: Choices;
  tree!: AreaTree;
  /** What the areas are searched for. */
  typed = '';

  FilterID: FormPage | 'Map' = 'General';
  /** The position as it is chosen here. */
  choice: PlaceChoice | undefined;
  /** Whether a new customer's form shows more than what it needs. */
  showsMore = false;
  isChanged = false;
  /** Approvals for the correction at hand. */
  readonly asker = new UserAsker(this.app);

  readonly #unsaved = new UnsavedWork<KeptCustomer>(this, {
    entered: () => {
      const { choice, customerData } = this;
      const { ClassID, CustomerID } = customerData;
      const place = choice?.isChosen ? choice.place : undefined;
      const typed = this.isNewCustomer ? { ...this.#typed, ClassID } : this.#typed;
      return { CustomerID, typed, place };
    },
  });

  #prepared: readonly PreparedCustomer[] = [];
  /** The record as the company knows it. */
  #known!: CustomerValues;
  #rules: ColumnRules | undefined;

  get isNewCustomer(): boolean {
    return this.type === 'customernew';
  }
  get customerData(): CustomerValues {
    return this.form.values;
  }
  get oldPlace(): GeoPoint | undefined {
    return placeOf(this.#known);
  }
  /**
   * The position that will be saved. That at which the map of a new customer begins is not yet one: the salesman was last seen
   * there, which may be far from the shop.
   */
  get place(): GeoPoint | undefined {
    const { choice, isNewCustomer, oldPlace } = this;
    return (isNewCustomer && !choice?.isChosen ? undefined : choice?.place) ?? oldPlace;
  }

  // Opening ---------------------------------------------------------------------------------------------------------

  async initPanel({ CustomerID = this.core.getIntSetting('VisitCustomerID', 0) }: CustomerFormConfig) {
    const kept = this.#unsaved.takeUp();
    if (!(await this.#fill(kept?.CustomerID ?? CustomerID)))
      return this.refuse(this.isNewCustomer ? 'noNewCustomer' : 'ErrorInCustomerDefinition');
    this.FilterID = FORM_PAGES.find((page) => this.fields[page]) ?? 'Map';
    this.openPage({ name: 'form' });
    if (kept) this.#goOnWith(kept);
    if (this.isNewCustomer) this.run(() => this.#takePlace());
    return undefined;
  }

  /** The record that he was filled into may have been given to somebody else since. */
  #goOnWith({ place, typed }: KeptCustomer): void {
    const { ClassID, ...others } = typed;
    if (this.isNewCustomer && ClassID !== undefined && ClassID !== this.customerData.ClassID)
      this.#takePrepared(ClassID);
    Object.assign(this.customerData, this.isNewCustomer ? others : typed);
    this.isChanged = true;
    if (!place) return;
    this.choice = this.#newChoice();
    this.choice.moved(place);
    this.choice.isChosen = true;
  }

  #keep(): void {
    this.isChanged = true;
    this.#unsaved.keep();
  }

  /** Where the customer is. The place at which the map of a new one begins nobody has entered. */
  #newChoice(): PlaceChoice {
    return new PlaceChoice(this, this.isNewCustomer ? undefined : this.oldPlace, () => {
      if (this.choice?.isChosen) this.#unsaved.keep();
    });
  }

  /**
   * Takes over new data: the company may have changed the record, or given a prepared one to somebody else. What was typed
   * stays.
   */
  async onPanelChange(): Promise<void> {
    await this.#fill(this.customerData.CustomerID);
  }

  async #fill(customerId: number): Promise<boolean> {
    const record = await this.data.transaction((tx) => this.#read(tx, customerId));
    if (!record) return false;
    const typed = this.#typed;
    this.#known = this.#valuesOf(record);
    this.fields = customerFields({
      choices: this.choices,
      rules: this.#rules,
      isNewCustomer: this.isNewCustomer,
      demanded: this.#demandedNumbers(),
      areaOf: ({ GeoID }) => this.lan(this.tree.find(GeoID) ?? {}, 'GeoDesc'),
    });
    this.form = new Form(this, Object.values(this.fields).flat(), { ...this.#known, ...typed });
    return true;
  }

  /** What differs from the record that the form began with. */
  get #typed(): Partial<CustomerValues> {
    const values = Object.entries(this.form?.values ?? {});
    return Object.fromEntries(
      values.filter(([name, value]) => value !== this.#known[name as keyof CustomerValues]),
    );
  }

  /** A record as the form begins with it. */
  #valuesOf(record: PreparedCustomer): CustomerValues {
    // Where a new customer is and how he proves who he is, nobody can have prepared.
    const unknown = this.isNewCustomer ? { CountryID: null, IdentificationSchemaID: null } : {};
    const values: CustomerValues = { ...record, ...unknown, RouteID: null };
    for (const name of RESTRICTED_WORK) values[name] ??= 0;
    for (const name of MONEY) if (values[name]) values[name] = this.utils.toMoney(values[name]);
    return values;
  }

  async #read(tx: Transaction, customerId: number): Promise<PreparedCustomer | undefined> {
    const form = this.isNewCustomer ? SmartKpiNumber.NewCustomer : SmartKpiNumber.EditedCustomer;
    this.#rules = columnRules(this.tolka.getSmartKpiDetails(form)?.ParamJson);
    this.choices = await readChoices(tx, dayNumber(this.now()));
    this.tree = new AreaTree(await allAreas(tx), this.tolka.getSetting('HHGeoLevels', 1));
    if (!this.isNewCustomer) return this.customer.getCustomer(tx, customerId);
    this.#prepared = await preparedCustomers(tx);
    const classes = new Set(this.#prepared.map(({ ClassID }) => ClassID));
    this.choices.classes = this.choices.classes.filter(({ ClassID }) => classes.has(ClassID));
    const begun = this.form?.values;
    // Without another one of his class it stays as it is, and is refused when it is saved.
    const ofClass = this.#prepared.filter(({ ClassID }) => !begun || ClassID === begun.ClassID);
    return ofClass.find(({ CustomerID }) => CustomerID === customerId) ?? ofClass[0];
  }

  /**
   * Whether a setting has one of the values that demand a field. Where the company has no rules for the form it demands
   * nothing.
   */
  #demands(setting: string, ...values: number[]): boolean {
    return this.#rules !== undefined && values.includes(this.tolka.getSetting(setting, 0));
  }
  #demandedNumbers(): (keyof CustomerValues)[] {
    return [
      ...(this.#demands('CustomerVatNumberMode', 1, 2) ? (['CustomerVatNumber'] as const) : []),
      ...(this.#demands('OtherRegistrationNumberMode', 2, 3, 5)
        ? (['OtherRegistrationNumber'] as const)
        : []),
    ];
  }

  get isLocationTabVisible(): boolean {
    return this.#rules?.get('GPSLocation')?.isVisible !== false;
  }
  /** Whether the position is shown and not to be changed by hand. */
  get isPlaceLocked(): boolean {
    return this.#rules?.get('GPSLocation')?.isEditable === false;
  }
  get gPSLocationMandatory(): boolean {
    if (this.isPlaceLocked) return false;
    return this.#rules?.get('GPSLocation')?.isMust || this.#demands('ChangeCustomerGpsLocation', 5, 7);
  }

  /** Notes where a new customer is: where he is added. Where the device does not know that, it is chosen on the map. */
  async #takePlace(): Promise<void> {
    const found = this.isLocationTabVisible ? await this.device.getPosition({ silent: true }) : undefined;
    if (!found?.ok || !found.position.LivePosition || this.choice?.isChosen) return;
    this.choice = this.#newChoice();
    this.choice.isChosen = true;
    if (this.isChanged) this.#unsaved.keep();
  }

  // What is missing -------------------------------------------------------------------------------------------------

  /** The fields of a page that must be filled in and are not. */
  missingOn(page: FormPage): readonly CustomerField[] {
    return (this.fields[page] ?? []).filter(
      ({ name, isNeeded }) => isNeeded && isEmpty(this.customerData[name]),
    );
  }
  get isPlaceMissing(): boolean {
    return this.isLocationTabVisible && this.gPSLocationMandatory && !this.place;
  }

  // The fields ------------------------------------------------------------------------------------------------------

  #keys: Record<string, () => unknown> = {
    GeoID: () => this.showGeoAreaScreen(),
    more: () => {
      this.showsMore = !this.showsMore;
    },
    CustomerBarcodeBarcode: () => this.device.showBarcodeScanner(),
    ok: () => this.confirmCustomerNew(),
    edit: () => this.#editPlace(),
    current: () => this.updateCurrentLocation(),
    reset: () => this.resetLocation(),
  };

  async onLabelTap(tap: KeyTap): Promise<void> {
    const act = this.#keys[tap.key];
    if (act) return void (await act());
    const before = { ...this.customerData };
    await this.form.onTap(tap);
    const { ClassID } = this.customerData;
    if (this.isNewCustomer && ClassID !== before.ClassID) this.#takePrepared(ClassID);
    const isChanged = Object.entries(before).some(
      ([name, value]) => this.customerData[name as keyof CustomerValues] !== value,
    );
    if (isChanged) this.#keep();
  }

  onLabelChange({ key, value, input }: LabelChange): void {
    // Numbers are kept in the digits that everybody dials.
    this.form.onChange({ key, value: input.inputMode ? plainDigits(value) : value });
    this.#keep();
  }

  readBarcode(scan: string): void {
    const field = this.form.fields.find(({ name }) => name === 'CustomerBarcode');
    if (!field || field.isLocked) return;
    // Codes that wait for new customers may be printed with a mark of their own.
    const prefixes = ['CustomerNewBarcodePrefix', 'CustomerBarcodePrefix'].map((name) =>
      this.tolka.getSetting(name, ''),
    );
    const prefix = prefixes.find((one) => one && scan.startsWith(one)) ?? '';
    this.customerData.CustomerBarcode = scan.slice(prefix.length);
    this.#keep();
  }

  /** Goes on with a prepared record of another class, since each has its own. What was filled in goes over into it. */
  #takePrepared(classId: number): void {
    const prepared = this.#prepared.find(({ ClassID }) => ClassID === classId);
    if (!prepared) return;
    const typed = this.#typed;
    this.#known = this.#valuesOf(prepared);
    Object.assign(this.customerData, this.#known, typed, { ClassID: classId });
  }

  // Pages -----------------------------------------------------------------------------------------------------------

  async onCustomerNewFilterLabelTap({ key }: KeyTap): Promise<void> {
    if (!key) return;
    if (key === 'Map') await this.showMap();
    else this.FilterID = key as FormPage;
  }

  async showMap(): Promise<void> {
    if (!(await loadMap())) return this.core.showMessage('googleMapNotLoaded');
    this.FilterID = 'Map';
    if (this.isNewCustomer && !this.isPlaceLocked) this.choice ??= this.#newChoice();
  }

  /** Lets the position of a known customer be changed, under the same conditions as elsewhere. */
  async #editPlace(): Promise<void> {
    const { CustomerID } = this.customerData;
    const setting = this.tolka.getCustomerSetting('ChangeCustomerGpsLocation', CustomerID, 1);
    const rule = positionRule(setting, this.#known);
    if (!rule) return this.core.showMessage('NoPrivilegeToAccess');
    if (rule.needsApproval && !(await askForCorrection(this.asker.approvals, CustomerID))) return;
    this.choice = this.#newChoice();
  }

  async updateCurrentLocation(): Promise<void> {
    await this.choice?.takeCurrent({ isLive: true });
  }
  resetLocation(): void {
    this.choice?.reset();
    this.#keep();
  }

  // The area --------------------------------------------------------------------------------------------------------

  showGeoAreaScreen(): void {
    const area = this.tree.find(this.customerData.GeoID);
    if (area) this.tree.choose(area);
    this.isChanged = true;
    this.openPage({ name: 'area', titlebar: { title: 'customerSelectArea', option2: 'titlebarSearch' } });
  }

  onSelectAreaListItemTap({ record }: RecordTap<Area>): void {
    this.tree.choose(record);
  }

  async onSelectAreaConfirmLabelTap({ key }: KeyTap): Promise<void> {
    if (key !== 'Confirm') return;
    if (this.tree.chosen) this.customerData.GeoID = this.tree.chosen.GeoID;
    this.#keep();
    await this.closePage();
  }

  geTitlebarSearchData(text: string): void {
    this.typed = text;
    this.tree.search(text, (area) => this.lan(area, 'GeoDesc'));
  }

  // Saving ----------------------------------------------------------------------------------------------------------

  async confirmCustomerNew(): Promise<void> {
    if (!(await this.#isComplete())) return;
    const {
      app,
      asker: { approvals },
      choices,
      core,
      customerData: values,
      isNewCustomer,
      oldPlace,
      place,
    } = this;
    const route = isNewCustomer
      ? choices.routes.find(({ RouteID }) => RouteID === values.RouteID)
      : undefined;
    const customer = await core.busy('confirmData', () =>
      saveCustomer(app, {
        values,
        place,
        oldPlace,
        route,
        approvals,
        isNewCustomer,
        whenSaved: (tx) => {
          const title = [this.text(texts.newTitle), this.lan(values, 'CustomerDesc')];
          if (isNewCustomer) core.screens.runtime.saved(tx, this, title);
          else this.#unsaved.saved(tx);
        },
      }),
    );
    if (!customer) return;
    this.isChanged = false;
    approvals.restore();
    if (this.menu.menuLevel !== JourneyLevel.Customer) await this.sync.getUploadData();
    if (isNewCustomer) return this.#visit(customer);
    this.#known = { ...values, Latitude: customer.Latitude, Longitude: customer.Longitude };
    this.choice = undefined;
    core.tell('customerSaved');
    await this.menu.refreshMenu();
  }

  /** Whether nothing is missing. Leads to the first field that is. */
  async #isComplete(): Promise<boolean> {
    for (const page of FORM_PAGES) {
      const [missing] = this.missingOn(page);
      if (!missing) continue;
      this.FilterID = page;
      // The key has said what is missing: the cursor is there at once. What is chosen from a list has none.
      if (missing.type === 'text') this.focusField(missing.name);
      else await this.refuseField(missing.name, 'fieldIsMissing', [this.text(missing.label)]);
      return false;
    }
    if (!this.isPlaceMissing) return true;
    await this.showMap();
    await this.core.showMessage('MustChangeGPSCoordinates');
    return false;
  }

  /** Visits the new customer. He is one from now on, whatever becomes of the visit. */
  async #visit(customer: Customer): Promise<void> {
    if (this.menu.menuLevel !== JourneyLevel.Travelling) await this.core.showMessage('newCustomerSaved');
    else if (await mayWork(this)) await startVisit(this, { ...customer, isNew: true });
    this.core.removePanel(this);
  }

  /** Asks before anything typed is lost. True when the user stays. */
  async onBackButtonTap(): Promise<boolean> {
    return this.containerList.length === 0 && !(await this.#mayGiveUp());
  }
  async #mayGiveUp(): Promise<boolean> {
    const isTouched = this.isChanged || this.choice?.isMoved;
    return !isTouched || (await this.core.showConfirmMessage('cancelInvoice')) === true;
  }

  /** The record of another customer is to be corrected. */
  async refreshPanel(config: CustomerFormConfig): Promise<void> {
    const { CustomerID = this.core.getIntSetting('VisitCustomerID', 0) } = config;
    const isOther = !this.isNewCustomer && CustomerID !== this.customerData.CustomerID;
    if (isOther && (await this.#mayGiveUp())) await this.openAnew(config);
  }
}
