/** The entries of which a quantity is made up: serials to choose, and statuses or batches to count. */
import { html, nothing, type TemplateResult } from 'lit';
import { toDMYString } from '../../base/dates.ts';
import { icon } from '../../kit/icon.ts';
import { label } from '../../kit/label.ts';
import { list } from '../../kit/list.ts';
import { code, num } from '../../kit/number.ts';
import { blank, ghosts, searchEntry } from '../../kit/parts.ts';
import { padValue } from '../pad/pad.ts';
import { type RowKey, serialRow } from '../serials/SerialsView.ts';
import { isAllChosen, isEntryChosen, isUsedElsewhere, type OpenList } from './KeypadTarget.ts';
import texts from './texts.ts';
import type { EntryHandlers, QuantityEntry } from './UnitQuantityConfig.ts';
import type { UnitQuantityController } from './UnitQuantityController.ts';

type Screen = UnitQuantityController;

/** How many entries are seen at a glance. Of more, people search. */
const MANY = 8;

/**
 * The rows come from `screen.entries`, while the search field and the choice go by all of
 * `open.entries`. That is how an empty list is told apart: with entries behind it the search found
 * nothing, without them there is nothing yet. The search field appears from the ninth entry on,
 * and stays while a search value is set, so that it can still be cleared.
 */
export function entriesView(screen: Screen, open: OpenList<object>): TemplateResult {
  const { entries, handlers } = open;
  if (screen.quantity.isLoading) return html`<div class="entries">${ghosts(screen.text('Loading'), 3)}</div>`;
  return html`<div class="entries" ${label({ tap: screen.onEntriesLabelTap, input: screen.onHeaderLabelChange })}>
      ${handlers.add ? addition(screen, handlers.dates) : nothing}
      ${open.isChosen && entries.length > 0 ? choice(screen, entries) : nothing}
      ${entries.length > MANY || screen.searchValue ? searchEntry('Search', screen.text('search'), screen.searchValue) : nothing}
    </div>
    <div class="entries scroll" id="unitQuantitycontainer">
      ${list({
        rows: screen.entries,
        row: (entry) => entryRow(screen, open, entry),
        tap: screen.onListLabelTap,
        blank:
          entries.length > 0 ? blank('search', screen.text('nothingFound')) : noEntries(screen, handlers),
      })}
    </div>`;
}

/**
 * The hint on how to add one is given only where the opener has an `add` handler.
 */
function noEntries(screen: Screen, { add, dates }: EntryHandlers<object>): TemplateResult {
  const hint = dates ? texts.addDate : texts.addSerial;
  return blank(dates ? 'calendar' : 'box', screen.text(texts.noEntries), add && screen.text(hint));
}

/** The field for what is added: a serial, or the days of a new entry. */
function addition(screen: Screen, dates: EntryHandlers<object>['dates']): TemplateResult {
  const { newEntry } = screen;
  const add = html`<button type="button" class="btn" key="addFeature" submitButton aria-label=${screen.text('add')}>
    ${icon('plus')}
  </button>`;
  // Without `dates` a new entry is known by its serial, typed or scanned into
  // `newEntry.ItemBatch`.
  if (!dates) {
    const name = screen.text(texts.newSerial);
    return html`<div class="acts">
      <div class="entry">
        <input key="ItemBatch" .value=${newEntry.ItemBatch} placeholder=${name} aria-label=${name} maxlength="30" autocomplete="off" />
        <button type="button" class="tool" key="barcode" aria-label=${screen.text(texts.scan)}>${icon('scan')}</button>
      </div>
      ${add}
    </div>`;
  }
  // A day gets its button only if `dates` has a label for it, so an entry may ask for one day or
  // both.
  return html`<div class="acts">
    ${(['date1', 'date2'] as const).map((key) =>
      dates[key]
        ? html`<button type="button" class="entry" aria-haspopup="dialog" key=${key}>
            <span class="quiet">${screen.text(dates[key])}</span> ${toDMYString(newEntry[key])}
          </button>`
        : nothing,
    )}
    ${add}
  </div>`;
}

/**
 * The count is out of all entries, but `isAllChosen` leaves out those that another field has
 * taken. Of 5 serials with 2 given as a bonus and 3 chosen here, the text says 3 of 5 and the
 * button already offers to choose none.
 */
function choice(screen: Screen, entries: readonly QuantityEntry[]): TemplateResult {
  const fieldName = screen.quantity.fieldName!;
  const count = entries.filter((entry) => isEntryChosen(entry, fieldName)).length;
  const isAll = isAllChosen(entries, fieldName);
  return html`<div class="sum">
    <span class="quiet" role="status">${screen.text(texts.chosen, count, entries.length)}</span>
    <button type="button" class="btn" key=${isAll ? 'UnSelectAll' : 'SelectAll'}>${screen.text(isAll ? texts.none : 'all')}</button>
  </div>`;
}

function entryRow(screen: Screen, open: OpenList<object>, entry: QuantityEntry): TemplateResult {
  const { fieldName, featureIndex, field, itemData } = screen.quantity.target!;
  const name = nameOf(screen, open, entry);
  const row = { key: 'entry', name, meta: datesOf(screen, open, entry), keys: keysOf(screen, open, entry) };
  // Chosen entries have no number, so they return before any quantity is worked out. One that a
  // sibling field uses is locked: while InvoiceItemQty is edited, a serial with InvoiceBonusQty 1
  // cannot be taken too.
  if (open.isChosen) {
    return serialRow({
      ...row,
      isChosen: isEntryChosen(entry, fieldName),
      isLocked: isUsedElsewhere(entry, fieldName),
    });
  }
  // `featureIndex` counts in `open.entries`, not in the rows shown, so the entry itself is
  // compared and a search does not move the mark.
  const isCurrent = open.entries[featureIndex] === entry;
  // The current entry shows what the pad holds, the others what is stored in them.
  const quantity = (isCurrent ? padValue(screen.quantity.pad) : entry[fieldName]) as number | null;
  const { utils } = screen;
  const isOfPieces = field.UseItemCWUnitList;
  // Zero is split only to learn the smallest unit, whose short name goes with a count of 0.
  const [smallest] = utils.splitUnits(itemData, 0, isOfPieces);
  const held = isOfPieces ? entry.ExistCWQty : entry.ExistQty;
  // `Number.isFinite` is false for null and undefined, so an unknown stock is left out, while a
  // stock of 0 is still turned into text.
  const there = Number.isFinite(held) && utils.unitText(itemData, held!, isOfPieces);
  // Where somebody has to look first, nothing is no count yet.
  const none = quantity === null && entry.IsChecked === 0 ? '–' : num(0, smallest!.short);
  // Both 0 and null end in `none`: null with IsChecked 0 is a dash, a typed 0 is shown as 0 of the
  // smallest unit.
  return serialRow({
    ...row,
    isCurrent,
    end: html`${quantity ? utils.unitCounts(itemData, quantity, isOfPieces) : none}
      ${there ? html`<span class="quiet">${screen.text(texts.ofThere, there)}</span>` : nothing}`,
  });
}

/** What an entry is called: its serial or batch, else the state that the items are in. */
const nameOf = (
  screen: Screen,
  { type }: OpenList<object>,
  entry: QuantityEntry,
): string | TemplateResult => {
  // Tested first, so that goods without a batch are named as such whatever number the entry
  // carries.
  if (type === 'Batch' && entry.BatchID === 0) return screen.text(texts.noBatch);
  return type !== 'Status' && (entry.BatchNumber || entry.ItemBatch)
    ? code(String(entry.BatchNumber || entry.ItemBatch))
    : screen.lan(entry, 'ItemStatusDesc') || toDMYString(entry.ItemQtyDate);
};

/**
 * The status is told here only beside a serial or batch; otherwise `nameOf` already uses it as the
 * name, and it would stand there twice. Empty parts are dropped before joining, so no dot is left
 * over.
 */
function datesOf(screen: Screen, { type }: OpenList<object>, entry: QuantityEntry): string {
  const status = type !== 'Status' && entry.ItemBatch ? screen.lan(entry, 'ItemStatusDesc') : '';
  const from = toDMYString(entry.ProductionDate);
  const until = toDMYString(entry.ExpiryDate);
  return [status, from && screen.text(texts.made, from), until && screen.text(texts.expires, until)]
    .filter(Boolean)
    .join(' · ');
}

/**
 * The buttons of a row follow from what the opener handles: without `states`, `check` or
 * `canRemove` the matching one is missing. A missing IsChecked counts as 0, so its button is not
 * pressed.
 */
function keysOf(screen: Screen, { handlers }: OpenList<object>, entry: QuantityEntry): RowKey[] {
  const keys: RowKey[] = [];
  if (handlers.states) {
    keys.push({ key: 'ReturnItemStatus', icon: 'edit', text: screen.text(texts.status) });
  }
  if (handlers.check) {
    const isPressed = Number(entry.IsChecked ?? 0) > 0;
    keys.push({ key: 'IsChecked', icon: 'check', text: screen.text(texts.checked), isPressed });
  }
  if (handlers.canRemove) keys.push({ key: 'deleteFeature', icon: 'delete', text: screen.text('remove') });
  return keys;
}
