/*
 * Draws the details dialog: the list of rows, and below it the serial counts, the search, the
 * paging and the arrows. Everything is read from the controller and its current line at each
 * drawing, and which buttons appear depends on the callbacks and the store that the opener passed.
 * The key put on a button is what the controller's tables look up, so a renamed key must change in
 * both places.
 */
import { html, nothing, type TemplateResult } from 'lit';
import { toDMYString } from '../../base/dates.ts';
import { type IconName, icon } from '../../kit/icon.ts';
import { label } from '../../kit/label.ts';
import { list } from '../../kit/list.ts';
import { code, num } from '../../kit/number.ts';
import { blank, searchEntry } from '../../kit/parts.ts';
import type { ItemQtyDetailsController } from './ItemQtyDetailsController.ts';
import type { StockDetail } from './showItemQtyDetails.ts';
import texts from './texts.ts';

type Screen = ItemQtyDetailsController;

export function itemQtyDetailsView(screen: Screen): TemplateResult {
  const { details, itemRecord, rows, seek } = screen;
  // Tells an empty search result from an item that has no rows at all.
  const isFiltered = !!itemRecord.filterValue;
  return html`<div class="body">
      ${list({
        rows,
        seek,
        row: (row) => detailRow(screen, row),
        tap: screen.onDetailsListTap,
        blank: blank('box', screen.text(isFiltered ? 'nothingFound' : texts.nothing)),
      })}
    </div>
    <footer class="foot" ${label({ tap: screen.onHeaderLabelTap, input: screen.onHeaderLabelChange })}>
      ${details.ChangeSerialStatus ? counts(screen) : nothing}
      ${searchEntry('Search', screen.text('search'), itemRecord.filterValue ?? '')}
      ${screen.pageSize === undefined ? nothing : pages(screen, screen.pageSize)}
      <div class="acts">
        ${details.itemStore ? [step(screen, 'up'), step(screen, 'down')] : nothing}
        <button class="btn main" key="ok">${icon('check')}${screen.text('done')}</button>
      </div>
    </footer>`;
}

/**
 * The one key serves as the tap key, the name of the icon and the choice of the spoken label.
 */
const step = (screen: Screen, key: 'up' | 'down'): TemplateResult =>
  html`<button class="btn" key=${key} aria-label=${screen.text(key === 'up' ? texts.previousItem : texts.nextItem)}>
    ${icon(key)}
  </button>`;

// The rows ------------------------------------------------------------------------------------------------------------

/** What can be done with a row is done by a tap on it. */
function keyOf({ details }: Screen, { BatchID, ItemBatch }: StockDetail): string | undefined {
  // The order decides: a row with a BatchID shows its batch even when it also has an ItemBatch.
  if (BatchID) return 'ShowBatchDetail';
  // Without the callback this gives undefined, and the row does not fall through to the quantity
  // below.
  if (ItemBatch) return details.ChangeSerialStatus && 'ChangeStatus';
  return details.ChangenNormalItemQty && 'ActualQty';
}

/** By `SerialStatus`. */
const STATES: Record<number, [name: IconName, text: 'accepted' | 'rejected', className: string]> = {
  1: ['check', 'accepted', ''],
  2: ['ban', 'rejected', 'warn'],
};

function detailRow(screen: Screen, row: StockDetail): TemplateResult {
  const key = keyOf(screen, row);
  const status = screen.lan(row, 'ItemStatusDesc');
  // A row with neither of the two takes its status as its name, and the status is then left out of
  // the line beneath.
  const batch = row.BatchNumber ?? row.ItemBatch;
  const expiry = toDMYString(row.ExpiryDate);
  const quantity = screen.details.quantity(row);
  // A missing status becomes 0, which has no entry; the empty array then leaves all three
  // undefined and no state is drawn. The icon name is used only where there is a text, so its
  // assertion holds.
  const [iconName, text, className] = STATES[row.SerialStatus ?? 0] ?? [];
  const content = html`<span class="name">${batch ? code(batch) : status}</span>
    <span class="end">${quantity ? screen.utils.unitCounts(screen.itemRecord, quantity) : num(0)}</span>
    <span class="meta">
      <span>${[batch && status, expiry && screen.text(texts.expires, expiry)].filter(Boolean).join(' · ')}</span>
      ${text ? html`<span class="state ${className}">${icon(iconName!)}${screen.text(texts[text])}</span>` : nothing}
    </span>`;
  // Only a row that can do something becomes a button.
  return key
    ? html`<button class="row" key=${key}>${content}</button>`
    : html`<div class="row">${content}</div>`;
}

// The foot ------------------------------------------------------------------------------------------------------------

function counts(screen: Screen): TemplateResult {
  // The counts are taken from the line as the opener keeps them, not added up from the rows; a
  // missing one shows as 0.
  const { AcceptedSerialQty, RejectedSerialQty, RemainigSerialQty } = screen.itemRecord;
  const figure = (
    name: 'remaining' | 'accepted' | 'rejected',
    count: number | null | undefined,
  ): TemplateResult =>
    html`<div class="figure"><span>${screen.text(texts[name])}</span>${num(count ?? 0)}</div>`;
  return html`<div class="sum">
    ${figure('remaining', RemainigSerialQty)}${figure('accepted', AcceptedSerialQty)}${figure('rejected', RejectedSerialQty)}
    ${screen.details.ResetAllRecord ? html`<button class="btn" key="Reset" aria-label=${screen.text(texts.reset)}>${icon('undo')}</button>` : nothing}
  </div>`;
}

/** Where the rows are read page by page, the search is asked for. A company may want it to be the only way to them. */
function pages(screen: Screen, page: number): TemplateResult {
  const { offset = 0, filterValue, ItemBatchCount, itemQtyDetails } = screen.itemRecord;
  // With a count of 45 and pages of 20, offset 20 reaches 40 and there is more, while offset 40
  // reaches 60 and is the last. Without a count, a store total smaller than the page marks the
  // end: 13 of 20 is the last page, whereas a full 20 leaves Next enabled.
  const isLast =
    ItemBatchCount === undefined ? itemQtyDetails.totalCount < page : offset + page >= ItemBatchCount;
  const turn = html`
    <button class="btn" key="Prev" ?disabled=${offset === 0} aria-label=${screen.text(texts.earlier)}>${icon('previous')}</button>
    <button class="btn" key="Next" ?disabled=${isLast} aria-label=${screen.text(texts.further)}>${icon('next')}</button>`;
  // A page size of 0 drops the two turning buttons but keeps Find, which is then how rows are
  // asked for. The button that clears the filter follows the text in the entry, even before it has
  // been searched for.
  return html`<div class="acts">
    ${page > 0 ? turn : nothing}
    ${filterValue ? html`<button class="btn" key="ResetFilter">${screen.text(texts.resetFilter)}</button>` : nothing}
    <button class="btn" key="Find" submitButton>${screen.text(texts.find)}</button>
  </div>`;
}
