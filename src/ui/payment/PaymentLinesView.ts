/** The payments of one kind, as they are seen: a card for each, or a row for each currency. */
import { html, nothing, type TemplateResult } from 'lit';
import { ref } from 'lit/directives/ref.js';
import { icon } from '../../kit/icon.ts';
import { label } from '../../kit/label.ts';
import { list } from '../../kit/list.ts';
import { code } from '../../kit/number.ts';
import { tick, tickKey, tip } from '../../kit/parts.ts';
import { bringIntoView } from '../../kit/scroll.ts';
import { type EditedPayment, exchangeText, type PaymentField, paymentFields } from './EditedPayment.ts';
import { figures } from './figures.ts';
import type { PaymentLines } from './PaymentLines.ts';
import texts from './texts.ts';

/**
 * The `key` attributes tie this markup to the page: a tap in the list reaches
 * `onPaymentDetailsListTap` with the key and the payment of its row, and the foot has a handler of
 * its own. A key must therefore be renamed in both places.
 */
export function paymentLinesView(page: PaymentLines): TemplateResult {
  return html`
    <div class="body">
      ${list({
        rows: page.lines,
        row: (edited) => (page.isCash ? cashRow(page, edited) : card(page, edited)),
        seek: page.keypad.seek,
        tap: page.onPaymentDetailsListTap,
      })}
    </div>
    ${foot(page)}`;
}

/**
 * The wide button is keyed by the amount that is typed: `Value` for the company's own currency,
 * `ValueInSelected` for another. The tap handler chooses again through `isOwn`, so the two must
 * agree. Cash received is told only where it exceeds the value: 100 handed over for 60 is shown,
 * exactly 60 is not.
 */
function cashRow(page: PaymentLines, edited: EditedPayment): TemplateResult {
  const { screen } = page;
  const { Checked, CurrencyID, PaymentNote, Received } = edited.line;
  // Cannot be missing: the page makes its cash lines one for each currency of this same list.
  const currency = page.lookups.currencies.find((one) => one.CurrencyID === CurrencyID)!;
  const isOwn = page.isOwn(edited);
  const { Value, ValueInSelected } = edited;
  const name = screen.lan(currency, 'CurrencyName');
  const isOn = Checked === 1;
  return html`<div class="branch" style="--depth: 0">
    ${tickKey('SelectCash', isOn, `${page.text(texts.counts)}: ${name}`)}
    <button class="row ${edited === page.keypad.itemRecord ? 'on' : ''}" key=${isOwn ? 'Value' : 'ValueInSelected'}>
      <span class="name">${name}</span>
      ${
        Value > 0
          ? html`<span class="end entered">${screen.utils.number(ValueInSelected, screen.utils.moneyRound, currency.CurrencySymbol)}</span>`
          : nothing
      }
      ${
        isOwn
          ? nothing
          : html`<span class="meta">${code(exchangeText(page, edited))}
              ${Value > 0 ? html`<span>${screen.utils.money(Value)}</span>` : nothing}</span>`
      }
      ${
        Received !== undefined && Received > Value
          ? html`<span class="meta"><span>${page.text(texts.received)}</span>${screen.utils.money(Received)}</span>`
          : nothing
      }
      ${PaymentNote ? html`<span class="meta">${PaymentNote}</span>` : nothing}
    </button>
    <button class="tool" key="PaymentNote" aria-label="${page.text(texts.note)}: ${name}">${icon('edit')}</button>
  </div>`;
}

/**
 * One payment alone gets neither box nor remove key, because the page ticks it by itself. From two
 * on, each card has both.
 */
function card(page: PaymentLines, edited: EditedPayment): TemplateResult {
  const { PaymentType } = page.type;
  // A field without an `isOffered` of its own is shown for every payment of its kinds.
  const fields = paymentFields.filter(
    ({ isOffered, kinds }) => kinds.includes(PaymentType) && (isOffered?.(page, edited) ?? true),
  );
  const isOn = edited.line.Checked === 1;
  // The place in the list numbers the card and goes into the ids of its fields, so both shift when
  // an earlier payment is removed.
  const index = page.lines.indexOf(edited);
  return html`<article class="pack">
    ${
      page.lines.length === 1
        ? nothing
        : html`<div class="sum">
            <button class="row check" role="checkbox" aria-checked=${isOn} key="Select">
              ${tick(isOn)}<span class="name">${page.screen.lan(page.type, 'PaymentType')} ${index + 1}</span>
            </button>
            <button class="tool" key="Remove" aria-label=${page.text(texts.remove)}>${icon('delete')}</button>
          </div>`
    }
    <div class="fields">${fields.map((field) => fieldView(page, field, edited, index))}</div>
    ${commissionView(page, edited)}
  </article>`;
}

/** What the card is charged, where the customer bears its commission. */
function commissionView(
  page: PaymentLines,
  { Value, line: { CommissionRatio = 0 } }: EditedPayment,
): TemplateResult | typeof nothing {
  const { utils } = page.screen;
  // The ratio is a fraction of the amount: 200 at 0.02 shows 200 × 1.02 = 204. This is only
  // displayed; the total in the foot still counts 200.
  return CommissionRatio > 0
    ? html`<dl class="facts"><div>
        <dt>${page.text(texts.withCommission, utils.percentText(CommissionRatio))}</dt>
        <dd>${utils.money(page.terms.toMoney(Value * (1 + CommissionRatio)))}</dd>
      </div></dl>`
    : nothing;
}

function fieldView(
  page: PaymentLines,
  field: PaymentField,
  edited: EditedPayment,
  index: number,
): TemplateResult {
  const { itemRecord, fieldName } = page.keypad;
  // Several cards can show the same field, so the index keeps their ids apart. Without it
  // `aria-labelledby` would find the label of the wrong card.
  const id = `payment-${field.key}-${index}`;
  // Matched by payment and field, so only the refused entry is marked. While the keypad is on that
  // entry `on` wins over `bad`, but the tip stays.
  const fault = page.faultOf(edited, field.key);
  // Both must match, since the keypad names one payment and one of its fields. Only that entry is
  // brought into view.
  const isOn = itemRecord === edited && fieldName === field.key;
  const currency = page.lookups.currencies.find(({ CurrencyID }) => CurrencyID === edited.line.CurrencyID);
  // With `nothing` lit leaves the attribute out, so a field typed on the keypad announces no
  // popup.
  const popup = field.ask.by === 'keypad' ? nothing : field.ask.by === 'list' ? 'listbox' : 'dialog';
  return html`<div class="field ${field.isWide ? '' : 'short'}" ${ref(isOn ? bringIntoView : undefined)}>
    <span id=${id}>${page.text(field.name, currency?.CurrencySymbol ?? '')}</span>
    <span class="entry ${isOn ? 'on' : fault ? 'bad' : ''}">
      <button key=${field.key} id=${`${id}-value`} aria-labelledby=${`${id} ${id}-value`} aria-haspopup=${popup}>
        <bdi>${field.text(page, edited)}</bdi>
      </button>
    </span>
    ${tip(fault)}
  </div>`;
}

/**
 * The remove key needs a payment that the document holds already: `isPaid` looks there and not at
 * the page, so one just added does not bring it up. `unpaid` may be Infinity, hence the test for a
 * finite number beside it.
 */
function foot(page: PaymentLines): TemplateResult {
  const { utils } = page.screen;
  // The same test as in `#tickAll`: when all are ticked the key takes every tick off, otherwise it
  // sets them all.
  const isAll = page.lines.every(({ line }) => line.Checked === 1);
  // Of several, each has a key of its own.
  const isOnly = !page.isCash && page.lines.length === 1 && page.isPaid;
  // "OK", "SelectAll" and "Add" wait until the keypad lets go, and do nothing if it refuses.
  // "CustomerInfo" and "RemoveAll" do not ask it.
  return html`<footer class="foot" ${label({ tap: page.onPaymentDetailsLabelTap })}>
    <div class="figure"><span>${page.text(texts.paid)}</span>${utils.money(page.total)}</div>
    ${figures(page.screen, [
      [texts.stillToPay, page.unpaid, Number.isFinite(page.unpaid) && page.change === 0],
      [texts.change, page.change, page.change > 0],
    ])}
    <div class="acts">
      ${
        page.screen.tolka.isOwnerType(page.screen.tolka.POS)
          ? nothing
          : html`<button class="btn" key="CustomerInfo" aria-label=${page.text(texts.customer)}>${icon('user')}</button>`
      }
      ${
        page.lines.length > 1
          ? html`<button class="btn" key="SelectAll" aria-pressed=${isAll}>${page.text(texts.all)}</button>`
          : nothing
      }
      ${
        isOnly
          ? html`<button class="btn" key="RemoveAll" aria-label=${page.text(texts.remove)}>${icon('delete')}</button>`
          : nothing
      }
      ${
        page.isCash || page.isSingle
          ? nothing
          : html`<button class="btn" key="Add" ?disabled=${!page.mayAdd} aria-label=${page.text(texts.another)}>${icon('plus')}</button>`
      }
      <button class="btn main" key="OK">${page.text(texts.done)}</button>
    </div>
  </footer>`;
}
