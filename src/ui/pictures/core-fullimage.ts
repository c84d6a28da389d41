/**
 * One picture as large as the screen, to look at closely; in a list the fingers go on to the next one. A tap shows what
 * else can be done with it. Where there is no picture, nothing opens.
 */
import { html, nothing, type TemplateResult } from 'lit';
import { ScreenController } from '../../core/screens/ScreenController.ts';
import { screen } from '../../core/screens/screen.ts';
import { type IconName, icon } from '../../kit/icon.ts';
import { type KeyTap, type LabelKeyup, label } from '../../kit/label.ts';
import { picture } from '../../kit/picture.ts';
import texts from './texts.ts';
import { zoom } from './zoom.ts';

interface FullImageConfig {
  /** The record shown. Its picture is named as for `utils.getImageURL`. */
  RecordData?: object;
  fieldName?: string;
  mediaType?: number;
  mediaId?: string | number;
  /** Several records to go through, and the place of the one shown first. */
  PictureList?: readonly object[];
  LocationRecord?: number;
  HideDelete?: boolean;
  /** The picture lies at the address in `PictureID`, not on this device. */
  isResource?: boolean;
  PictureID?: string | number;
  /** Told of each deletion, which is the opener's to carry out, and at the end of the record shown last. */
  configCallback?(what: 'delete' | 'Back', index: number, record: object | undefined): unknown;
}

export class FullImageController extends ScreenController<FullImageConfig> {
  /** The pictures that are still there. */
  pictures: readonly object[] = [];
  index = 0;
  showsControls = false;

  async initPanel({ PictureList, RecordData, LocationRecord = 0, isResource }: FullImageConfig) {
    this.pictures = PictureList ?? (RecordData ? [RecordData] : []);
    this.index = LocationRecord;
    const isThere = isResource || (this.fileName && (await this.readFile(this.fileName)));
    return isThere ? undefined : this.refuse();
  }

  get record(): object | undefined {
    return this.pictures[this.index];
  }

  /** The picture itself, also where lists show its thumbnail. */
  get fileName(): string {
    const { fieldName = '', mediaType, mediaId } = this.config;
    const name = this.utils.getImageURL(this.record, fieldName, mediaType, mediaId);
    return name.startsWith('images/') ? name.replace(/_$/, '') : name.split('?', 1)[0]!;
  }

  async onFullImageLabelTap({ key }: KeyTap): Promise<void> {
    if (key === 'Back') this.onBackButtonTap();
    else if (key === 'Delete') await this.#delete();
    else if (key === 'PrevLocation') this.go(-1);
    else if (key === 'NextLocation') this.go(1);
    else this.showsControls = !this.showsControls;
  }

  onFullImageLabelKeyup({ event }: LabelKeyup): void {
    const isForward = event.key === (this.core.LangDir === 'RTL' ? 'ArrowLeft' : 'ArrowRight');
    if (event.key.startsWith('Arrow')) this.go(isForward ? 1 : -1);
  }

  go(step: 1 | -1): void {
    if (this.index + step in this.pictures) this.index += step;
  }

  async #delete(): Promise<void> {
    const { core, index, record } = this;
    if (!(await core.showConfirmMessage('DeleteSelctedPictures', [1]))) return;
    this.pictures = this.pictures.filter((one) => one !== record);
    this.index = Math.min(index, this.pictures.length - 1);
    this.showsControls = false;
    if (this.pictures.length === 0) this.close();
    await this.config.configCallback?.('delete', index, record);
  }

  onBackButtonTap(): true {
    this.close();
    this.run(() => this.config.configCallback?.('Back', this.index, this.record));
    return true;
  }
}

function fullImageView(viewer: FullImageController): TemplateResult {
  const { config, fileName, index, pictures, showsControls } = viewer;
  const isRtl = viewer.core.LangDir === 'RTL';
  const swipe = (to: 'left' | 'right'): void =>
    viewer.run(() => viewer.go((to === 'left') === isRtl ? -1 : 1));
  const tool = (key: string, name: IconName, text: keyof typeof texts | 'back', isPossible = true) =>
    html`<button class="tool" key=${key} ?disabled=${!isPossible}
      aria-label=${viewer.text(text === 'back' ? text : texts[text])}>${icon(name)}</button>`;
  const isOne = pictures.length < 2;
  return html`<div class="stage whole" tabindex="0" autofocus
    ${label({ tap: viewer.onFullImageLabelTap, keyup: viewer.onFullImageLabelKeyup })}>
    <div class="held" key="Image" ${zoom(viewer.record, swipe)}>
      ${
        config.isResource
          ? html`<img alt="" src=${String(config.PictureID)} />`
          : html`<img alt=${viewer.text(texts.picture, index + 1)} ${picture(fileName)} />`
      }
    </div>
    <div class="over">
      ${tool('Back', 'back', 'back')}<span></span>
      ${showsControls && config.configCallback && !config.HideDelete ? tool('Delete', 'delete', 'deleteThis') : nothing}
    </div>
    ${
      isOne
        ? nothing
        : html`<div class="over last">
            ${showsControls ? tool('PrevLocation', 'previous', 'previous', index > 0) : nothing}
            <bdi dir="ltr" role="status">${index + 1} / ${pictures.length}</bdi>
            ${showsControls ? tool('NextLocation', 'next', 'next', index < pictures.length - 1) : nothing}
          </div>`
    }
  </div>`;
}

declare global {
  interface Screens {
    'core-fullimage': FullImageController;
  }
}

export default screen({
  type: 'fullimage',
  controller: FullImageController,
  view: fullImageView,
  titlebar: { title: texts.title, hideTitlebar: true },
  coversApp: true,
});
