/** Draws what the two salesmen see. Only who has to act has a green key. */
import { html, nothing, type TemplateResult } from 'lit';
import type { NewMessageBoxController } from '../../core/messages/core-newmessagebox.ts';
import { question, templates } from '../../core/messages/question.ts';
import { isToldOneByOne } from '../../documents/places.ts';
import { icon } from '../../kit/icon.ts';
import { label } from '../../kit/label.ts';
import { list } from '../../kit/list.ts';
import { num } from '../../kit/number.ts';
import { blank, offlineStrip, scale } from '../../kit/parts.ts';
import { colleagues, summary } from './exchangeParts.ts';
import type { ItemExchangeController as Screen, ShownGoods } from './ItemExchangeController.ts';
import texts from './texts.ts';

interface Ended {
  goods: string;
  name: string;
}
const ended = (box: NewMessageBoxController<Ended>) =>
  question(box, ['button1', 'ok'], [box.LabelData.goods, box.LabelData.name]);
templates({ ExchangeSenderInformativeMessage: ended, ExchangeReceiverInformativeMessage: ended });

export function itemExchangeView(screen: Screen): TemplateResult {
  const { page } = screen;
  if (page!.name === 'talk') return talk(screen);
  if (page!.name === 'summary') return summary(screen, screen.text(texts.handOver));
  if (page!.name === 'items') return screen.items.view();
  const hint = screen.partner
    ? screen.text(texts.otherChooses, screen.firstName)
    : screen.text(texts.chooseFirst);
  return html`${colleagues(screen)}
    <footer class="foot" ${label({ tap: screen.onOptionsLabelTap })}>
      <p class="quiet">${hint}</p>
      <div class="acts even">
        <button class="btn" key="GoodsIssuing">${icon('up')}${screen.text(texts.give)}</button>
        <button class="btn" key="GoodsReceiving">${icon('down')}${screen.text(texts.receive)}</button>
      </div>
    </footer>`;
}

function talk(screen: Screen): TemplateResult {
  const { handshake, isSender, shown } = screen;
  const isEmpty = shown.length === 0;
  return html`${handshake!.isOnline ? nothing : offlineStrip(screen.text(texts.noNetwork))}
    <div class="body" aria-live="polite">
      ${
        isEmpty
          ? blank(
              'mobile',
              screen.text(texts.waitsForGoods, screen.firstName),
              screen.text(texts.waitsForGoodsHint),
            )
          : goods(screen, shown)
      }
    </div>
    <footer class="foot" ${label({ tap: screen.onTalkTap })}>${isSender ? giverFoot(screen) : takerFoot(screen)}</footer>`;
}

function goods(screen: Screen, shown: readonly ShownGoods[]): TemplateResult {
  const packs = screen.packsOf(shown);
  const items = screen.countText(shown);
  // A little of something may be no whole pack.
  const [name, total] = packs > 0 ? [items, screen.text(texts.packs, packs)] : ['', items];
  return html`<div class="pack"><div class="figure hero"><span>${name}</span><b>${total}</b></div></div>
    ${list({
      rows: shown,
      key: ({ ItemID, ItemStatusID }) => `${ItemID} ${ItemStatusID}`,
      row: (line) => goodsRow(screen, line),
    })}`;
}

function goodsRow(screen: Screen, line: ShownGoods): TemplateResult {
  const { item, ItemID, ItemQty, ItemStatusID } = line;
  const state = screen.van.states.find((one) => one.ItemStatusID === ItemStatusID);
  const isLater = !screen.isSender && isToldOneByOne(line);
  return html`<div class="row">
    <span class="name">${item ? screen.lan(item, 'ItemName') : screen.text(texts.unknownItem, ItemID)}</span>
    <span class="end">${item ? screen.utils.unitCounts(item, ItemQty) : num(ItemQty)}</span>
    <span class="meta"><span>${isLater ? screen.text(texts.followLater) : (item?.ItemNumber ?? '')}</span>
      ${state && ItemStatusID !== 0 ? html`<span class="state warn">${icon('warn')}${screen.lan(state, 'ItemStatusDesc')}</span>` : nothing}</span>
  </div>`;
}

function giverFoot(screen: Screen): TemplateResult {
  const { firstName, handshake } = screen;
  const isWithdrawn = handshake!.own?.standing === 'withdrawn';
  const waits = screen.text(isWithdrawn ? texts.waitsForEnd : texts.waitsForAnswer, firstName);
  const hint = handshake!.theirs ? texts.bothGive : isWithdrawn ? texts.waitsForEndHint : texts.asideHint;
  return html`<div><p class="sum"><b>${waits}</b></p>${scale(waits)}</div>
    <p class="quiet">${screen.text(hint, firstName)}</p>
    <div class="acts"><button class="btn" key="Cancel">${screen.text(isWithdrawn ? texts.leave : texts.cancel)}</button></div>`;
}

function takerFoot(screen: Screen): TemplateResult | typeof nothing {
  const { firstName, handshake, shown, utils } = screen;
  if (screen.answer && !handshake!.hasToAnswer) return nothing;
  if (screen.answer)
    return html`<p class="sum"><b>${screen.text(screen.answer === 'taken' ? texts.tellsHim : texts.tellsHimNo, firstName)}</b></p>
      <div class="acts"><button class="btn main" key="Confirm">${screen.text(texts.tellAgain)}</button></div>`;
  if (!handshake!.theirs)
    return html`${scale(screen.text(texts.waitsForGoods, firstName))}
      <div class="acts"><button class="btn" key="Cancel">${screen.text(texts.cancel)}</button></div>`;
  return html`<dl class="facts"><div><dt>${screen.text(texts.canTake)}</dt><dd>${utils.money(screen.roomLeft)}</dd></div></dl>
    <div class="acts">
      <button class="btn" key="Reject">${screen.text(texts.reject)}</button>
      <button class="btn main" key="Confirm"><span>${screen.text(texts.accept)}<small>${screen.countText(shown)}</small></span></button>
    </div>`;
}
