/** Draws the questions of a supervisor, and what the company knows of the customer. */
import { html, nothing, type TemplateResult } from 'lit';
import { diffDays, toTolkaDate } from '../../base/dates.ts';
import { type IconName, icon } from '../../kit/icon.ts';
import { label } from '../../kit/label.ts';
import { list } from '../../kit/list.ts';
import { code, num } from '../../kit/number.ts';
import { fact } from '../../kit/parts.ts';
import type { RecordName } from '../checks/recordTypes.ts';
import texts from './texts.ts';
import type { YesNoController as Screen } from './YesNoController.ts';

/**
 * Picks the drawing by the name of the page, so every name that the controller opens needs an
 * entry here. There has to be a page already, which is why #show opens 'questions' before anything
 * else.
 */
export function yesNoView(screen: Screen): TemplateResult {
  const pages = {
    questions: questionsPage,
    invoice: invoicePage,
    receipt: receiptPage,
    visits: visitsPage,
    outstanding: outstandingPage,
    openInvoice: openInvoicePage,
  };
  return pages[screen.page!.name as keyof typeof pages](screen);
}

/**
 * Open questions come first and the settled ones below them, as rows that cannot be tapped. When
 * all are settled there is no footer either, since nothing is left to save.
 */
function questionsPage(screen: Screen): TemplateResult {
  const { questions, settled } = screen;
  const hasOpen = questions.survey.questions.length > 0;
  return html`<div class="body">
      ${hasOpen ? questions.view() : nothing}
      ${settled.map(({ answer, question }) => {
        const choice = question.choices.find(({ MSChoiceID }) => answer.choices?.includes(MSChoiceID));
        const said = [choice && screen.lan(choice, 'MSChoiceDesc'), answer.value, answer.note].filter(
          Boolean,
        );
        return html`<div class="row past">
          <span class="name">${screen.lan(question, 'MSIssueDesc')}<small class="lines"><bdi>${said.join(' · ')}</bdi></small></span>
          ${icon('check', 'end')}
        </div>`;
      })}
    </div>
    ${
      hasOpen
        ? html`<footer class="foot" ${label({ tap: screen.onConfirmButtonTap })}>
            <div class="acts">
              <div class="figure" role="status"><span>${screen.text(texts.answered)}</span>
                ${num(`${questions.survey.answered.length} / ${questions.survey.questions.length}`)}</div>
              <button class="btn main" key="confirmButton" submitButton>${screen.text(texts.save)}</button>
            </div>
          </footer>`
        : nothing
    }`;
}

// What the company knows --------------------------------------------------------------------------------------------------

/** The checks beside which it can be asked, and what it tells then. */
const ASKED: Partial<Record<RecordName, readonly [IconName, keyof typeof texts]>> = {
  FieldLastInvoice: ['invoice', 'invoice'],
  FieldLastCollection: ['cash', 'receipt'],
  FieldVisitedConsistently: ['calendar', 'visits'],
  FieldCreditBalance: ['sync', 'refresh'],
};

/**
 * Draws what stands beside a question, called by the question list through the facts option.
 * Nothing is drawn for a check that has no entry in ASKED or where the company may not be asked.
 * The outer label sends both buttons to onToldTap, which tells them apart by key.
 */
export function toldFacts(screen: Screen, record: RecordName): TemplateResult | typeof nothing {
  const asked = ASKED[record];
  if (!asked || !screen.canAsk) return nothing;
  const [name, text] = asked;
  const isBalance = record === 'FieldCreditBalance';
  // Null means unknown, and 0 is a known balance. With null the button offers to ask and no figure
  // is shown; with 0 the amount is drawn and the button only refreshes it.
  const isUnknown = isBalance && screen.balance === null;
  return html`<div ${label({ tap: screen.onToldTap })}>
    ${
      isBalance && screen.balance !== null
        ? html`<div class="pack"><div class="figure"><span>${screen.text(texts.balance)}</span>${screen.utils.money(screen.balance)}</div></div>`
        : nothing
    }
    <div class="chips">
      <button class="chip" key="refreshButton">${icon(name)}${screen.text(isUnknown ? texts.askBalance : texts[text])}</button>
      ${isBalance ? html`<button class="chip" key="outstandingButton">${icon('due')}${screen.text(texts.outstanding)}</button>` : nothing}
    </div>
  </div>`;
}

/**
 * Each row is one sold item and repeats the number, date and total of its invoice. An item that
 * the device does not know is shown by its number alone, without a quantity, because unitText
 * needs the item.
 */
function invoicePage(screen: Screen): TemplateResult {
  const lines = screen.told.invoice;
  // The first row speaks for the whole invoice. It is there, because #look opens this page only
  // with at least one row.
  const { InvoiceDate, InvoiceNumber, InvoiceTotalVal } = lines[0]!;
  return html`<div class="body">
    <div class="pack"><div class="figure hero">
      <span>${code(InvoiceNumber)} · ${screen.utils.dayText(InvoiceDate)}</span>${screen.utils.money(InvoiceTotalVal)}
    </div></div>
    ${list({
      rows: lines,
      row: ({ InvoiceItemQty, InvoiceItemTotalVal, ItemID, item }) => html`<div class="row">
        <span class="name">${item ? screen.lan(item, 'ItemName') : code(ItemID)}
          ${item ? html`<small>${screen.utils.unitText(item, InvoiceItemQty)}</small>` : nothing}</span>
        <span class="end">${screen.utils.money(InvoiceItemTotalVal)}</span>
      </div>`,
    })}
  </div>`;
}

function receiptPage(screen: Screen): TemplateResult {
  // Only the first receipt is drawn. As with the invoice, the page is not opened for an empty
  // list.
  const { ReceiptDate, ReceiptNumber, ReceiptTotalVal } = screen.told.receipt[0]!;
  return html`<div class="body"><div class="pack">
    <div class="figure hero">
      <span>${code(ReceiptNumber)} · ${screen.utils.dayText(ReceiptDate)}</span>${screen.utils.money(ReceiptTotalVal)}
    </div>
  </div></div>`;
}

/**
 * Each visit shows its date, who made it and how many days ago that was.
 */
const visitsPage = (screen: Screen): TemplateResult =>
  html`<div class="body">${list({
    rows: screen.told.visits,
    row: (visit) => html`<div class="row">
    <span class="name">${screen.utils.toLocalizationString(visit.VisitDate)}<small>${screen.lan(visit, 'OwnerDesc')}</small></span>
    <span class="end">${screen.utils.daysAgo(visit.VisitDate)}</span>
  </div>`,
  })}</div>`;

/**
 * An invoice that is due today has a difference of 0 and is not overdue yet. If toTolkaDate gives
 * no date, the present moment stands in for it, so such an invoice is not marked either.
 */
const isOverdue = (screen: Screen, due: string): boolean =>
  diffDays(screen.now(), toTolkaDate(due) ?? screen.now()) > 0;

/**
 * A tap hands the whole record to onOutstandingListItemTap, which remembers it and opens the page
 * of that invoice. The amount in the row is what is left to pay, not the total.
 */
const outstandingPage = (screen: Screen): TemplateResult =>
  html`<div class="body">${list({
    rows: screen.told.outstanding,
    tap: screen.onOutstandingListItemTap,
    row: ({ InvoiceDueDate, InvoiceNumber, RemainingVal }) => html`<button class="row">
    <span class="name">${code(InvoiceNumber)}<small>${screen.text(texts.due, screen.utils.dayText(InvoiceDueDate))}</small></span>
    <span class="end">${screen.utils.money(RemainingVal)}</span>
    ${isOverdue(screen, InvoiceDueDate) ? html`<span class="meta"><span class="state bad">${icon('due')}${screen.text(texts.overdue)}</span></span>` : nothing}
  </button>`,
  })}</div>`;

/**
 * What was paid is not told by the company but worked out: a total of 500 with 120 remaining shows
 * 380 as paid.
 */
function openInvoicePage(screen: Screen): TemplateResult {
  const { utils } = screen;
  // Set by onOutstandingListItemTap just before it opens this page, so it has a value here.
  const { InvoiceDate, InvoiceDueDate, InvoiceNumber, InvoiceTotalVal, RemainingVal } = screen.openInvoice!;
  return html`<div class="body"><div class="pack">
    <div class="figure hero"><span>${code(InvoiceNumber)}</span>${utils.money(RemainingVal)}</div>
    <dl class="facts">
      ${fact(screen.text(texts.total), utils.money(InvoiceTotalVal))}
      ${fact(screen.text(texts.paid), utils.money(InvoiceTotalVal - RemainingVal))}
      ${fact(screen.text(texts.madeOn), utils.dayText(InvoiceDate))}
      ${fact(screen.text(texts.dueOn), utils.dayText(InvoiceDueDate))}
    </dl>
  </div></div>`;
}
