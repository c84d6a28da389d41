/**
 * Who brings or fetches goods, and what else is noted of them: the number and the date of the customer's papers, a note, pictures and files. One
 * dialog asks for them, and what the company insists on is asked before the document is saved:
 *
 *   readonly details = new DeliveryDetails(this, {
 *     customer: () => this.CustomerID,
 *     isReferenceNeeded: () => …,
 *     needPerson: [3, 5, 7, 9],
 *     onChange: () => this.unsaved.keep(),
 *   });
 *   async initPanel() { await this.details.load(kept?.details); … }
 *   onRemovePanel = (): Promise<void> => this.details.leave();
 */
import { messages, texts } from '../base/translations.ts';
import type { ScreenController } from '../core/screens/ScreenController.ts';
import { sql } from '../data/sql.ts';
import type { DeliveryPerson } from '../data/tables/invoiceDeliveries.ts';
import type { Check } from '../ui/asking/agree.ts';
import { albumOf, dropUnusedPictures, picturesIn, type VoucherPicture } from './pictures.ts';

const words = texts({
  details: ['Details', 'التفاصيل', 'Détails'],
  person: ['Delivery person', 'مندوب التسليم', 'Livreur'],
});

messages({
  MustEnterReferenceNo: [
    'A reference number is needed',
    'الرقم المرجعي مطلوب',
    'Il faut un numéro de référence',
  ],
  MustSelectDeliveryPerson: ['Who is the delivery person?', 'من هو مندوب التسليم؟', 'Qui est le livreur ?'],
});

export interface NotedDetails {
  DeliveryPersonID: number | null;
  reference: string | null;
  referenceDate: string | null;
  note: string | null;
  pictures: readonly VoucherPicture[];
  files: readonly VoucherPicture[];
}

export const NO_DETAILS: NotedDetails = {
  DeliveryPersonID: null,
  reference: null,
  referenceDate: null,
  note: null,
  pictures: [],
  files: [],
};

interface DetailsConfig {
  /** Whose pictures are taken. */
  customer: () => number;
  isReferenceNeeded: () => boolean;
  /** The values of `DeliveryPersonSelectionMode` with which a person has to be chosen. */
  needPerson: readonly number[];
  onChange: () => unknown;
}

const PEOPLE = sql<DeliveryPerson>`SELECT * FROM bfrdDeliveryPerson ORDER BY Id`;

export class DeliveryDetails {
  noted = NO_DETAILS;
  people: readonly DeliveryPerson[] = [];
  readonly #screen: ScreenController;
  readonly #config: DetailsConfig;
  /** All that the document has shown since it was opened. */
  readonly #pictures = new Set<string>();

  constructor(screen: ScreenController, config: DetailsConfig) {
    this.#screen = screen;
    this.#config = config;
  }

  /** `saved` are those of the document that is changed. */
  async load(kept: NotedDetails | undefined, saved = NO_DETAILS): Promise<void> {
    this.#note(saved);
    this.#note(kept ?? saved);
    this.people = await this.#screen.data.transaction((tx) => tx.getKept(PEOPLE));
  }

  #note(noted: NotedDetails): void {
    this.noted = noted;
    for (const { PictureID } of [...noted.pictures, ...noted.files]) this.#pictures.add(PictureID);
  }

  get person(): string {
    const found = this.people.find(
      ({ DeliveryPersonID }) => DeliveryPersonID === this.noted.DeliveryPersonID,
    );
    return found ? this.#screen.lan(found, 'DeliveryPersonDesc') : '';
  }

  async ask(): Promise<void> {
    const { noted } = this;
    const answer = await this.#screen.tolka.showOptions({
      labelTitle: words.details,
      labelSubTitle: words.person,
      rows: this.people,
      valueField: 'DeliveryPersonID',
      displayField: 'DeliveryPersonDesc',
      value: noted.DeliveryPersonID,
      CustomerID: this.#config.customer(),
      RTVRefNumber: noted.reference,
      RTVReferenceDate: noted.referenceDate,
      RTVRefNotes: noted.note,
      VoucherImages: albumOf(noted.pictures),
      AttachemntsImages: albumOf(noted.files),
      onPictures: (name, pictures) =>
        this.#change({ [name === 'VoucherImages' ? 'pictures' : 'files']: picturesIn(pictures) }),
    });
    if (!answer) {
      if (this.noted !== noted) this.#change(noted);
      return;
    }
    this.#change({
      DeliveryPersonID: (answer.value as number | null | undefined) ?? null,
      reference: answer.RTVRefNumber?.trim() || null,
      referenceDate: answer.RTVReferenceDate ?? null,
      note: answer.RTVRefNotes || null,
      pictures: picturesIn(answer.VoucherImages),
      files: picturesIn(answer.AttachemntsImages),
    });
  }
  #change(noted: Partial<NotedDetails>): void {
    this.#note({ ...this.noted, ...noted });
    this.#config.onChange();
  }

  /** What is missing is asked for, and then it goes on. */
  get checks(): readonly Check<object>[] {
    const { isReferenceNeeded, needPerson } = this.#config;
    const { core, tolka } = this.#screen;
    const isNoted =
      (message: string, isMissing: () => boolean): Check<object> =>
      () =>
        isMissing()
          ? {
              message,
              ask: async () => {
                await core.showMessage(message);
                await this.ask();
                return !isMissing();
              },
            }
          : undefined;
    return [
      isNoted('MustEnterReferenceNo', () => isReferenceNeeded() && !this.noted.reference),
      isNoted(
        'MustSelectDeliveryPerson',
        () =>
          needPerson.includes(tolka.getSetting('DeliveryPersonSelectionMode', 1)) &&
          this.noted.DeliveryPersonID === null,
      ),
    ];
  }

  async reset(): Promise<void> {
    this.noted = NO_DETAILS;
    await this.leave();
  }

  /** The document is saved or given up: pictures that it does not show go. */
  leave(): Promise<void> {
    return dropUnusedPictures(this.#screen.app, [...this.#pictures]);
  }
}
