/**
 * The album of one matter: whoever needs pictures opens it, and gets its list back when the user has taken them.
 *
 *   const pictures = await core.addPanelModal('merch-generalgallery', {
 *     imageType: 1, data: { CustomerID, ImagePicture: [] },
 *   });
 */
import { html, nothing, type TemplateResult } from 'lit';
import { texts } from '../../base/translations.ts';
import { type Gallery, type Picture, type PictureGroup, PictureKind } from '../../core/images/album.ts';
import { ScreenController } from '../../core/screens/ScreenController.ts';
import { screen } from '../../core/screens/screen.ts';
import type { Customer } from '../../data/tables/customers.ts';
import type { PictureRank } from '../../data/tables/locations.ts';
import { type KeyTap, label } from '../../kit/label.ts';
import { code } from '../../kit/number.ts';
import { initials } from '../../kit/parts.ts';
import { PictureGrid } from '../../ui/pictures/PictureGrid.ts';
import { PICTURE_RANKS } from '../../ui/pictures/pictureRanks.ts';

const { title } = texts({ title: ['Pictures', 'الصور', 'Photos'] });

interface GalleryConfig {
  /** The kind under which the company gets the pictures. */
  imageType: number;
  /** 1: the pictures are only looked at. */
  canEdit?: 0 | 1;
  data: {
    /** Whom they are about; the visited customer unless said otherwise. */
    CustomerID?: number | undefined;
    /** An earlier answer, to go on with. */
    ImagePicture: Gallery | [];
    /** 1 to attach files of any kind in place of taking pictures. */
    _IsAttachment?: 0 | 1 | undefined;
    /**
     * Called at each change with the same form of list as the final answer, so a caller can save
     * before the album is closed.
     */
    onChange?: ((pictures: Gallery) => unknown) | undefined;
  };
}

/**
 * Holds the group and its pictures apart while the album is open, as the grid deals with pictures
 * only. They are joined again, group first, for `onChange` and for the answer.
 */
export class GeneralGalleryController extends ScreenController<GalleryConfig, Gallery> {
  customerData: Customer | undefined;
  /**
   * Used as it stands when the opener hands in an empty list.
   */
  group: PictureGroup = { PictureGroupIndex: 0, BeforePicList: [], AfterPicList: [] };
  pictures: readonly Picture[] = [];

  ranks: readonly PictureRank[] = [];
  readonly grid = new PictureGrid<Picture>(this, {
    pictures: () => this.pictures,
    // The new list is stored before the opener hears of it, and the grid reads it back through
    // `pictures`.
    change: (pictures) => {
      this.pictures = pictures;
      this.config.data.onChange?.([this.group, ...pictures]);
    },
    // The grid's own fields come first, so those set here win over them. `fileName` is added only
    // where there is one, as for an attached file; a picture without a name lacks the field
    // altogether.
    make: (PictureID, fileName): Picture => ({
      ...this.grid.newPicture(PictureID),
      IsSelected: 0,
      _IsAttachment: this.config.data._IsAttachment ?? 0,
      ...(fileName && { fileName }),
    }),
    imageType: () => this.config.imageType,
    // Undefined sets no limit. For the single kind the grid refuses a second picture with the
    // message `exceededMaximumAllowed`.
    most: () => (this.config.imageType === PictureKind.single ? 1 : undefined),
    ranks: () => this.ranks,
    // Only 1 locks the album; with 0, or when it is left out, pictures can be changed.
    canChange: () => this.config.canEdit !== 1,
    choosesFiles: () => this.config.data._IsAttachment === 1,
    takeKey: 'TakePicture',
  });

  /**
   * Reads the ranks and the customer in one transaction, then takes over what the opener has
   * given.
   */
  async initPanel({ data: { _IsAttachment, CustomerID, ImagePicture } }: GalleryConfig): Promise<void> {
    const { core, data, tolka } = this;
    await data.transaction(async (tx) => {
      this.ranks = await tx.getKept(PICTURE_RANKS);
      // A CustomerID of 0 counts as not given, too, and leads to the visited customer.
      this.customerData = await tolka.getCustomer(tx, CustomerID || core.getIntSetting('VisitCustomerID', 0));
    });
    // Splits an earlier answer: [group, a, b] gives the group and the pictures a and b. From [] no
    // group comes, so the default stays and there are no pictures.
    [this.group = this.group, ...this.pictures] = ImagePicture;
    if (_IsAttachment) this.titlebar = { title: 'attachment' };
  }

  /**
   * The grid is asked first, and Back closes the album only if the grid has not dealt with the tap
   * itself.
   */
  async onGalleryLabelTap(tap: KeyTap): Promise<void> {
    if (!(await this.grid.tap(tap)) && tap.key === 'Back') this.onBackButtonTap();
  }

  /**
   * Closing always answers with a list, so an album without pictures still gives one entry, the
   * group. An opener that counts pictures has to leave out that first entry.
   */
  onBackButtonTap(): true {
    this.close([this.group, ...this.pictures]);
    return true;
  }
}

/**
 * The key that closes the album appears in the foot only once there is a picture; an empty album
 * shows just the grid's keys there.
 */
function galleryView(gallery: GeneralGalleryController): TemplateResult {
  const { customerData, grid, pictures } = gallery;
  return html`
    <div class="body">
      ${customerData ? customerCard(gallery, customerData) : nothing}
      ${grid.tiles()}
    </div>
    <div class="foot" ${label({ tap: gallery.onGalleryLabelTap })}>
      <div class="acts">
        ${grid.keys()}
        ${pictures.length === 0 ? nothing : html`<button class="btn main" key="Back">${gallery.text('done')}</button>`}
      </div>
    </div>`;
}

/**
 * The address is left out with its dot where the customer has none.
 */
function customerCard(gallery: GeneralGalleryController, customer: Customer): TemplateResult {
  const name = gallery.lan(customer, 'CustomerDesc');
  return html`<div class="row">
    <span class="lead" aria-hidden="true">${initials(name)}</span>
    <span class="name"><b>${name}</b></span>
    <span class="meta"><span>${code(customer.CustomerNumber)} ${customer.CustomerAddress && html`· ${customer.CustomerAddress}`}</span></span>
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
  titlebar: { title },
  coversApp: true,
});
