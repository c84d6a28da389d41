/**
 * A place that is no customer's, such as a street with a poster: a few words for it, and where it lies on the map. The words are enough
 * where the device has neither a position nor a network.
 */
import { html, type TemplateResult } from 'lit';
import { type GeoPoint, isValidLocation } from '../../../base/geoPoint.ts';
import { ScreenController } from '../../../core/screens/ScreenController.ts';
import { screen } from '../../../core/screens/screen.ts';
import { icon } from '../../../kit/icon.ts';
import { type KeyTap, type LabelChange, label } from '../../../kit/label.ts';
import { PlaceChoice } from '../../../ui/place/PlaceChoice.ts';
import { placeMap } from '../../../ui/place/placeView.ts';
import placeTexts from '../../../ui/place/texts.ts';
import type { AlbumPlace } from './askAlbumPlace.ts';
import texts from './texts.ts';

interface AlbumPlaceConfig {
  /** The place that holds now. */
  current?: AlbumPlace | undefined;
}

export class AlbumPlaceController extends ScreenController<AlbumPlaceConfig, AlbumPlace> {
  note = '';
  choice!: PlaceChoice;
  /** The street and number below the pin, as far as somebody tells them. */
  address: string | undefined;

  /** The place whose address was asked last; answers about earlier ones come too late. */
  #asked: GeoPoint | undefined;

  initPanel({ current }: AlbumPlaceConfig): void {
    this.note = current?.SideImageLocationNote ?? '';
    const { SideImageSelectedLatitude: latitude = null, SideImageSelectedLongitude: longitude = null } =
      current ?? {};
    const stored = isValidLocation(latitude, longitude)
      ? { latitude: latitude!, longitude: longitude! }
      : undefined;
    this.choice = this.#choose(stored);
    if (!stored) this.run(() => this.#findMe());
  }

  #choose(stored?: GeoPoint): PlaceChoice {
    return new PlaceChoice(this, stored, (place) => this.run(() => this.#findAddress(place)));
  }

  /** The device may have been elsewhere when it looked last. Nobody waits for it. */
  async #findMe(): Promise<void> {
    const found = await this.device.getPosition({ silent: true });
    if (found?.ok && !this.choice.isChosen) this.choice = this.#choose();
  }

  async #findAddress(place: GeoPoint): Promise<void> {
    this.#asked = place;
    this.address = this.#knownAddress(place);
    const address = this.address ?? (await this.sync.getStreetAddress(place));
    if (this.#asked === place) this.address = address;
  }

  /** Of the place that holds now, also without a network. */
  #knownAddress({ latitude, longitude }: GeoPoint): string | undefined {
    const { current } = this.config;
    const isCurrent =
      current?.SideImageSelectedLatitude === latitude && current.SideImageSelectedLongitude === longitude;
    return (isCurrent && current.SideImageLocationAddress) || undefined;
  }

  onPlaceLabelChange({ key, value }: LabelChange): void {
    if (key === 'note') this.note = value;
  }

  async onPlaceLabelTap({ key }: KeyTap): Promise<void> {
    if (key === 'current') await this.choice.takeCurrent();
    if (key === 'choose') await this.#save();
  }

  async #save(): Promise<void> {
    const SideImageLocationNote = this.note.trim();
    if (!SideImageLocationNote) return this.refuseField('note', 'EnterImageLocation');
    const { place } = this.choice;
    this.close({
      CustomerID: null,
      CustomerDescLan1: null,
      CustomerDescLan2: null,
      CustomerDescLan3: null,
      CustomerDescLan4: null,
      SideImageLocationNote,
      SideImageSelectedLatitude: place?.latitude ?? null,
      SideImageSelectedLongitude: place?.longitude ?? null,
      SideImageLocationAddress: this.address ?? null,
    });
  }

  async onBackButtonTap(): Promise<boolean> {
    const isChanged =
      this.note.trim() !== (this.config.current?.SideImageLocationNote ?? '') || this.choice.isMoved;
    return isChanged && !(await this.core.showConfirmMessage('cancelChanges'));
  }
}

function albumPlaceView(dialog: AlbumPlaceController): TemplateResult {
  const { address, choice, note } = dialog;
  const { onPlaceLabelChange: input, onPlaceLabelTap: tap } = dialog;
  return html`<div class="body">${placeMap(dialog, choice, undefined)}</div>
    <form class="foot" ${label({ tap, input })}>
      <p class="state">${icon('pin')}<bdi>${address ?? dialog.text(texts.moveMap)}</bdi></p>
      <label class="field">${dialog.text(texts.note)}
        <span class="entry"><input key="note" dir="auto" maxlength="200" autocomplete="off"
          placeholder=${dialog.text(texts.example)} .value=${note} /></span>
      </label>
      <div class="acts">
        <button type="button" class="btn" key="current">${icon('locate')}${dialog.text(placeTexts.current)}</button>
        <button class="btn main" key="choose" submitButton>${dialog.text('choose')}</button>
      </div>
    </form>`;
}

declare global {
  interface Screens {
    'merch-albumplace': AlbumPlaceController;
  }
}

export default screen({
  type: 'albumplace',
  controller: AlbumPlaceController,
  view: albumPlaceView,
  coversApp: true,
  titlebar: { title: 'nonCustomerImageLocation' },
});
