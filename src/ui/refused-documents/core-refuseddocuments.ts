/** The documents and pictures that the company has refused: which ones, why, and the way to send them again. */
import { html, nothing, type TemplateResult } from 'lit';
import type { App } from '../../app.ts';
import type { RefusedPicture } from '../../core/images/Images.ts';
import { ScreenController } from '../../core/screens/ScreenController.ts';
import { screen } from '../../core/screens/screen.ts';
import type { Transaction } from '../../data/database/Transaction.ts';
import { sql } from '../../data/sql.ts';
import type { RefusedDocument } from '../../data/sync/upload/refusedDocuments.ts';
import type { Customer } from '../../data/tables/customers.ts';
import { tableByName } from '../../data/tables/index.ts';
import type { VoucherPictureData } from '../../data/tables/visits.ts';
import type { OwnerVou } from '../../data/tables/vouchers.ts';
import { icon } from '../../kit/icon.ts';
import { type KeyTap, label } from '../../kit/label.ts';
import { code } from '../../kit/number.ts';
import { blank } from '../../kit/parts.ts';
import { picture } from '../../kit/picture.ts';
import texts from './texts.ts';

export class RefusedDocumentsController extends ScreenController {
  documents: ShownDocument[] = [];
  pictures: ShownPicture[] = [];

  async initPanel(): Promise<void> {
    this.documents = await shownDocuments(this.app);
    this.pictures = await shownPictures(this.app);
  }
  /** Some were sent again, or cancelled. What is refused once more stands here with its reason. */
  onPanelChange = (): Promise<void> => this.initPanel();

  async onPictureTap({ key }: KeyTap): Promise<void> {
    const PictureID = key;
    const shown = { RecordData: { PictureID }, fieldName: 'PictureID', mediaType: -1, HideDelete: true };
    await this.core.addPanelModal('core-fullimage', shown);
  }

  async onRefusedDocumentsLabelTap({ key }: KeyTap): Promise<void> {
    if (key !== 'retry') return;
    const sent = await this.sync.retryRefused({ uploadImage: this.pictures.length > 0 ? 1 : 0 });
    if (!sent.ok && sent.message && sent.message !== 'missingSyncData')
      await this.core.showMessage(sent.message, sent.params);
  }
}

function refusedDocumentsView(screen: RefusedDocumentsController): TemplateResult {
  const { documents, pictures } = screen;
  const isEmpty = documents.length + pictures.length === 0;
  return html`
    <div class="body">
      ${isEmpty ? blank('check', screen.text(texts.none)) : nothing}
      <ul>${documents.map((document) => documentRow(screen, document))}</ul>
      <ul ${label({ tap: screen.onPictureTap })}>${pictures.map((one) => pictureRow(screen, one))}</ul>
    </div>
    ${
      pictures.length === 0 && documents.every(({ place }) => place === 'elsewhere')
        ? nothing
        : html`<footer class="foot" ${label({ tap: screen.onRefusedDocumentsLabelTap })}>
            <p class="quiet">${screen.text(texts.whatNow)}</p>
            <button class="btn main" key="retry">${icon('up')} ${screen.text(texts.retry)}</button>
          </footer>`
    }`;
}

function documentRow(screen: RefusedDocumentsController, document: ShownDocument): TemplateResult {
  const { kind, number, customer, date, place, total, reason } = document;
  const { core, utils } = screen;
  const advice = core.locale.getMore(reason);
  return html`<li class="row">
    <span class="name">${kind ? html`${screen.lan(kind, 'VouTypeName')} ${code(number)}` : screen.text(texts.otherWork)}</span>
    <span class="end">${total === undefined ? nothing : utils.money(total)}</span>
    <span class="meta">
      <span>${customer ? html`${screen.lan(customer, 'CustomerDesc')} · ` : nothing}${utils.getTimeStamp(date)}</span>
      <span class="state bad">${icon('stop')}${screen.text(reason || texts.noReason)}</span>
      ${advice ? html`<span>${advice}</span>` : nothing}
      ${place === 'here' ? nothing : html`<span>${screen.text(texts[place])}</span>`}
    </span>
  </li>`;
}

function pictureRow(
  screen: RefusedDocumentsController,
  { customer, date, fileName, id, reason }: ShownPicture,
) {
  const known = reason && screen.core.locale.findText(reason);
  return html`<li class="row">
    ${
      fileName
        ? icon('attach', 'lead')
        : html`<button class="lead" key=${id} aria-label=${screen.text(texts.show)}>
            <img class="photo" alt="" ${picture(`images/${id}_`)} />${icon('camera')}
          </button>`
    }
    <span class="name">${fileName ? html`<bdi>${fileName}</bdi>` : screen.text(texts.picture)}</span>
    <span class="meta">
      <span>${customer ? html`${screen.lan(customer, 'CustomerDesc')} · ` : nothing}${date ? screen.utils.getTimeStamp(date) : nothing}</span>
      <span class="state bad">${icon('stop')}${screen.text(known ? reason : texts.notArrived)}</span>
      ${known ? nothing : html`<span>${screen.text(texts.tooLarge)}</span>`}
    </span>
  </li>`;
}

// What a salesman knows a document by ----------------------------------------------------------------------------------

const KIND = sql<OwnerVou, [type: number]>`SELECT * FROM bfrdOwnerVou WHERE VouTypeID = ?`;
const CUSTOMER = sql<Customer, [id: number]>`SELECT * FROM bfrdCustomer WHERE CustomerID = ?`;

/** Its kind and number, for whom he made it, and why it was refused. */
interface ShownDocument {
  /** Nothing for work that is no document, such as a step of the log. */
  kind: OwnerVou | undefined;
  number: string;
  customer: Customer | undefined;
  /** A text of 17 digits. */
  date: string;
  total: number | undefined;
  reason: string;
  place: RefusedDocument['place'];
}

async function shownDocuments({ data, sync }: App): Promise<ShownDocument[]> {
  const refused = await sync.refusedDocuments();
  return data.transaction((tx) => Promise.all(refused.map((document) => describe(tx, document))));
}

async function describe(
  tx: Transaction,
  { table, row, date, place, reason }: RefusedDocument,
): Promise<ShownDocument> {
  const [type = '', number = ''] = tableByName(table)?.document ?? [];
  // The columns of a document begin alike: InvoiceNumber, InvoiceDate, InvoiceTotalVal.
  const subject = number.replace(/Number$/, '');
  const total = row[`${subject}TotalVal`];
  return {
    kind: await tx.getRecord(KIND, Number(row[type] ?? 0)),
    number: String(row[number] ?? ''),
    customer: await tx.getRecord(CUSTOMER, Number(row.CustomerID ?? 0)),
    date: String(row[`${subject}Date`] ?? date),
    total: typeof total === 'number' ? total : undefined,
    reason,
    place,
  };
}

/** A picture or a file, with its name, and of whom it was taken when. */
interface ShownPicture extends RefusedPicture {
  fileName: string | null;
  customer: Customer | undefined;
  date: string | undefined;
}
type PictureFacts = Pick<VoucherPictureData, 'PictureTakeTime' | 'FileName'> & { CustomerID: number | null };
const PICTURE = sql<PictureFacts, [id: string]>`
  SELECT CustomerID, PictureTakeTime, FileName FROM bfruVoucherPicturesData WHERE PictureID = ?1
  UNION ALL SELECT CustomerID, PictureTakeTime, NULL FROM bfruPicturesData WHERE PictureID = ?1 LIMIT 1`;

const shownPictures = ({ core, data }: App): Promise<ShownPicture[]> =>
  data.transaction((tx) =>
    Promise.all(
      core.images.refused.map(async (refused) => {
        const facts = await tx.getRecord(PICTURE, refused.id);
        return {
          ...refused,
          fileName: facts?.FileName ?? null,
          customer: await tx.getRecord(CUSTOMER, facts?.CustomerID ?? 0),
          date: facts?.PictureTakeTime,
        };
      }),
    ),
  );

declare global {
  interface Screens {
    'core-refuseddocuments': RefusedDocumentsController;
  }
}

export default screen({
  type: 'refuseddocuments',
  controller: RefusedDocumentsController,
  view: refusedDocumentsView,
  titlebar: { title: texts.title },
});
