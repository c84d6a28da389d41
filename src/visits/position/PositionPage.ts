/**
 * Where a customer is, as a page of a list of customers: how to get there, and the correction of his position. The company
 * decides who may correct what.
 */
import './texts.ts';
import type { App } from '../../app.ts';
import type { GeoPoint } from '../../base/geoPoint.ts';
import type { Page, ScreenController } from '../../core/screens/ScreenController.ts';
import type { Directions } from '../../data/sync/mapService.ts';
import type { Customer } from '../../data/tables/customers.ts';
import type { KeyTap } from '../../kit/label.ts';
import { Approvals } from '../../ui/access-card/Approvals.ts';
import { ownPlace, PlaceChoice, placeOf } from '../../ui/place/PlaceChoice.ts';
import type { ListedCustomer } from '../lists/queries.ts';
import { insertPosition, moveCustomer, type PositionRule, positionRule } from './customerPosition.ts';

export const MapMode = { View: 1, Edit: 2, Directions: 3 } as const;
type Mode = (typeof MapMode)[keyof typeof MapMode];

export class PositionPage implements Page {
  readonly name = 'position';
  readonly titlebar;
  readonly customer: ListedCustomer;
  mapMode: Mode = MapMode.View;
  /** What the map is to show while nothing is chosen on it. */
  seek: GeoPoint | undefined;
  way: Extract<Directions, { ok: true }> | undefined;
  /** The new place, while the position is being corrected. */
  choice: PlaceChoice | undefined;

  readonly #screen: ScreenController;
  #rule: PositionRule = {};
  #approvals: Approvals;

  /** The position is only looked at, since the company does not take a correction of it from here. */
  readonly isFixed: boolean;

  constructor(screen: ScreenController, customer: ListedCustomer, { isFixed = false } = {}) {
    this.#screen = screen;
    this.customer = customer;
    this.isFixed = isFixed;
    this.#approvals = new Approvals(screen.app);
    this.titlebar = { title: 'editCustomerLocation', subtitle: screen.lan(customer, 'CustomerDesc') };
    this.#show(MapMode.View);
  }

  /** Where the customer is known to be. */
  get place(): GeoPoint | undefined {
    return placeOf(this.customer);
  }
  get me(): GeoPoint | undefined {
    return ownPlace(this.#screen);
  }

  #show(mode: Mode): void {
    this.mapMode = mode;
    this.choice = mode === MapMode.Edit ? new PlaceChoice(this.#screen, this.place) : undefined;
    if (mode !== MapMode.Directions) this.way = undefined;
    this.seek = mode === MapMode.Directions ? undefined : (this.place ?? this.me);
  }

  /** A position that was moved is not left by accident. */
  readonly confirmContainer = async (): Promise<boolean> =>
    !this.choice?.isMoved || (await this.#screen.core.showConfirmMessage('cancelInvoice')) === true;

  #keys: Record<string, () => unknown> = {
    edit: () => this.#edit(),
    direction: () => this.#findWay(),
    navigate: () => (this.place ? this.#screen.device.navigate(this.place) : this.#sayUnknown()),
    current: () => this.choice?.takeCurrent(),
    reset: () => this.choice?.reset(),
    back: async () => (await this.confirmContainer()) && this.#show(MapMode.View),
    save: () => this.#save(),
  };

  readonly onCustomerMapLabelTap = ({ key }: KeyTap): unknown => this.#keys[key]?.();

  #sayUnknown(): Promise<void> {
    return this.#screen.core.showMessage('noCustomerLocation');
  }

  async #findWay(): Promise<void> {
    const { core, device, sync } = this.#screen;
    await device.getPosition();
    if (!this.me) return core.showMessage('noCurrentLocation');
    if (!this.place) return this.#sayUnknown();
    const { me, place } = this;
    const found = await core.busy('findingDirections', () => sync.getDirections(me, place));
    if (!found.ok) return core.showMessage(found.message, found.params);
    this.way = found;
    this.#show(MapMode.Directions);
  }

  async #edit(): Promise<void> {
    const { app, core, tolka } = this.#screen;
    const { CustomerID } = this.customer;
    const setting = tolka.getCustomerSetting('ChangeCustomerGpsLocation', CustomerID, 1);
    const rule = positionRule(setting, this.customer);
    if (!rule) return core.showMessage('NoPrivilegeToAccess');
    this.#approvals = new Approvals(app);
    if (rule.needsApproval && !(await askForCorrection(this.#approvals, CustomerID))) return;
    this.#rule = rule;
    this.#show(MapMode.Edit);
  }

  async #save(): Promise<void> {
    const { app, core } = this.#screen;
    const { customer, choice } = this;
    if (!choice || !(await core.showConfirmMessage('ConfirmChangeCustomerGPS'))) return;
    const { place } = choice;
    const { isUsedAtOnce = false, needsPlace } = this.#rule;
    // The map still shows the whole world: nobody has chosen anything.
    if (!place || (needsPlace && !place.latitude && !place.longitude))
      return core.showMessage('MustChangeGPSCoordinates');

    const correction = { customer, place, approvals: this.#approvals, isUsedAtOnce, keepsEarlier: false };
    if (await savePosition(app, correction)) this.#show(MapMode.View);
  }
}

// Corrections, also of other screens ----------------------------------------------------------------------------------

/** Asks a supervisor whether positions may be corrected. Answers nothing when nobody has allowed it, which the user knows. */
export const askForCorrection = (approvals: Approvals, CustomerID: number | null = null) =>
  approvals.ask('CHNGCUSCOORD', {
    messageCode: 'ChangeCustomerLocation',
    ACCustomField3: CustomerID,
  });

interface Correction {
  /** The customer, who has the new position afterwards where that is used at once. */
  customer: Pick<Customer, 'CustomerID' | 'Latitude' | 'Longitude'>;
  place: GeoPoint;
  /** Who allowed it, where that was needed. */
  approvals: Approvals;
  isUsedAtOnce: boolean;
  /** The company also gets what was noted of him on this device before. */
  keepsEarlier: boolean;
}

/** Saves a position that was corrected by hand. True when it is durable; where not, the user knows why. */
export const savePosition = (app: App, correction: Correction): Promise<boolean> =>
  app.core.busy('updateCustomerLocation', async () => {
    const { customer, place, isUsedAtOnce, keepsEarlier } = correction;
    if (!(await writeCorrection(app, correction))) return false;
    if (isUsedAtOnce) Object.assign(customer, { Latitude: place.latitude, Longitude: place.longitude });
    if (!keepsEarlier) await app.sync.getUploadData();
    return true;
  });

function writeCorrection(app: App, correction: Correction): Promise<true | undefined> {
  const { customer, place, approvals, isUsedAtOnce, keepsEarlier } = correction;
  const { CustomerID, Latitude, Longitude } = customer;
  return app.tolka.saveDocument<true>(async (tx, save) => {
    await insertPosition(tx, CustomerID, place, { date: save.date, keepsEarlier });
    const from = [Latitude, Longitude] as const;
    const to = [place.latitude, place.longitude] as const;
    const { code } = approvals;
    await save.demand(app.action.onEditCustomerLocation(tx, code, CustomerID, ...from, ...to, save.date));
    await approvals.save(tx);
    if (isUsedAtOnce) await moveCustomer(tx, CustomerID, place);
    return true;
  });
}
