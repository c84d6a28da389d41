/**
 * The album of one matter: whoever needs pictures opens it, and gets its list back when the user has taken them.
 *
 *   const pictures = await core.addPanelModal('merch-generalgallery', {
 *     width: '100%', height: '100%', imageType: 1, data: { CustomerID, ImagePicture: [] },
 *   });
 */
import { html, nothing, type TemplateResult } from 'lit';
import { getDateFormat, toTolkaDate, toTolkaString } from '../../base/dates.ts';
import { TO_DELETE } from '../../core/images/Images.ts';
import { ScreenController } from '../../core/screens/ScreenController.ts';
import { screen } from '../../core/screens/screen.ts';
import { icon } from '../../kit/icon.ts';
import { type LabelTap, label } from '../../kit/label.ts';
import { blank } from '../../kit/parts.ts';
import texts from './texts.ts';

export interface Picture {
  /** Its file is `images/<PictureID>`. */
  PictureID: string;
  PictureTakeTime: string;
  PictureNotes: string | null;
  PictureRankID: number | null;
  IsSelected: 0 | 1;
  _IsAttachment: 0 | 1;
}

/** Stands first in the list. */
interface PictureGroup {
  PictureGroupIndex: number;
  BeforePicList: readonly Picture[];
  AfterPicList: readonly Picture[];
}

export type Gallery = readonly [PictureGroup, ...Picture[]];

interface GalleryConfig {
  /** The kind under which the company gets the pictures. */
  imageType: number;
  data: {
    CustomerID?: number | undefined;
    /** An earlier answer, to go on with. */
    ImagePicture: Gallery | [];
  };
}

export class GeneralGalleryController extends ScreenController<GalleryConfig, Gallery> {
  group: PictureGroup = { PictureGroupIndex: 0, BeforePicList: [], AfterPicList: [] };
  pictures: readonly Picture[] = [];
  /** The addresses under which the view finds the files, by picture. */
  readonly addresses = new Map<string, string>();

  async initPanel({ data }: GalleryConfig): Promise<void> {
    const [group = this.group, ...pictures] = data.ImagePicture;
    this.group = group;
    this.pictures = pictures;
    for (const { PictureID } of pictures) await this.#open(PictureID);
  }

  /** Comes from the camera. */
  async addPicture(file: Blob): Promise<void> {
    const { config, core, device } = this;
    const PictureID = crypto.randomUUID();
    const fileData = new Uint8Array(await file.arrayBuffer());
    const kept = await device.writeFile({ fileName: `images/${PictureID}`, fileData });
    if (!kept.ok) return core.showMessage(kept.message);
    core.images.addImage(PictureID, config.imageType);
    await this.#open(PictureID);
    const PictureTakeTime = toTolkaString(core.getDate());
    const details = { PictureNotes: null, PictureRankID: null, IsSelected: 0, _IsAttachment: 0 } as const;
    this.pictures = [...this.pictures, { PictureID, PictureTakeTime, ...details }];
  }

  async #open(pictureId: string): Promise<void> {
    const content = await this.app.platform.storage.files.read(`images/${pictureId}`);
    if (content)
      this.addresses.set(pictureId, URL.createObjectURL(new Blob([content as Uint8Array<ArrayBuffer>])));
  }

  onGalleryLabelTap({ key }: Pick<LabelTap, 'key'>): void {
    if (key === 'Back') this.onBackButtonTap();
    const dropped = this.pictures.find(({ PictureID }) => key === `Delete_${PictureID}`);
    if (!dropped) return;
    this.core.images.setImageStatus(dropped.PictureID, TO_DELETE);
    this.pictures = this.pictures.filter((picture) => picture !== dropped);
  }

  onBackButtonTap(): true {
    this.close([this.group, ...this.pictures]);
    return true;
  }

  onRemovePanel(): void {
    for (const address of this.addresses.values()) URL.revokeObjectURL(address);
  }
}

function galleryView(gallery: GeneralGalleryController): TemplateResult {
  const { pictures } = gallery;
  const tap = label({ tap: gallery.onGalleryLabelTap });
  const isEmpty = pictures.length === 0;
  return html`
    <div class="body" ${tap}>
      ${isEmpty ? blank('camera', gallery.text(texts.none)) : pictures.map((picture, index) => pictureRow(gallery, picture, index + 1))}
    </div>
    <div class="foot" ${tap}>
      <div class="acts">
        ${cameraButton(gallery)}
        ${isEmpty ? nothing : html`<button class="btn main" key="Back">${gallery.text(texts.done)}</button>`}
      </div>
    </div>`;
}

function pictureRow(
  gallery: GeneralGalleryController,
  { PictureID, PictureTakeTime }: Picture,
  place: number,
): TemplateResult {
  return html`<div class="row" style="align-items: center">
    <img class="lead" width="72" height="72" style="grid-row: 1; object-fit: cover" alt="" src=${gallery.addresses.get(PictureID) ?? ''} />
    <span class="name">${gallery.text(texts.picture, place)}<small>${getDateFormat(toTolkaDate(PictureTakeTime)!, 'HH:mm')}</small></span>
    <button class="end btn" key=${`Delete_${PictureID}`} aria-label=${gallery.text(texts.delete, place)}>${icon('delete')}</button>
  </div>`;
}

/** A browser opens the camera for a file input, which phones show as the camera and desktops as a choice of files. */
function cameraButton(gallery: GeneralGalleryController): TemplateResult {
  const open = (event: Event): void =>
    ((event.currentTarget as Element).nextElementSibling as HTMLInputElement).click();
  const take = (event: Event): void => {
    const input = event.target as HTMLInputElement;
    const file = input.files?.[0];
    if (file) gallery.run(() => gallery.addPicture(file));
    // The same file may be chosen again.
    input.value = '';
  };
  const isFirst = gallery.pictures.length === 0;
  return html`<button class="btn ${isFirst ? 'main' : ''}" key="TakePicture" @click=${open}>
      ${icon('camera')} ${gallery.text(isFirst ? texts.take : texts.takeAnother)}
    </button>
    <input type="file" accept="image/*" capture="environment" hidden @change=${take} />`;
}

declare global {
  interface Screens {
    'merch-generalgallery': GeneralGalleryController;
  }
}

export default screen({
  type: 'generalgallery',
  controller: GeneralGalleryController,
  view: galleryView,
  titlebar: { title: texts.title },
});
