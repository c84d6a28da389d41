/** Draws a saved document of the van's goods: when and with whom, what it consists of, and what it comes to. */
import { html, nothing, type TemplateResult } from 'lit';
import { toDMYString } from '../../base/dates.ts';
import { texts } from '../../base/translations.ts';
import { sentState } from '../../documents/saved/sentState.ts';
import { icon } from '../../kit/icon.ts';
import { label } from '../../kit/label.ts';
import { list } from '../../kit/list.ts';
import { blank } from '../../kit/parts.ts';
import { marked } from '../../kit/search.ts';
import { ALL, type SavedGoodsController, type SavedLine } from './SavedGoodsController.ts';

type Screen = SavedGoodsController<object>;

/**
 * In `packs` the 0 picks the argument and the forms after it are plural forms, with # standing for
 * the number. English gives two, Arabic five, and French two that read alike.
 */
const names = texts({
  all: ['All', 'الكل', 'Tout'],
  states: ['State of the goods', 'حالة البضاعة', 'État des marchandises'],
  packs: ['{0|1 pack|# packs}', '{0|عبوة واحدة|عبوتان|# عبوات|# عبوة|# عبوة}', '{0|# colis|# colis}'],
  value: ['Value', 'القيمة', 'Valeur'],
  change: ['Change', 'تعديل', 'Modifier'],
});

/** What only some documents say: about the whole, above the goods, and about a line. */
interface More {
  /**
   * Placed between the heading and the list of goods. Left undefined, it draws nothing.
   */
  above?: unknown;
  /**
   * Asked once for each line drawn. An empty answer is dropped by `row`, so it leaves no stray
   * separator.
   */
  about?: (line: SavedLine) => string;
}

export function savedGoodsView(screen: Screen, { about, above }: More = {}): TemplateResult {
  const { canEdit, header, itemStore, kind, TotalQty, utils, value } = screen;
  // A kind without a `state` function, or one that returns nothing for this header, gets no state
  // badge.
  const own = kind.state?.(header);
  // The value is tested against undefined, not for truth, so goods worth 0 still show their value.
  // The keys `Edit` and `Print` are what tell the footer's buttons apart in the one tap handler.
  return html`${filters(screen)}
    <div class="body">
      <div class="pack"><div class="asks">
        <b>${screen.lan(header, 'PartyDesc')}</b>
        <span class="state">${icon('clock')}${toDMYString(header.VoucherDate)} ${utils.toLocalizationString(header.VoucherDate, true)}</span>
        ${own ? html`<span class="state">${icon('info')}${screen.text(own)}</span>` : nothing}
        ${sentState(screen, header)}
      </div></div>
      ${above}
      ${list({
        store: itemStore,
        row: (line: SavedLine) => row(screen, line, about?.(line)),
        key: ({ ItemID }) => ItemID,
        seek: screen.seek,
        blank: blank('search', screen.text('nothingFound')),
      })}
    </div>
    <footer class="foot" ${label({ tap: screen.onBottomLabelTap })}>
      <dl class="facts">
        <div><dt>${screen.text('itemCount', itemStore.totalCount)}</dt><dd>${screen.text(names.packs, TotalQty)}</dd></div>
        ${value === undefined ? nothing : html`<div><dt>${screen.text(names.value)}</dt><dd>${utils.money(value)}</dd></div>`}
      </dl>
      <div class="acts">
        ${canEdit ? html`<button class="btn" key="Edit">${icon('edit')}${screen.text(names.change)}</button>` : nothing}
        <button class="btn main" key="Print">${icon('print')}${screen.text('print')}</button>
      </div>
    </footer>`;
}

/**
 * The order chip is there in any case, but the state chips come only from two states upwards.
 */
function filters(screen: Screen): TemplateResult {
  const { FilterID, states } = screen;
  // The comparison is strict, so a state must be given as a number. One with no ItemStatusID is
  // compared as 0, and its chip is pressed while FilterID is 0.
  const chip = (key: string, text: string, state: number | typeof ALL) =>
    html`<button class="chip" key=${key} aria-pressed=${FilterID === state}>${text}</button>`;
  return html`<div class="chips" role="group" aria-label=${screen.text(names.states)} ${label({ tap: screen.onFilterLabelLabelTap })}>
    ${screen.order.chip()}
    ${
      states.length > 1
        ? [
            chip(ALL, screen.text(names.all), ALL),
            ...states.map((state) =>
              chip(
                `Status_${state.ItemStatusID}`,
                screen.lan(state, 'ItemStatusDesc'),
                state.ItemStatusID ?? 0,
              ),
            ),
          ]
        : nothing
    }
  </div>`;
}

/** Where goods are in several states or batches, each of them is told. */
function row(screen: Screen, line: SavedLine, about = ''): TemplateResult {
  const { typed, utils } = screen;
  // One place with a batch or a non-zero state is enough for all places of the line to be told. If
  // every place has neither, the list stays empty and the total speaks for itself.
  const isTold = line.places.some(({ ItemBatch, ItemStatusID }) => ItemBatch || ItemStatusID);
  const places = isTold
    ? line.places.map((place) => {
        // The state is left out only for a batch whose state is 0 or missing. Without a batch it
        // is named even then, as otherwise nothing would tell the place apart.
        const state = place.ItemStatusID || !place.ItemBatch ? screen.lan(place, 'ItemStatusDesc') : '';
        // A single place needs no quantity of its own, since the row already ends with the line's
        // total.
        const quantity = line.places.length > 1 ? utils.unitText(line, place.ItemQtyInt) : '';
        // Blank parts go before joining, so no double spaces arise. With 5 pieces in state 0
        // without a batch and 2 in state 3 of batch B7, the first part is quantity and state name,
        // the second quantity, state name and B7.
        return [quantity, state, place.ItemBatch].filter(Boolean).join(' ');
      })
    : [];
  return html`<div class="row">
    <span class="name">${marked(screen.lan(line, 'ItemName'), typed)}</span>
    <span class="end">${utils.unitCounts(line, line.ItemQty)}</span>
    <span class="meta"><span>${marked(line.ItemNumber, typed)}</span><span>${[...places, about].filter(Boolean).join(' · ')}</span></span>
  </div>`;
}
