/**
 * The general message box: a question with more than yes and no for an answer, such as options, a note and pictures. The
 * feature that asks draws it, see `question.ts`; the box knows what the keys do.
 *
 *   const LabelData = { ChooseOptions: 1 };
 *   const answer = await core.showNewMessageBox({ tplMessage: 'ExitCustomerMessage', LabelData, cancelAutoRemove: true });
 *   if (answer?.key === 'ok') save(answer.data.itemPicturesData);
 */
import { html, type TemplateResult } from 'lit';
import { type KeyTap, type LabelChange, label } from '../../kit/label.ts';
import { countPictures, type Gallery, PictureKind, showAlbum } from '../images/album.ts';
import { ScreenController } from '../screens/ScreenController.ts';
import type { DialogConfig } from '../screens/ScreenStack.ts';
import { screen } from '../screens/screen.ts';
import { toInt } from '../utils/numbers.ts';
import { drawTemplate } from './question.ts';
import { complaintsOf, complaintsText, type ReportedComplaints } from './questionEntries.ts';

export interface NewMessageBoxOptions<Data extends object> extends DialogConfig {
  /** The name of the template that the box shows. */
  tplMessage: string;
  /** What the template shows. It stays as it is: what was entered comes with the answer. */
  LabelData: Data;
  /** The option keys leave the box open. */
  cancelAutoRemove?: boolean;
  /** Told of the option keys that leave the box open; may change what is shown. */
  onOption?(key: string, data: Data & MessageBoxData): unknown;
  /** The message that keeps the box open when "ok" is tapped too early, where it needs some with its parameters. */
  refusal?(data: Data & MessageBoxData): Notice | string | undefined | Promise<Notice | string | undefined>;
}

interface Notice {
  message: string;
  params?: readonly unknown[];
}

/** What openers may say besides the data of their template. */
interface Wishes extends ReportedComplaints {
  /** The option keys mark what is chosen. */
  ChooseOptions?: 0 | 1;
  /** Whose pictures are taken. */
  CustomerID?: number;
  /** 1 to attach files in place of taking pictures. */
  _IsAttachment?: 0 | 1;
  /** Whether to print is not for the user to say. */
  disableAutoPrint?: boolean;
}

/** What is entered, for which the opener may give a beginning. */
export interface MessageBoxData {
  /** Which of the three options is chosen, at first the first. */
  button1Active: 0 | 1;
  button2Active: 0 | 1;
  button3Active: 0 | 1;
  itemPicturesData: Gallery | [];
  ImagesCount: number;
  TakeImage: 0 | 1;
  Notes: string | null;
  ReferenceNumber: string | null;
  PrintChecked: 0 | 1;
  /** Begins with the last reading, below which no new one is right. */
  SpeedMeter: number | undefined;
  PreviousSpeedMeter: number | undefined;
  /** What was typed into any other field. */
  EnteredVal: string;
}

export interface NewMessageBoxAnswer<Data extends object> {
  key: string;
  data: Data & MessageBoxData;
}

/** What the keys ask that are not an answer yet. */
type Entry = 'Notes' | 'ReferenceNumber' | 'TakePicture' | 'CheckPrint';

export class NewMessageBoxController<Data extends object = object> extends ScreenController<
  NewMessageBoxOptions<Data>,
  NewMessageBoxAnswer<Data>
> {
  LabelData!: Data & MessageBoxData;
  /** What this key copies is on the clipboard. */
  copiedBy: string | undefined;

  initPanel({ LabelData }: NewMessageBoxOptions<Data>): void {
    const PreviousSpeedMeter = this.core.getIntSetting('PreviousSpeedMeter');
    this.LabelData = {
      Notes: null,
      ReferenceNumber: null,
      PrintChecked: 0,
      EnteredVal: '',
      ...LabelData,
      SpeedMeter: PreviousSpeedMeter,
      PreviousSpeedMeter,
      button1Active: 1,
      button2Active: 0,
      button3Active: 0,
      itemPicturesData: [],
      ImagesCount: 0,
      TakeImage: 0,
    };
  }

  readonly #entries: Record<
    Entry,
    (data: Wishes & MessageBoxData) => Promise<Partial<MessageBoxData> | undefined>
  > = {
    Notes: async ({ Notes }) => {
      const asked = await this.tolka.showMoreInfo({ labelTitle: 'noteMessage', PaymentNote: Notes });
      return asked && { Notes: asked.PaymentNote ?? null };
    },
    ReferenceNumber: ({ ReferenceNumber }) =>
      this.tolka.showMoreInfo({ labelTitle: 'referenceNumberMessage', ReferenceNumber }),
    TakePicture: async ({ CustomerID, itemPicturesData, _IsAttachment }) => {
      const album = { kind: PictureKind.message, pictures: itemPicturesData, CustomerID, _IsAttachment };
      const taken = await showAlbum(this.app, album);
      const ImagesCount = countPictures(taken ?? []);
      return taken && { itemPicturesData: taken, ImagesCount, TakeImage: ImagesCount > 0 ? 1 : 0 };
    },
    CheckPrint: async ({ PrintChecked, disableAutoPrint }) =>
      disableAutoPrint ? undefined : { PrintChecked: PrintChecked ? 0 : 1 },
  };

  async onMessageLabelTap({ key }: Pick<KeyTap, 'key'>): Promise<void> {
    const { LabelData, config } = this;
    if (key === '') return;
    const complaints = complaintsOf(key, LabelData as ReportedComplaints);
    if (complaints) return this.#copy(key, complaintsText(complaints));
    if (key in this.#entries) {
      Object.assign(LabelData, await this.#entries[key as Entry](LabelData));
      return;
    }
    const refusal = key === 'ok' && (await config.refusal?.(LabelData));
    if (refusal) {
      const { message, params } = typeof refusal === 'string' ? { message: refusal } : refusal;
      return this.core.showMessage(message, params);
    }
    const isOption = key !== 'ok' && key !== 'cancel';
    if (!isOption || !config.cancelAutoRemove) return this.close({ key, data: LabelData });
    await config.onOption?.(key, LabelData);
    choose(key, LabelData);
  }

  async #copy(key: string, text: string): Promise<void> {
    this.copiedBy = (await this.device.copyToClipboard(text)) ? key : undefined;
  }

  onMessageLabelChange({ key, value }: Pick<LabelChange, 'key' | 'value'>): void {
    if (key !== 'SpeedMeter') this.LabelData.EnteredVal = value;
    else this.LabelData.SpeedMeter = value.trim() ? toInt(value) : undefined;
  }

  onBackButtonTap(): true {
    this.close({ key: 'cancel', data: this.LabelData });
    return true;
  }
}

function choose(key: string, data: Wishes & MessageBoxData): void {
  if (!data.ChooseOptions) return;
  data.button1Active = key === 'button1' ? 1 : 0;
  data.button2Active = key === 'button2' ? 1 : 0;
  data.button3Active = data.button1Active || data.button2Active ? 0 : 1;
}

const newMessageBoxView = (box: NewMessageBoxController): TemplateResult => {
  const { onMessageLabelTap: tap, onMessageLabelChange: change } = box;
  return html`<form ${label({ tap, change, input: change })}>${drawTemplate(box.config.tplMessage, box)}</form>`;
};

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
