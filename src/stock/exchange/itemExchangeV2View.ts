/** Draws the exchanges that the company keeps, one of them with what he can do about it, and a new one. */
import { html, nothing, type TemplateResult } from 'lit';
import { toDMYString } from '../../base/dates.ts';
import { question, templates } from '../../core/messages/question.ts';
import { ExchangeStatus } from '../../data/tables/itemExchanges.ts';
import { SOUND } from '../../data/tables/stock.ts';
import { colleagues } from '../../documents/handshake/talkParts.ts';
import words from '../../documents/handshake/texts.ts';
import { icon } from '../../kit/icon.ts';
import { label } from '../../kit/label.ts';
import { list } from '../../kit/list.ts';
import { code } from '../../kit/number.ts';
import { blank, ghosts } from '../../kit/parts.ts';
import stockTexts from '../document/texts.ts';
import { summary } from './exchangeParts.ts';
import type { ExpectedLine, ItemExchangeV2Controller as Screen } from './ItemExchangeV2Controller.ts';
import { type ExchangeAction, type KeptExchange, stateTexts } from './keptExchanges.ts';
import texts from './texts.ts';

// Set while the module loads, so the box has its drawing before a screen from here can raise it.
// The keys are handed over with button2 ahead of button1.
templates({ InvalidExchangeConnectionRetryMessage: (box) => question(box, ['button2', 'button1']) });

/**
 * Picks the drawing by the name of the current page, which must be set before the first call. Any
 * name without a branch of its own falls through to the list of exchanges, so a new page needs its
 * branch here. On the partners page the Next key stays disabled until a colleague is chosen.
 */
export function itemExchangeV2View(screen: Screen): TemplateResult {
  const { name } = screen.page!;
  if (name === 'items') return screen.items.view();
  if (name === 'summary') return summary(screen, screen.text(texts.send));
  if (name === 'partners')
    return html`${colleagues(screen)}
      <footer class="foot" ${label({ tap: screen.onItemExchangeToOwnerBottomLabelTap })}>
        <div class="acts"><button class="btn main" key="Next" ?disabled=${!screen.partner}>${screen.text(texts.next)}</button></div>
      </footer>`;
  return name === 'detail' ? detail(screen) : exchanges(screen);
}

/**
 * The list has three faces: ghosts while it loads, rows once there are some, and otherwise the
 * hint.
 */
function exchanges(screen: Screen): TemplateResult {
  const { failure, fromFilterDate, isLoading, itemExchangeStore, STOCTRANLastUpdate, toFilterDate, utils } =
    screen;
  // Both chips sit under one tap handler on the row around them, so the key is what tells the
  // first day from the last.
  const day = (key: string, name: string, date: Date) =>
    html`<button class="chip" key=${key}>${name} ${toDMYString(date)}</button>`;
  // A failed read must not look like a period without exchanges: he would believe that nothing
  // waits for him. The list shows this hint only when it has no rows.
  const hint = failure
    ? blank('offline', screen.text(texts.notRead))
    : blank('truck', screen.text(texts.noneYet), screen.text(texts.noneYetHint));
  // While loading, the line with the time of the last update is left out too, since it would date
  // rows that are not on the screen.
  return html`<div class="chips" ${label({ tap: screen.onItemExchangeHeaderLabelTap })}>
      ${day('filterDate', screen.text(texts.fromDay), fromFilterDate)}
      ${day('toFilterDate', screen.text(texts.toDay), toFilterDate)}
      <button class="chip" key="Refresh" aria-label=${screen.text(texts.refresh)}>${icon('sync')}</button>
    </div>
    <div class="body">${
      isLoading
        ? ghosts(screen.text('retrieveData'))
        : list({
            store: itemExchangeStore,
            key: ({ ItemExchangeID }: KeptExchange) => ItemExchangeID,
            row: (one: KeptExchange) => row(screen, one),
            tap: screen.onItemExchangeListItemTap,
            blank: hint,
          })
    }</div>
    <footer class="foot" ${label({ tap: screen.onItemExchangeBottomLabelTap })}>
      ${STOCTRANLastUpdate && !isLoading ? html`<p class="quiet">${screen.text(texts.asOf, utils.toLocalizationString(STOCTRANLastUpdate, true))}</p>` : nothing}
      <div class="acts"><button class="btn main" key="AddExchange">${icon('plus')}${screen.text(texts.newOne)}</button></div>
    </footer>`;
}

/** Who has to answer sees it at once. */
function row(screen: Screen, one: KeptExchange): TemplateResult {
  // The status is plain text from the company and may be one that this app does not know. The row
  // then shows the raw value, as stateTexts has no entry for it.
  const { isSender, ItemExchangeStatusID: status } = one;
  // An offered exchange waits for the receiver, one that was sent back waits for the sender. So
  // "offered" is marked with isSender 0 but not with isSender 1, and "sent back" the other way
  // round. A withdrawn one is not marked, although its sender can still cancel it or send it
  // again.
  const waits =
    (status === ExchangeStatus.offered && !isSender) || (status === ExchangeStatus.sentBack && isSender);
  // The row names the other party: the recipient when he sent it himself, otherwise the
  // transferor.
  const other = screen.lan(one, isSender ? 'RecipientOwnerDesc' : 'TransferorOwnerDesc');
  // Only cancelled and rejected ones are drawn as past. An accepted exchange keeps its normal
  // look.
  const isOver = [ExchangeStatus.cancelled, ExchangeStatus.rejected].some((end) => end === status);
  return html`<button class="row ${isOver ? 'past' : ''}" key="exchange">
    ${icon(isSender ? 'up' : 'down', 'lead')}
    <span class="name">${screen.text(isSender ? words.to : words.from, other)}</span>
    <span class="end state ${waits ? 'warn' : ''}">${screen.text(stateTexts[status] ?? status)}</span>
    <span class="meta"><span>${code(one.ItemExchangeNumber)} · ${toDMYString(one.ItemExchangeDate)}</span></span>
  </button>`;
}

/**
 * Needs a selected record, so the page may be opened only after one has been chosen.
 */
function detail(screen: Screen): TemplateResult {
  const { ItemExchangeDetailStore } = screen;
  const one = screen.selectedRecord!;
  const status = one.ItemExchangeStatusID;
  const other = screen.lan(one, one.isSender ? 'RecipientOwnerDesc' : 'TransferorOwnerDesc');
  // Printing is offered for accepted goods only. No entry of exchangeActions starts from that
  // state, so the print key does not compete with another main key.
  const isPrinted = status === ExchangeStatus.accepted;
  // exchangeActions puts the main action of a state last, so the order is turned round to take it
  // off the front. Reject, SendBack, Confirm gives Confirm as main, with SendBack and Reject in
  // the row above. toReversed makes a copy, so the screen's own list keeps its order. Without
  // actions main is undefined and its key is left out.
  const [main, ...others] = screen.actions.toReversed();
  // Who waits for an answer has nothing that he should do.
  const isLast = main?.key === 'WithDraw';
  // Reference and note are optional: null and empty text both leave the whole entry out, name
  // included.
  const fact = (name: string, value: string | null) =>
    value ? html`<div><dt>${name}</dt><dd class="lines"><bdi>${value}</bdi></dd></div>` : nothing;
  // An item can occur in several states and batches, so the key of a line needs all three parts;
  // the ItemID alone would not tell such lines apart.
  return html`<div class="body">
      <div class="pack"><div class="asks">
        <b>${screen.text(one.isSender ? words.youGive : words.youReceive)} ${screen.text(one.isSender ? words.to : words.from, other)}</b>
        <span class="state">${toDMYString(one.ItemExchangeDate)} · ${screen.text(stateTexts[status] ?? status)}</span>
      </div>
      <dl class="facts">${fact(screen.text(texts.reference), one.ItemExchangeRefNo)}${fact(screen.text(texts.note), one.ItemExchangeNote)}</dl></div>
      ${list({
        store: ItemExchangeDetailStore,
        key: ({ ItemBatch, ItemID, ItemStatusID }: ExpectedLine) => `${ItemID} ${ItemStatusID} ${ItemBatch}`,
        row: (line: ExpectedLine) => detailRow(screen, line),
        blank: blank('search', screen.text('nothingFound')),
      })}
    </div>
    <footer class="foot" ${label({ tap: screen.onItemListLabelTap })}>
      ${others.length > 0 ? html`<div class="acts even">${others.map((action) => actionKey(screen, action, ''))}</div>` : nothing}
      ${main ? html`<div class="acts">${actionKey(screen, main, isLast ? '' : 'main')}</div>` : nothing}
      ${isPrinted ? html`<div class="acts"><button class="btn main" key="Print">${icon('print')}${screen.text('print')}</button></div>` : nothing}
    </footer>`;
}

/**
 * The button has no handler of its own. Its key reaches the tap handler of the footer, which the
 * print key shares.
 */
const actionKey = (screen: Screen, { key, text }: ExchangeAction, className: string): TemplateResult =>
  html`<button class="btn ${className}" key=${key}>${screen.text(text)}</button>`;

function detailRow(screen: Screen, line: ExpectedLine): TemplateResult {
  const { utils } = screen;
  // The two quantities differ as long as the exchange would still change the van. With 24 on hand
  // and 18 expected the row tells 18 as what will then be there; with 24 and 24 it tells 24 as
  // what is there now.
  const isOpen = line.NewStockQTY !== line.OnHandQTY;
  // The fallback also catches an empty text, so that the line never ends without a figure.
  const held = utils.unitText(line, isOpen ? line.NewStockQTY : line.OnHandQTY) || '0';
  return html`<div class="row">
    <span class="name">${screen.lan(line, 'ItemName')}</span>
    <span class="end">${utils.unitCounts(line, line.ItemQty)}</span>
    <span class="meta"><span>${line.ItemStatusID === SOUND ? line.ItemNumber : screen.lan(line, 'ItemStatusDesc')}</span>
      ${screen.text(isOpen ? stockTexts.thenOnVan : stockTexts.onVan, held)}</span>
  </div>`;
}
