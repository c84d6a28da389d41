/**
 * The shelves of a customer, as the company knows them, and new ones: made from a template, with the goods that belong there and the questionnaires
 * that are asked. The company has reserved numbers for them, so they can be worked with at once.
 */
import type { Right } from '../../core/product/privileges.ts';
import { ScreenController } from '../../core/screens/ScreenController.ts';
import type { Transaction } from '../../data/database/Transaction.ts';
import { sql } from '../../data/sql.ts';
import type { Item } from '../../data/tables/items.ts';
import type { Location, LocationItem, LocationTemplate } from '../../data/tables/locations.ts';
import { itemsWithCode } from '../../documents/ItemList.ts';
import { UnsavedWork } from '../../documents/UnsavedWork.ts';
import type { KeyTap, LabelChange } from '../../kit/label.ts';
import type { RecordTap } from '../../kit/list.ts';
import { searchBy } from '../../kit/search.ts';
import { UserAsker } from '../../ui/asking/UserAsker.ts';
import { Form } from '../../ui/form/Form.ts';
import { showPlan } from '../tracking/showPlan.ts';
import {
  itemFields,
  type LocationValues,
  locationFields,
  readChoices,
  type ShelfChoices,
  valuesOf,
} from './locationFields.ts';
import { FREE_NUMBER, saveLocation } from './saveLocation.ts';
import texts from './texts.ts';

/** Those that are not in use come last: they can be taken into use again. */
const LOCATIONS = sql<Location, [customerId: number]>`
  SELECT * FROM bfrdLocation WHERE CustomerID = ?
  ORDER BY LocationRecordStatusID IS 'D', LocationSequence IS NULL, LocationSequence, LocationID`;
const TEMPLATES = sql<LocationTemplate>`SELECT * FROM bfrdLocationTemplate ORDER BY LocationTemplateID`;
const ITEMS = sql<Item>`SELECT * FROM bfrdItem WHERE ItemKindID = 1 ORDER BY ItemNumber`;
const ON_SHELF = sql<LocationItem, [locationId: number]>`SELECT * FROM bfrdLocationItem WHERE LocationID = ?`;
const GROUPS = sql<SurveyGroup>`SELECT * FROM bfrdMSGroup ORDER BY MSGroupID`;
const ASKED = sql<{ MSGroupID: number }, [locationId: number]>`
  SELECT MSGroupID FROM bfrdMSGroupLocation WHERE LocationID = ?`;

interface SurveyGroup {
  MSGroupID: number;
  MSGroupDescLan1: string | null;
}
/** What is said of an item on the shelf. */
export type ItemSettings = Omit<LocationItem, 'LocationID' | 'ItemID'>;
const NO_SETTINGS: ItemSettings = {
  ItemDefaultCountingMode: null,
  ItemDefaultCheckStatus: null,
  ItemDefaultStatus: null,
  ItemMustExist: null,
  ShelfTypeID: null,
  ItemOccupancyValue: null,
  ItemDefaultQty: null,
  ItemNumberOfFacings: null,
  ItemPrice: null,
};

export class LocationController extends ScreenController {
  readonly asker = new UserAsker(this.app);
  choices!: ShelfChoices;
  locations: readonly Location[] = [];
  templates: readonly LocationTemplate[] = [];
  all: readonly Item[] = [];
  surveyGroups: readonly SurveyGroup[] = [];
  searchtext = '';
  chosen: 'locations' | 'templates' = 'locations';

  /** The shelf in work: a new one has no number yet. */
  LocationID: number | undefined;
  startedAt: Date | undefined;
  form: Form<LocationValues> | undefined;
  items = new Map<number, ItemSettings>();
  groups = new Set<number>();
  itemForm: Form<ItemSettings> | undefined;
  #item: Item | undefined;

  readonly unsaved = new UnsavedWork(this, {
    entered: () => ({
      LocationID: this.LocationID,
      values: this.form?.values,
      startedAt: this.startedAt?.getTime(),
      items: [...this.items],
      groups: [...this.groups],
    }),
    isMissed: (isChanged) => isChanged && this.form !== undefined,
    question: () => 'cancelChanges',
  });

  right = (): Right => ({ makes: ['LOCATIONTRACK'] });

  async initPanel(): Promise<unknown> {
    if (this.tolka.isHoliday()) return this.refuse('NoPrivilegeToAccess');
    await this.core.busy('loadingLocations', () => this.data.transaction((tx) => this.#read(tx)));
    const kept = this.unsaved.takeUp();
    this.openPage({ name: 'locations', titlebar: this.definition.titlebar });
    if (!kept?.values) return undefined;
    this.items = new Map(kept.items);
    this.groups = new Set(kept.groups);
    this.startedAt = kept.startedAt ? new Date(kept.startedAt) : undefined;
    this.#openForm(kept.values, kept.LocationID);
    return undefined;
  }

  async #read(tx: Transaction): Promise<void> {
    this.locations = await tx.getData(LOCATIONS, this.core.getIntSetting('VisitCustomerID', 0));
    this.templates = await tx.getKept(TEMPLATES);
    this.all = await tx.getKept(ITEMS);
    this.surveyGroups = await tx.getData(GROUPS);
    this.choices = await readChoices(tx);
  }

  // The shelves, and what new ones are made from --------------------------------------------------------------------

  onTabsTap({ key }: KeyTap): void {
    if (key === 'locations' || key === 'templates') this.chosen = key;
  }

  async showLocation({ record: location }: RecordTap<Location>): Promise<void> {
    const { LocationID } = location;
    await this.data.transaction(async (tx) => {
      const placed = await tx.getData(ON_SHELF, LocationID);
      this.items = new Map(placed.map(({ ItemID, LocationID: _, ...settings }) => [ItemID, settings]));
      this.groups = new Set((await tx.getData(ASKED, LocationID)).map(({ MSGroupID }) => MSGroupID));
    });
    this.#openForm(valuesOf(location, 'LocationDesc'), LocationID);
  }

  async showLocationTemplate({ record: template }: RecordTap<LocationTemplate>): Promise<void> {
    if (!(await this.data.transaction((tx) => tx.getRecord(FREE_NUMBER))))
      return this.core.showMessage('NoFreeLocation');
    this.items = new Map();
    this.groups = new Set();
    this.startedAt = this.core.getDate();
    this.#openForm(valuesOf(template, 'LocationTemplateDesc'), undefined);
  }

  #openForm(values: LocationValues, LocationID: number | undefined): void {
    this.LocationID = LocationID;
    this.form = new Form<LocationValues>(this, locationFields(this.choices), values);
    const title = LocationID ? texts.editLocation : texts.newLocation;
    this.openPage({ name: 'form', titlebar: { title }, confirmContainer: () => this.#mayLeave() });
  }

  async #mayLeave(): Promise<boolean> {
    if (this.form && !(await this.unsaved.mayGiveUp())) return false;
    this.form = undefined;
    this.unsaved.keep();
    return true;
  }

  // The form --------------------------------------------------------------------------------------------------------

  async onFormTap(tap: KeyTap): Promise<void> {
    const { LocationRecordStatusID: before } = this.form!.values;
    if (tap.key === 'items' || tap.key === 'survey') return this.#openList(tap.key);
    if (tap.key === 'plan') return showPlan(this, this.form!.values);
    if (tap.key === 'save') return this.#save();
    await this.form!.onTap(tap);
    const { LocationRecordStatusID: now } = this.form!.values;
    if (now !== before && !(await this.#mayActivate())) this.form!.values.LocationRecordStatusID = before;
    this.unsaved.keep();
  }
  onFormChange(change: LabelChange): void {
    this.form!.onChange(change);
    this.unsaved.keep();
  }

  /** Some companies let nobody take a shelf out of use, or back into it, without a supervisor. */
  async #mayActivate(): Promise<boolean> {
    if (this.tolka.getSetting('AllowDisableLocations', 1) !== 0) return true;
    const details = {
      messageCode: 'ACTIVATELOCTNMessage',
      covers: 'all',
    } as const;
    return (await this.asker.approvals.ask('ACTIVATELOCTN', details)) !== undefined;
  }

  async #openList(name: 'items' | 'survey'): Promise<void> {
    if (name === 'survey' && this.surveyGroups.length === 0) return this.core.showMessage('NoSurveys');
    this.searchtext = '';
    this.openPage({ name, titlebar: { title: texts[name] } });
  }

  /** Whether another shelf of the customer has this code. */
  #isTaken(code: string | null): boolean {
    return this.locations.some((one) => one.LocationBarcode === code && one.LocationID !== this.LocationID);
  }

  async #save(): Promise<void> {
    const { core } = this;
    const { values } = this.form!;
    if (!values.LocationDescLan1?.trim()) return this.refuseField('LocationDescLan1', 'LocationNeedsName');
    if (values.LocationBarcode && this.#isTaken(values.LocationBarcode))
      return this.refuseField('LocationBarcode', 'UniqueBarcode');
    if (!(await core.showConfirmMessage('ConfirmNewLocation', [values.LocationDescLan1]))) return;
    const saved = await saveLocation(this.app, this.asker.approvals, {
      values,
      LocationID: this.LocationID,
      startedAt: this.startedAt,
      items: this.items,
      groups: this.groups,
      whenSaved: this.unsaved.saved,
    });
    if (!saved) return;
    // What was allowed was for this one.
    this.asker.approvals.restore();
    this.form = undefined;
    this.unsaved.keep();
    await this.data.transaction((tx) => this.#read(tx));
    core.tell('locationSaved', [values.LocationDescLan1]);
    this.chosen = 'locations';
    await this.closePage();
  }

  // Its goods -------------------------------------------------------------------------------------------------------

  readonly #search = searchBy<Item>((item) => [this.lan(item, 'ItemName'), item.ItemNumber]);
  /** Those that are there come first. */
  get listed(): readonly Item[] {
    const found = this.searchtext ? this.#search(this.searchtext)(this.all) : this.all;
    const isThere = ({ ItemID }: Item) => this.items.has(ItemID);
    return [...found.filter(isThere), ...found.filter((item) => !isThere(item))];
  }
  onSearchChange({ value }: LabelChange): void {
    this.searchtext = value;
  }

  onItemListItemTap({ key, record }: RecordTap<Item>): void {
    if (key === 'Checked') {
      if (!this.items.delete(record.ItemID)) this.items.set(record.ItemID, NO_SETTINGS);
      this.unsaved.keep();
      return;
    }
    this.#item = record;
    const settings = this.items.get(record.ItemID) ?? NO_SETTINGS;
    this.itemForm = new Form<ItemSettings>(this, itemFields(this.choices), settings);
    const before = JSON.stringify(settings);
    this.openPage({
      name: 'item',
      titlebar: { title: this.lan(record, 'ItemName') },
      confirmContainer: () => {
        if (JSON.stringify(this.itemForm!.values) !== before) this.#takeItem();
        return true;
      },
    });
  }
  async onItemFormTap(tap: KeyTap): Promise<void> {
    if (tap.key !== 'ok') return this.itemForm!.onTap(tap);
    this.#takeItem();
    await this.closePage();
  }
  /** Of what something is said, that stands on the shelf. */
  #takeItem(): void {
    this.items.set(this.#item!.ItemID, { ...this.itemForm!.values });
    this.unsaved.keep();
  }
  onItemFormChange(change: LabelChange): void {
    this.itemForm!.onChange(change);
  }

  onSurveyTap({ record }: RecordTap<SurveyGroup>): void {
    if (!this.groups.delete(record.MSGroupID)) this.groups.add(record.MSGroupID);
    this.unsaved.keep();
  }

  // Scans -----------------------------------------------------------------------------------------------------------

  async readBarcode(code: string): Promise<void> {
    const { core } = this;
    const at = this.page?.name;
    if (at === 'locations') {
      const location = this.locations.find(({ LocationBarcode }) => LocationBarcode === code);
      if (location) await this.showLocation({ key: '', record: location });
      else await core.showMessage('InvalidBarcode', [code]);
    } else if (at === 'form') {
      if (this.#isTaken(code)) return core.showMessage('UniqueBarcode');
      this.form!.values.LocationBarcode = code;
      this.unsaved.keep();
    } else if (at === 'items') {
      const [found] = await itemsWithCode(this.app, code, this.all);
      if (!found) return core.showMessage('InvalidBarcode', [code]);
      if (!this.items.has(found.item.ItemID)) this.items.set(found.item.ItemID, NO_SETTINGS);
      this.unsaved.keep();
    }
  }

  onBackButtonTap = (): Promise<boolean> => this.unsaved.stays();
}
