/** Draws what the two salesmen see. Only who has to act has a green key. */
import { html, nothing, type TemplateResult } from 'lit';
import { templates } from '../../core/messages/question.ts';
import { colleagues, endedBox, roles, talkPage } from '../../documents/handshake/talkParts.ts';
import { isToldOneByOne } from '../../documents/places.ts';
import { icon } from '../../kit/icon.ts';
import { list } from '../../kit/list.ts';
import { num } from '../../kit/number.ts';
import { fact } from '../../kit/parts.ts';
import { summary } from './exchangeParts.ts';
import type { ItemExchangeController as Screen, ShownGoods } from './ItemExchangeController.ts';
import texts from './texts.ts';

// Giver and receiver get the same closing box; only the names of the messages differ.
templates({ ExchangeSenderInformativeMessage: endedBox, ExchangeReceiverInformativeMessage: endedBox });

/**
 * Without a page of its own name, the start is drawn: the colleagues and the choice between
 * issuing and receiving goods.
 */
export function itemExchangeView(screen: Screen): TemplateResult {
  const { page } = screen;
  if (page!.name === 'talk') return talk(screen);
  if (page!.name === 'summary') return summary(screen, screen.text(texts.handOver));
  if (page!.name === 'items') return screen.items.view();
  return html`${colleagues(screen)}
    ${roles(screen, screen.firstName, ['GoodsIssuing', 'GoodsReceiving'], screen.onOptionsLabelTap)}`;
}

/**
 * Without goods no lines are passed on at all, instead of an empty pack with a zero. The money
 * shown before taking is the screen's roomLeft.
 */
function talk(screen: Screen): TemplateResult {
  const { firstName, shown, utils } = screen;
  const isEmpty = shown.length === 0;
  return talkPage(screen, screen.talk, {
    firstName,
    tap: screen.onTalkTap,
    total: screen.countText(shown),
    lines: isEmpty ? undefined : goods(screen, shown),
    beforeTaking: html`<dl class="facts">${fact(screen.text(texts.canTake), utils.money(screen.roomLeft))}</dl>`,
  });
}

function goods(screen: Screen, shown: readonly ShownGoods[]): TemplateResult {
  const items = screen.countText(shown);
  // An empty sum decides the headline: with a sum, the count becomes the small label and the sum
  // the large figure; without one, the count itself is the large figure.
  const sum = screen.sumText(shown);
  // What this device does not know has no units.
  const [name, total] = sum ? [items, sum] : ['', items];
  // The row key takes item and state together, so it relies on one line for each pair, as inStates
  // in the ledger builds them.
  return html`<div class="pack"><div class="figure hero"><span>${name}</span><b>${total}</b></div></div>
    ${list({
      rows: shown,
      key: ({ ItemID, ItemStatusID }) => `${ItemID} ${ItemStatusID}`,
      row: (line) => goodsRow(screen, line),
    })}`;
}

/**
 * An item that this device does not know is named by its ItemID, and its quantity stays a bare
 * number because there are no units to split it into.
 */
function goodsRow(screen: Screen, line: ShownGoods): TemplateResult {
  const { item, ItemID, ItemQty, ItemStatusID } = line;
  // May find nothing; the row then simply has no mark. State 0 gets none either, even when it is
  // found.
  const state = screen.van.states.find((one) => one.ItemStatusID === ItemStatusID);
  // Only the taker is told this: the ledger's take leaves such goods out when it moves stock into
  // his van.
  const isLater = !screen.talk.isSender && isToldOneByOne(line);
  return html`<div class="row">
    <span class="name">${item ? screen.lan(item, 'ItemName') : screen.text(texts.unknownItem, ItemID)}</span>
    <span class="end">${item ? screen.utils.unitCounts(item, ItemQty) : num(ItemQty)}</span>
    <span class="meta"><span>${isLater ? screen.text(texts.followLater) : (item?.ItemNumber ?? '')}</span>
      ${state && ItemStatusID !== 0 ? html`<span class="state warn">${icon('warn')}${screen.lan(state, 'ItemStatusDesc')}</span>` : nothing}</span>
  </div>`;
}
