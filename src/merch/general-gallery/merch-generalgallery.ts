/**
 * The album of one matter: whoever needs pictures opens it, and gets its list back when the user has taken them.
 *
 *   const pictures = await core.addPanelModal('merch-generalgallery', {
 *     imageType: 1, data: { CustomerID, ImagePicture: [] },
 *   });
 */
import { html, nothing, type TemplateResult } from 'lit';
import { getDateFormat, toTolkaDate, toTolkaString } from '../../base/dates.ts';
import type { Gallery, Picture, PictureGroup } from '../../core/images/album.ts';
import { TO_DELETE } from '../../core/images/Images.ts';
import { ScreenController } from '../../core/screens/ScreenController.ts';
import { screen } from '../../core/screens/screen.ts';
import { icon } from '../../kit/icon.ts';
import { type KeyTap, label } from '../../kit/label.ts';
import { blank } from '../../kit/parts.ts';
import { picture } from '../../kit/picture.ts';
import texts, * as words from './texts.ts';

interface GalleryConfig {
  /** The kind under which the company gets the pictures. */
  imageType: number;
  /** 1: the pictures are only looked at. */
  canEdit?: 0 | 1;
  data: {
    CustomerID?: number | undefined;
    /** An earlier answer, to go on with. */
    ImagePicture: Gallery | [];
    /** 1 to attach files of any kind in place of taking pictures. */
    _IsAttachment?: 0 | 1 | undefined;
  };
}

export class GeneralGalleryController extends ScreenController<GalleryConfig, Gallery> {
  group: PictureGroup = { PictureGroupIndex: 0, BeforePicList: [], AfterPicList: [] };
  pictures: readonly Picture[] = [];

  initPanel({ data }: GalleryConfig): void {
    const [group = this.group, ...pictures] = data.ImagePicture;
    this.group = group;
    this.pictures = pictures;
    if (this._IsAttachment) this.titlebar = { title: 'attachment' };
  }

  get canChange(): boolean {
    return this.config.canEdit !== 1;
  }

  get _IsAttachment(): 0 | 1 {
    return this.config.data._IsAttachment ?? 0;
  }

  async #takePicture(): Promise<void> {
    const { _IsAttachment, config, core, device } = this;
    const taken = await device.getCameraPicture({ imageType: config.imageType, _IsAttachment });
    if (!taken) return;
    if (!taken.ok) return core.showMessage(taken.message);
    const { pictureId: PictureID, fileName } = taken;
    const PictureTakeTime = toTolkaString(core.getDate());
    const details = { PictureNotes: null, PictureRankID: null, IsSelected: 0, _IsAttachment } as const;
    const picture = { PictureID, PictureTakeTime, ...details, ...(fileName && { fileName }) };
    this.pictures = [...this.pictures, picture];
  }

  async onGalleryLabelTap({ key }: KeyTap): Promise<void> {
    if (key === 'TakePicture') return this.#takePicture();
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
}

function galleryView(gallery: GeneralGalleryController): TemplateResult {
  const { pictures } = gallery;
  const isForFiles = gallery._IsAttachment === 1;
  const { none, take, takeAnother } = isForFiles ? words.files : words.pictures;
  const tap = label({ tap: gallery.onGalleryLabelTap });
  const isEmpty = pictures.length === 0;
  const takeKey = gallery.canChange
    ? html`<button class="btn ${isEmpty ? 'main' : ''}" key="TakePicture">
        ${icon(isForFiles ? 'attach' : 'camera')} ${gallery.text(isEmpty ? take : takeAnother)}
      </button>`
    : nothing;
  return html`
    <div class="body" ${tap}>
      ${isEmpty ? blank(isForFiles ? 'attach' : 'camera', gallery.text(none)) : pictures.map((one, index) => pictureRow(gallery, one, index + 1))}
    </div>
    <div class="foot" ${tap}>
      <div class="acts">
        ${takeKey}
        ${isEmpty ? nothing : html`<button class="btn main" key="Back">${gallery.text('done')}</button>`}
      </div>
    </div>`;
}

function pictureRow(
  gallery: GeneralGalleryController,
  { PictureID, PictureTakeTime, fileName }: Picture,
  place: number,
): TemplateResult {
  const name = fileName ?? gallery.text(texts.picture, place);
  return html`<div class="row" style="align-items: center">
    ${
      fileName
        ? icon('attach', 'lead')
        : html`<img class="lead photo" style="grid-row: 1" alt="" ${picture(`images/${PictureID}`)} />`
    }
    <span class="name"><bdi>${name}</bdi><small>${getDateFormat(toTolkaDate(PictureTakeTime)!, 'HH:mm')}</small></span>
    ${
      gallery.canChange
        ? html`<button class="end btn" key=${`Delete_${PictureID}`} aria-label=${gallery.text(texts.delete, name)}>${icon('delete')}</button>`
        : nothing
    }
  </div>`;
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
  coversApp: true,
});
