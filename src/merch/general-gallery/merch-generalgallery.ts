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
import type { PictureRank } from '../../data/tables/locations.ts';
import { icon } from '../../kit/icon.ts';
import { type KeyTap, label } from '../../kit/label.ts';
import { blank } from '../../kit/parts.ts';
import { picture } from '../../kit/picture.ts';
import { PictureGrid } from '../../ui/pictures/PictureGrid.ts';
import { PICTURE_RANKS } from '../../ui/pictures/pictureRanks.ts';
import texts from './texts.ts';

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

  ranks: readonly PictureRank[] = [];
  readonly grid = new PictureGrid<Picture>(this, {
    pictures: () => this.pictures,
    change: (pictures) => {
      this.pictures = pictures;
    },
    make: (PictureID): Picture => ({ ...this.grid.newPicture(PictureID), IsSelected: 0, _IsAttachment: 0 }),
    imageType: () => this.config.imageType,
    ranks: () => this.ranks,
    canChange: () => this.canChange,
    takeKey: 'TakePicture',
  });

  async initPanel({ data }: GalleryConfig): Promise<void> {
    this.ranks = await this.data.transaction((tx) => tx.getKept(PICTURE_RANKS));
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

  async #attach(): Promise<void> {
    const { config, core, device } = this;
    const taken = await device.getCameraPicture({ imageType: config.imageType, _IsAttachment: 1 });
    if (!taken) return;
    if (!taken.ok) return core.showMessage(taken.message);
    const { pictureId: PictureID, fileName } = taken;
    const PictureTakeTime = toTolkaString(core.getDate());
    const details = { PictureNotes: null, PictureRankID: null, IsSelected: 0, _IsAttachment: 1 } as const;
    this.pictures = [
      ...this.pictures,
      { PictureID, PictureTakeTime, ...details, ...(fileName && { fileName }) },
    ];
  }

  async onGalleryLabelTap(tap: KeyTap): Promise<void> {
    const { key } = tap;
    if (!this._IsAttachment && (await this.grid.tap(tap))) return;
    if (key === 'TakePicture') return this.#attach();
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

/** Files have names, and pictures their looks. */
function galleryView(gallery: GeneralGalleryController): TemplateResult {
  const { pictures } = gallery;
  const hasFiles = gallery._IsAttachment === 1 || pictures.some(({ fileName }) => fileName);
  const tap = label({ tap: gallery.onGalleryLabelTap });
  const isEmpty = pictures.length === 0;
  return html`
    <div class="body" ${tap}>${hasFiles ? files(gallery) : gallery.grid.tiles()}</div>
    <div class="foot" ${tap}>
      <div class="acts">
        ${gallery._IsAttachment ? attachKey(gallery, isEmpty) : gallery.grid.keys()}
        ${isEmpty ? nothing : html`<button class="btn main" key="Back">${gallery.text('done')}</button>`}
      </div>
    </div>`;
}

const attachKey = (gallery: GeneralGalleryController, isEmpty: boolean) =>
  gallery.canChange
    ? html`<button class="btn ${isEmpty ? 'main' : ''}" key="TakePicture">
        ${icon('attach')} ${gallery.text(isEmpty ? texts.choose : texts.chooseAnother)}
      </button>`
    : nothing;

const files = (gallery: GeneralGalleryController) =>
  gallery.pictures.length === 0
    ? blank('attach', gallery.text(texts.noFiles))
    : gallery.pictures.map((one, index) => fileRow(gallery, one, index + 1));

function fileRow(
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
