/**
 * The pictures of one record, side by side: taken, looked at and deleted. Confirming and leaving both hand them over.
 *
 *   const answer = await core.addPanelModal('core-camera', {
 *     screenTitle, imageType: 2, itemPicturesData: item.pictures,
 *   });
 *   if (answer?.changed) item.pictures = answer.pictures;
 */
import { html, nothing, type TemplateResult } from 'lit';
import { TO_DELETE } from '../../core/images/Images.ts';
import { ScreenController } from '../../core/screens/ScreenController.ts';
import { screen } from '../../core/screens/screen.ts';
import { icon } from '../../kit/icon.ts';
import { type KeyTap, label } from '../../kit/label.ts';
import { blank } from '../../kit/parts.ts';
import { picture } from '../../kit/picture.ts';
import texts from './texts.ts';

export interface PictureOfList {
  /** Its file is `images/<PictureID>`. */
  PictureID: string;
}

export interface PictureList {
  changed: boolean;
  pictures: readonly PictureOfList[];
}

interface PictureListConfig {
  itemPicturesData?: readonly PictureOfList[];
  screenTitle?: string;
  /** The kind under which the company gets the pictures. */
  imageType: number;
  /** The issue of a market survey, which limits its own pictures. */
  itemData?: { MSIssuePictureMaxVal?: number };
  /** 0 to look at them only. */
  AllowTakePicture?: 0 | 1;
}

const MARKET_SURVEY = 6;

export class PictureListController extends ScreenController<PictureListConfig, PictureList> {
  pictures: readonly PictureOfList[] = [];
  Changed = false;
  #selected = new Set<PictureOfList>();

  initPanel({ itemPicturesData = [], screenTitle }: PictureListConfig): void {
    this.pictures = [...itemPicturesData];
    if (screenTitle) this.titlebar = { ...this.definition.titlebar, title: screenTitle };
  }

  get selectedItemsCount(): number {
    return this.#selected.size;
  }
  isSelected(one: PictureOfList): boolean {
    return this.#selected.has(one);
  }

  async onCameraLabelTap({ key }: KeyTap): Promise<void> {
    if (key === 'capture') await this.#capture();
    else if (key === 'delete') await this.#delete();
    else if (key === 'confirm') this.onBackButtonTap();
  }

  /** While pictures are being selected, a tap goes on with that. */
  async onPicturesListTap({ key }: KeyTap): Promise<void> {
    const [index, isMark] = key.split('_');
    const tapped = this.pictures[Number(index)];
    if (!key || !tapped) return;
    if (isMark || this.selectedItemsCount > 0) this.#toggle(tapped);
    else {
      await this.core.addPanelModal('core-fullimage', {
        PictureList: this.pictures,
        LocationRecord: Number(index),
        HideDelete: true,
        fieldName: 'PictureID',
        mediaType: -1,
      });
    }
  }

  onPicturesListTapHold({ key }: KeyTap): void {
    const held = this.pictures[Number.parseInt(key, 10)];
    if (held && this.selectedItemsCount === 0) this.#toggle(held);
  }

  #toggle(one: PictureOfList): void {
    if (!this.#selected.delete(one)) this.#selected.add(one);
  }

  async #capture(): Promise<void> {
    const { imageType, itemData } = this.config;
    const isIssue = imageType === MARKET_SURVEY;
    const most = isIssue
      ? (itemData?.MSIssuePictureMaxVal ?? 0)
      : this.tolka.getSetting('MaximumNumberOfMerchandisingPictures', 1);
    if (this.pictures.length >= most)
      return this.core.showMessage(isIssue ? 'ExceedPictureMaxVal' : 'exceededMaximumAllowed', [most]);
    const taken = await this.device.getCameraPicture({ imageType });
    if (!taken) return;
    if (!taken.ok) return this.core.showMessage(taken.message);
    this.pictures = [...this.pictures, { PictureID: taken.pictureId }];
    this.Changed = true;
  }

  async #delete(): Promise<void> {
    const count = this.selectedItemsCount;
    if (count === 0) return this.core.showMessage('SelectPicturesFirst');
    if (!(await this.core.showConfirmMessage('DeleteSelctedPictures', [count]))) return;
    for (const { PictureID } of this.#selected) this.core.images.setImageStatus(PictureID, TO_DELETE);
    this.pictures = this.pictures.filter((one) => !this.#selected.has(one));
    this.#selected.clear();
    this.Changed = true;
  }

  onBackButtonTap(): true {
    this.close({ changed: this.Changed, pictures: this.pictures });
    return true;
  }
}

function pictureListView(list: PictureListController): TemplateResult {
  const isEmpty = list.pictures.length === 0;
  const mayTake = list.config.AllowTakePicture !== 0;
  const take = html`<button class="btn ${isEmpty ? 'main' : ''}" key="capture"
    aria-label=${list.text(isEmpty ? texts.take : texts.takeAnother)}>${icon('camera')}${isEmpty ? list.text(texts.take) : nothing}</button>`;
  return html`<div class="body">
      ${isEmpty ? blank('camera', list.text(texts.none)) : pictureTiles(list)}
    </div>
    <div class="foot"><div class="acts" ${label({ tap: list.onCameraLabelTap })}>
      ${
        isEmpty || !mayTake
          ? nothing
          : html`<button class="btn" key="delete" aria-label=${list.text(texts.delete)}>${icon('delete')}</button>`
      }
      ${mayTake ? take : nothing}
      ${isEmpty && mayTake ? nothing : html`<button class="btn main" key="confirm">${list.text('done')}</button>`}
    </div></div>`;
}

const pictureTiles = (list: PictureListController): TemplateResult =>
  html`<ul class="photos" ${label({ tap: list.onPicturesListTap, taphold: list.onPicturesListTapHold })}>
    ${list.pictures.map(
      (one, index) => html`<li>
        <button key=${index} aria-label=${list.text(texts.picture, index + 1)}>
          <img class="photo" alt="" ${picture(`images/${one.PictureID}`)} />
        </button>
        <button class="spot" key=${`${index}_mark`} aria-pressed=${list.isSelected(one)}
          aria-label=${list.text(texts.select, index + 1)}>${icon('check')}</button>
      </li>`,
    )}
  </ul>`;

declare global {
  interface Screens {
    'core-camera': PictureListController;
  }
}

export default screen({
  type: 'camera',
  controller: PictureListController,
  view: pictureListView,
  titlebar: { title: texts.title },
  coversApp: true,
});
