/** The documents that the company has refused: which ones, why, and the way to send them again. */
import { html, nothing, type TemplateResult } from 'lit';
import type { App } from '../../app.ts';
import { ScreenController } from '../../core/screens/ScreenController.ts';
import { screen } from '../../core/screens/screen.ts';
import type { Transaction } from '../../data/database/Transaction.ts';
import { sql } from '../../data/sql.ts';
import type { RefusedDocument } from '../../data/sync/upload/refusedDocuments.ts';
import type { Customer } from '../../data/tables/customers.ts';
import { tableByName } from '../../data/tables/index.ts';
import type { OwnerVou } from '../../data/tables/vouchers.ts';
import { icon } from '../../kit/icon.ts';
import { type KeyTap, label } from '../../kit/label.ts';
import { code } from '../../kit/number.ts';
import { blank } from '../../kit/parts.ts';
import texts from './texts.ts';

export class RefusedDocumentsController extends ScreenController {
  documents: ShownDocument[] = [];

  async initPanel(): Promise<void> {
    this.documents = await shownDocuments(this.app);
  }

  async onRefusedDocumentsLabelTap({ key }: KeyTap): Promise<void> {
    if (key !== 'retry') return;
    const sent = await this.sync.retryRefused();
    this.documents = await shownDocuments(this.app);
    // What is refused once more stands here with its reason.
    if (!sent.ok && sent.message && sent.message !== 'missingSyncData')
      await this.core.showMessage(sent.message, sent.params);
  }
}

function refusedDocumentsView(screen: RefusedDocumentsController): TemplateResult {
  const { documents } = screen;
  return html`
    <div class="body">
      ${documents.length === 0 ? blank('check', screen.text(texts.none)) : nothing}
      <ul>${documents.map((document) => documentRow(screen, document))}</ul>
    </div>
    ${
      documents.every(({ place }) => place === 'elsewhere')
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
