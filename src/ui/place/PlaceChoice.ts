/** A place that is chosen on a map: the map is moved below a pin, or the device tells where it is. `placeView.ts` draws it. */
import './texts.ts';
import { type GeoPoint, getDistance, isValidLocation } from '../../base/geoPoint.ts';
import type { ScreenController } from '../../core/screens/ScreenController.ts';
import type { Customer } from '../../data/tables/customers.ts';

type Placed = Pick<Customer, 'Latitude' | 'Longitude'>;

export const placeOf = ({ Latitude, Longitude }: Placed): GeoPoint | undefined =>
  isValidLocation(Latitude, Longitude) ? { latitude: Latitude!, longitude: Longitude! } : undefined;

/** The metres by which a map may miss a place to which it glides: it comes to rest on a whole pixel beside it. */
const BESIDE = 3;
/** Rounds to a tenth of a metre, which is finer than any device can tell. */
const round = (degrees: number): number => Math.round(degrees * 1e6) / 1e6;

export class PlaceChoice {
  /** The place below the pin; nothing as long as nobody has chosen one. */
  place: GeoPoint | undefined;
  /** What the map is to show. */
  seek: GeoPoint | undefined;
  /** Somebody has put the pin where it stands, or the device has found itself there. */
  isChosen = false;

  readonly #screen: ScreenController;
  readonly #stored: GeoPoint | undefined;
  readonly #first: GeoPoint | undefined;
  readonly #changed: ((place: GeoPoint) => unknown) | undefined;

  /** Begins at the stored place, else where the user is. `changed` is told of each place to which the pin comes. */
  constructor(
    screen: ScreenController,
    stored: GeoPoint | undefined,
    changed?: (place: GeoPoint) => unknown,
  ) {
    this.#screen = screen;
    this.#stored = stored;
    this.#changed = changed;
    this.#first = stored ?? ownPlace(screen);
    this.#go(this.#first);
  }

  /** Whether there is something to save. */
  get isNew(): boolean {
    const { place } = this;
    return place?.latitude !== this.#stored?.latitude || place?.longitude !== this.#stored?.longitude;
  }

  /** Whether there is something to lose. What went straight north or east was an idle finger. */
  get isMoved(): boolean {
    const { place } = this;
    return place?.latitude !== this.#first?.latitude && place?.longitude !== this.#first?.longitude;
  }

  readonly moved = (to: GeoPoint): void => {
    const { place } = this;
    if (place && getDistance(to.latitude, to.longitude, place.latitude, place.longitude) < BESIDE) return;
    this.place = { latitude: round(to.latitude), longitude: round(to.longitude) };
    this.isChosen = true;
    // A map that is drawn anew begins here. To the present one the same object is no new wish.
    if (this.seek) Object.assign(this.seek, this.place);
    this.#changed?.(this.place);
  };

  reset(): void {
    this.isChosen = false;
    this.#go(this.#stored);
  }

  /** Takes the place where the device is. Where it does not know, the user is told. */
  async takeCurrent({ isLive = false } = {}): Promise<boolean> {
    const { core, device } = this.#screen;
    const found = await device.getPosition();
    if (!found) return false;
    const place = found.ok && (found.position.LivePosition || !isLive) && ownPlace(this.#screen);
    if (place) {
      this.isChosen = true;
      this.#go(place);
    } else
      await core.showMessage(found.ok ? (isLive ? 'VISTCUSTGPSNotWork' : 'positionUnknown') : found.message);
    return Boolean(place);
  }

  #go(place: GeoPoint | undefined): void {
    this.place = place;
    // Each wish is a new object, or the map would take it for the last one.
    this.seek = place && { ...place };
    if (place) this.#changed?.(place);
  }
}

/** Where the user is, as far as his device knows. */
export function ownPlace({ device }: ScreenController): GeoPoint | undefined {
  const { latitude, longitude } = device.lastPosition;
  return isValidLocation(latitude, longitude) ? { latitude, longitude } : undefined;
}
