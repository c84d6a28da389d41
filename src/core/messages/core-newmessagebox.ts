/**
 * The general message box: a question with more than yes and no for an answer, such as options and pictures. The feature
 * that asks draws it, see `templates.ts`; the box knows what the keys do.
 *
 *   const LabelData = { ChooseOptions: 1 };
 *   const answer = await core.showNewMessageBox({ tplMessage: 'ExitCustomerMessage', LabelData, cancelAutoRemove: true });
 *   if (answer?.key === 'ok') save(answer.data.itemPicturesData);
 */
import { html, type TemplateResult } from 'lit';
import { type LabelTap, label } from '../../kit/label.ts';
import type { Gallery } from '../../merch/general-gallery/merch-generalgallery.ts';
import { ScreenController } from '../screens/ScreenController.ts';
import type { DialogConfig } from '../screens/ScreenStack.ts';
import { screen } from '../screens/screen.ts';
import { drawTemplate } from './templates.ts';

export interface NewMessageBoxOptions<Data extends object> extends DialogConfig {
  /** The name of the template that the box shows. */
  tplMessage: string;
  /** What the template shows. The box adds what is entered, and hands the same object back. */
  LabelData: Data;
  /** The option keys leave the box open. */
  cancelAutoRemove?: boolean;
  /** The message that keeps the box open when "ok" is tapped too early. */
  refusal?(data: Data & MessageBoxData): string | undefined;
}

/** What openers may say besides the data of their template. */
interface Wishes {
  /** The option keys mark what is chosen. */
  ChooseOptions?: 0 | 1;
  /** Whose pictures are taken. */
  CustomerID?: number;
}

/** What is entered. */
export interface MessageBoxData {
  /** One of the three options is chosen, at first the first. */
  button1Active: 0 | 1;
  button2Active: 0 | 1;
  button3Active: 0 | 1;
  itemPicturesData: Gallery | [];
  ImagesCount: number;
  TakeImage: 0 | 1;
}

export interface NewMessageBoxAnswer<Data extends object> {
  key: string;
  data: Data & MessageBoxData;
}

const TAKEN_FOR_A_MESSAGE = 1;

export class NewMessageBoxController<Data extends object = object> extends ScreenController<
  NewMessageBoxOptions<Data>,
  NewMessageBoxAnswer<Data>
> {
  get LabelData(): Data & MessageBoxData {
    return this.config.LabelData as Data & MessageBoxData;
  }

  initPanel(): void {
    Object.assign(this.LabelData, {
      button1Active: 1,
      button2Active: 0,
      button3Active: 0,
      itemPicturesData: [],
      ImagesCount: 0,
      TakeImage: 0,
    } satisfies MessageBoxData);
  }

  async onMessageLabelTap({ key }: Pick<LabelTap, 'key'>): Promise<void> {
    const { LabelData, config } = this;
    if (key === '') return;
    const refusal = key === 'ok' && config.refusal?.(LabelData);
    if (refusal) return this.core.showMessage(refusal);
    if (key === 'TakePicture') return this.#takePictures(LabelData);
    const isOption = key !== 'ok' && key !== 'cancel';
    if (!isOption || !config.cancelAutoRemove) return this.close({ key, data: LabelData });
    this.#choose(key, LabelData);
  }

  #choose(key: string, data: Wishes & MessageBoxData): void {
    if (!data.ChooseOptions) return;
    data.button1Active = key === 'button1' ? 1 : 0;
    data.button2Active = key === 'button2' ? 1 : 0;
    data.button3Active = data.button1Active || data.button2Active ? 0 : 1;
  }

  async #takePictures(data: Wishes & MessageBoxData): Promise<void> {
    const taken = await this.core.addPanelModal('merch-generalgallery', {
      width: '100%',
      height: '100%',
      imageType: TAKEN_FOR_A_MESSAGE,
      data: { CustomerID: data.CustomerID, ImagePicture: data.itemPicturesData },
    });
    if (!taken) return;
    data.itemPicturesData = taken;
    data.ImagesCount = taken.length - 1; // the first entry is their group
    data.TakeImage = data.ImagesCount > 0 ? 1 : 0;
  }

  onBackButtonTap(): true {
    this.close({ key: 'cancel', data: this.LabelData });
    return true;
  }
}

const newMessageBoxView = (box: NewMessageBoxController): TemplateResult =>
  html`<form ${label({ tap: box.onMessageLabelTap })}>
    ${drawTemplate(box.config.tplMessage, box)}
  </form>`;

declare global {
  interface Screens {
    'core-newmessagebox': NewMessageBoxController;
  }
}

export default screen({
  type: 'newmessagebox',
  controller: NewMessageBoxController,
  view: newMessageBoxView,
  stacks: true,
});
