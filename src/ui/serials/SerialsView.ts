/** Above, the serials; below, how many there are, and where more are typed. */
import { html, nothing, type TemplateResult } from 'lit';
import { type IconName, icon } from '../../kit/icon.ts';
import { label } from '../../kit/label.ts';
import { list } from '../../kit/list.ts';
import { code, num } from '../../kit/number.ts';
import { blank, tick } from '../../kit/parts.ts';
import type { ItemSerial, SerialsController } from './SerialsController.ts';
import texts from './texts.ts';

type Screen = SerialsController;

export function serialsView(screen: Screen): TemplateResult {
  const { serials } = screen;
  return html`
    <div class="body">
      ${list({
        rows: serials,
        row: serialOf(screen),
        tap: screen.onItemBatchListTap,
        blank: blank('scan', screen.text(texts.none), screen.text(texts.noneHint)),
      })}
    </div>
    <footer class="foot" ${label({ tap: screen.onSerialsLabelTap, input: screen.onSerialsLabelChange })}>
      ${entry(screen, serials.length)}
      <div class="acts">
        ${
          screen.isChoice
            ? html`<button class="btn" key="selectAll">${screen.text(texts.chooseAll)}</button>`
            : html`<button class="btn" key="deleteAll" ?disabled=${serials.length === 0}
                aria-label=${screen.text(texts.removeAll)}>${icon('delete')}</button>`
        }
        <button class="btn main" key="ok">${icon('check')}${screen.text('confirm')}</button>
      </div>
    </footer>`;
}

const serialOf = (screen: Screen) => (serial: ItemSerial) =>
  screen.isChoice
    ? serialRow({ key: 'SelectItem', name: code(serial.ItemBatch), isChosen: !!serial.Checked })
    : serialRow({
        key: 'serial',
        name: code(serial.ItemBatch),
        keys: [{ key: 'deleteItem', icon: 'delete', text: screen.text('remove') }],
      });

/** While one scans, a swipe or a tap makes more room for the list. */
function entry(screen: Screen, count: number): TemplateResult {
  const data = { AutoHide: screen.core.getIntSetting('AutoHide', 0) };
  const isOpen = data.AutoHide === 0;
  return html`<div class="sum" ${label({ data })}>
      <div class="figure" role="status">
        <span>${screen.isChoice ? screen.text(texts.chosen, count) : screen.text(texts.counted)}</span>
        ${num(screen.ItemCount)}
      </div>
      <button class="btn" key="AutoHide" aria-expanded=${isOpen} aria-label=${screen.text(texts.type)}>
        ${icon(isOpen ? 'down' : 'edit')}
      </button>
    </div>
    ${isOpen ? range(screen) : nothing}`;
}

function range(screen: Screen): TemplateResult {
  const field = (key: string, name: string, value: string, order: number): TemplateResult =>
    html`<label class="entry">
      <input key=${key} .value=${value} placeholder=${name} aria-label=${name} maxlength="30" autocomplete="off"
        autocapitalize="characters" tabindex=${order} @focus=${order === 2 ? begin : nothing} />
    </label>`;
  /** Fills in the end of the range at once: the first digit may follow before the next drawing. */
  const begin = ({ target }: Event): void => {
    screen.onToTextFieldFocus();
    (target as HTMLInputElement).value = screen.to;
  };
  return html`<div class="fromto">
    ${field('fromTextField', screen.text(texts.from), screen.from, 1)}
    ${field('toTextField', screen.text(texts.to), screen.to, 2)}
    <button class="btn" key="add" submitButton ?disabled=${!screen.from} aria-label=${screen.text('add')}>${icon('plus')}</button>
  </div>`;
}

// A row ----------------------------------------------------------------------------------------------------------------

interface SerialRow {
  /** The key of a tap on it. */
  key: string;
  name: unknown;
  end?: unknown;
  meta?: unknown;
  /** Whether it is ticked; absent where there is nothing to choose. */
  isChosen?: boolean;
  /** Whether it is the one that is being worked on. */
  isCurrent?: boolean;
  /** Whether it cannot be chosen now. */
  isLocked?: boolean;
  keys?: readonly RowKey[];
}

export interface RowKey {
  key: string;
  icon: IconName;
  text: string;
  isPressed?: boolean;
}

/** A serial or another entry of a list: ticked where it can be chosen, with its own keys beside it. */
export function serialRow(row: SerialRow): TemplateResult {
  const { isChosen, isCurrent, isLocked, keys = [] } = row;
  const isTicked = isChosen !== undefined;
  return html`<div class="serial ${isCurrent || isChosen ? 'on' : ''}">
    <button type="button" class="row ${isLocked ? 'past' : ''}" key=${row.key} ?disabled=${isLocked}
      role=${isTicked ? 'checkbox' : nothing} aria-checked=${isChosen ?? nothing} aria-current=${isCurrent || nothing}>
      ${isTicked ? tick(isChosen) : nothing}
      <span class="name">${row.name}</span>
      ${row.end === undefined ? nothing : html`<span class="end">${row.end}</span>`}
      ${row.meta ? html`<span class="meta">${row.meta}</span>` : nothing}
    </button>
    ${keys.map(
      ({ key, icon: name, text, isPressed }) =>
        html`<button type="button" class="tool" key=${key} aria-label=${text} title=${text}
          aria-pressed=${isPressed ?? nothing}>${isPressed === undefined ? icon(name) : tick(isPressed)}</button>`,
    )}
  </div>`;
}
