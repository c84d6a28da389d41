/*
 * Draws the coupon screen as one of two pages, chosen by the controller's current page: the
 * technicians of a customer, or the coupons scanned for one of them. The functions only read the
 * controller and hand its handlers to the lists and footers. Both footers send their keys to the
 * same handler, so a scan can start from either page.
 */
import { html, nothing, type TemplateResult } from 'lit';
import { icon } from '../../kit/icon.ts';
import { label } from '../../kit/label.ts';
import { list } from '../../kit/list.ts';
import { num } from '../../kit/number.ts';
import { blank } from '../../kit/parts.ts';
import { marked } from '../../kit/search.ts';
import type { CouponTechnicianController as Screen } from './CouponTechnicianController.ts';
import type { RedeemedItem } from './RedeemedItem.ts';
import texts from './texts.ts';

/**
 * With no page set, or one of another name, the technicians are shown.
 */
export const couponTechnicianView = (screen: Screen): TemplateResult =>
  screen.page?.name === 'redemption' ? redemptionPage(screen) : technicianPage(screen);

/**
 * The button has no handler of its own. Its key reaches the controller through the label of the
 * footer around it, so it has to stay inside such a footer.
 */
const scanKey = (screen: Screen, isMain: boolean) =>
  html`<button class="btn ${isMain ? 'main' : ''}" key="barcode">${icon('scan')}${screen.text(texts.scan)}</button>`;

/**
 * A technician without a count is shown with 0.
 */
function technicianPage(screen: Screen): TemplateResult {
  return html`<div class="body">
      ${list({
        store: screen.technicianStore,
        key: ({ CustomerUserID }) => CustomerUserID,
        tap: screen.onTechnicianListItemTap,
        row: (technician) => html`<button class="row" key="technician">
          ${icon('user', 'lead')}
          <span class="name">${marked(screen.lan(technician, 'CustomerUserName'), screen.searchtext)}</span>
          <span class="meta">${screen.text(texts.couponCount, technician.NoOfRedeemedCoupons ?? 0)}</span>
        </button>`,
        blank: blank('search', screen.text('nothingFound')),
      })}
    </div>
    <footer class="foot" ${label({ tap: screen.onRedemptionLabelTap })}>${scanKey(screen, true)}</footer>`;
}

/**
 * The count of scanned coupons decides the footer: at 0 there is just the scan key, above that
 * also the keys to start again and to hand over. A coupon for two items counts once here, though
 * both rows show it.
 */
function redemptionPage(screen: Screen): TemplateResult {
  const { NoOfScannedCoupons, redemptionStore } = screen;
  const isEmpty = NoOfScannedCoupons === 0;
  return html`<div class="body">
      ${list({
        store: redemptionStore,
        key: ({ ItemID }) => ItemID,
        seek: screen.keypad.seek,
        tap: screen.onRedemptionListItemTap,
        row: (item) => itemRow(screen, item),
        blank: blank('coupon', screen.text(texts.nothingScanned), screen.text(texts.nothingScannedHint)),
      })}
    </div>
    <footer class="foot" ${label({ tap: screen.onRedemptionLabelTap })}>
      ${
        isEmpty
          ? scanKey(screen, true)
          : html`<div class="acts">
                <button class="btn" key="reset">${screen.text(texts.startAgain)}</button>${scanKey(screen, false)}
              </div>
              <div class="acts">
                <div class="figure" role="status"><span>${screen.text(texts.coupons)}</span>${num(NoOfScannedCoupons)}</div>
                <button class="btn main" key="Confirm">${screen.text(texts.redeem)}</button>
              </div>`
      }
    </footer>`;
}

/**
 * Only serial items become buttons, since only they have pieces to choose. One that needs 1 piece
 * and has 0 chosen reads "Serials: 0 of 1" and gets the class warn.
 */
function itemRow(screen: Screen, item: RedeemedItem): TemplateResult {
  const { keypad, utils } = screen;
  const { couponItemBarcodes, CouponQty, CouponSelectedItemQty, isMissingSerials, isSerial } = item;
  const chosen = screen.text(texts.piecesChosen, CouponSelectedItemQty, CouponQty);
  const content = html`<span class="name">${screen.lan(item, 'ItemName')}</span>
    <span class="end">${utils.unitCounts(item, CouponQty)}</span>
    <span class="meta">
      <span>${screen.text(texts.couponCount, couponItemBarcodes.length)}</span>
      ${isSerial ? html`<span class="state ${isMissingSerials ? 'warn' : ''}">${chosen}</span>` : nothing}
    </span>`;
  // The row is marked by identity, so the keypad must hold this very object; an equal copy would
  // not light up.
  return isSerial
    ? html`<button class="row ${item === keypad.itemRecord ? 'on' : ''}" key="item">${content}</button>`
    : html`<div class="row">${content}</div>`;
}
