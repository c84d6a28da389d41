/**
 * The pictures of one record, side by side: taken, looked at and deleted. Confirming and leaving both hand them over.
 *
 *   const answer = await core.addPanelModal('core-camera', {
 *     screenTitle, imageType: 2, itemPicturesData: item.pictures,
 *   });
 *   if (answer?.changed) item.pictures = answer.pictures;
 */
import { html, nothing, type TemplateResult } from 'lit';
import { ScreenController } from '../../core/screens/ScreenController.ts';
import { screen } from '../../core/screens/screen.ts';
import { type KeyTap, label } from '../../kit/label.ts';
import { PictureGrid } from './PictureGrid.ts';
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
  readonly grid = new PictureGrid<PictureOfList>(this, {
    pictures: () => this.pictures,
    change: (pictures) => {
      this.pictures = pictures;
      this.Changed = true;
    },
    make: (PictureID) => ({ PictureID }),
    imageType: () => this.config.imageType,
    most: () => this.#most,
    tooMany: () => (this.#isIssue ? 'ExceedPictureMaxVal' : 'exceededMaximumAllowed'),
    canChange: () => this.config.AllowTakePicture !== 0,
  });

  initPanel({ itemPicturesData = [], screenTitle }: PictureListConfig): void {
    this.pictures = [...itemPicturesData];
    if (screenTitle) this.titlebar = { ...this.definition.titlebar, title: screenTitle };
  }

  get #isIssue(): boolean {
    return this.config.imageType === MARKET_SURVEY;
  }
  get #most(): number {
    return this.#isIssue
      ? (this.config.itemData?.MSIssuePictureMaxVal ?? 0)
      : this.tolka.getSetting('MaximumNumberOfMerchandisingPictures', 1);
  }

  async onCameraLabelTap(tap: KeyTap): Promise<void> {
    if (!(await this.grid.tap(tap)) && tap.key === 'confirm') this.onBackButtonTap();
  }

  onBackButtonTap(): true {
    this.close({ changed: this.Changed, pictures: this.pictures });
    return true;
  }
}

const pictureListView = (list: PictureListController): TemplateResult => html`
  <div class="body">${list.grid.tiles()}</div>
  <div class="foot"><div class="acts" ${label({ tap: list.onCameraLabelTap })}>
    ${list.grid.keys()}
    ${
      list.pictures.length === 0 && list.config.AllowTakePicture !== 0
        ? nothing
        : html`<button class="btn main" key="confirm">${list.text('done')}</button>`
    }
  </div></div>`;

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
