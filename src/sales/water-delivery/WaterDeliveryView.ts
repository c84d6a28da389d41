/*
 * Draws the delivery screen from the state of its controller: the summed items in the body, and in
 * the foot the entry for a coupon, two counts and the button to deliver. It changes no state
 * itself. Taps go to the controller's handlers, which tell the buttons apart by their key, so a
 * key renamed here must be renamed there too.
 */
import { html, type TemplateResult } from 'lit';
import { icon } from '../../kit/icon.ts';
import { label } from '../../kit/label.ts';
import { list } from '../../kit/list.ts';
import { num } from '../../kit/number.ts';
import { blank } from '../../kit/parts.ts';
import { marked } from '../../kit/search.ts';
import texts from './texts.ts';
import type { WaterDeliveryController as Screen } from './WaterDeliveryController.ts';

export function waterDeliveryView(screen: Screen): TemplateResult {
  // The search text is needed here only to mark what it matches in names and numbers; the
  // filtering is done by the store.
  const { CouponSerial, coupons, searchtext, utils, WaterItemStore } = screen;
  // Serves both as the placeholder and as the spoken name of the input, which has no visible
  // label.
  const serial = screen.text(texts.serial);
  // An empty list has two explanations: without coupons the user is told to scan or type one, with
  // coupons that nothing was found. The button beside the input changes with its content:
  // 'barcode' opens the scanner while it is empty, 'Scan' takes the number once something is
  // typed.
  return html`
    <div class="body">
      ${list({
        store: WaterItemStore,
        key: ({ ItemID }) => ItemID,
        row: (item) => html`<div class="row">
          <span class="name">${marked(screen.lan(item, 'ItemName'), searchtext)}</span>
          <span class="end entered">${utils.unitCounts(item, item.ItemQty)}</span>
          <span class="meta">${marked(item.ItemNumber, searchtext)}</span>
        </div>`,
        blank:
          coupons.length === 0
            ? blank('coupon', screen.text(texts.nothingRead), screen.text(texts.nothingReadHint))
            : blank('search', screen.text('nothingFound')),
      })}
    </div>
    <footer class="foot">
      <div class="entry" ${label({
        tap: screen.onWaterDeliveryHeaderLabelTap,
        input: screen.onWaterDeliveryHeaderLabelInput,
      })}>
        <input key="CouponSerial" inputmode="numeric" .value=${CouponSerial} placeholder=${serial} aria-label=${serial}
          maxlength="15" enterkeyhint="done" />
        ${
          CouponSerial
            ? html`<button class="tool" key="Scan" submitButton aria-label=${screen.text(texts.add)}>${icon('plus')}</button>`
            : html`<button class="tool" key="barcode" aria-label=${screen.text(texts.barcode)}>${icon('scan')}</button>`
        }
      </div>
      <div class="acts" ${label({ tap: screen.onWaterDeliveryBottomLabelTap })}>
        <div class="figure" role="status"><span>${screen.text(texts.items)}</span>${num(WaterItemStore.totalCount)}</div>
        <div class="figure" role="status"><span>${screen.text(texts.coupons)}</span>${num(coupons.length)}</div>
        <button class="btn main" key="Confirm">${screen.text(texts.handOver)}</button>
      </div>
    </footer>`;
}
