/** The keypad as it is seen, from above: what it is about, the fields that can be typed, the typed value, the keys, and what comes next. */
import { html, nothing, type TemplateResult } from 'lit';
import { toDMYString } from '../../base/dates.ts';
import type { Text } from '../../base/translations.ts';
import { screen } from '../../core/screens/screen.ts';
import type { CountedUnit } from '../../core/utils/UtilsController.ts';
import { type IconName, icon } from '../../kit/icon.ts';
import { label } from '../../kit/label.ts';
import { num } from '../../kit/number.ts';
import { blank, ghosts } from '../../kit/parts.ts';
import { type PadBox, type PadHead, padActs, padBoxes, padHead, padKeys } from '../pad/PadView.ts';
import { padTypes, padValue } from '../pad/pad.ts';
import { entriesView } from './EntriesView.ts';
import { HOME, type OpenList, openList, PRICE_HISTORY } from './KeypadTarget.ts';
import texts from './texts.ts';
import type { PriceHistoryRow } from './UnitQuantityConfig.ts';
import { OTHER_FIELDS, TABS, UnitQuantityController } from './UnitQuantityController.ts';

type Screen = UnitQuantityController;

function unitQuantityView(screen: Screen): TemplateResult {
  const { config, isRefused, isWaiting, pad, target } = screen.quantity;
  const { canType, feature, hasValue, list } = target!;
  return html`<form class="pad" ${label({ touch: screen.onNumbersLabelTap, touchhold: screen.onNumbersLabelTapHold })}>
    ${padHead(screen, head(screen))}
    ${fields(screen)}
    ${openersKeys(screen)}
    ${feature === PRICE_HISTORY ? priceHistoryView(screen) : list ? entriesView(screen, list) : nothing}
    ${hasValue ? padBoxes(screen, pad, boxes(screen), isRefused) : nothing}
    ${canType ? padKeys(screen, pad) : nothing}
    ${padActs(screen, !!(config.itemStore ?? config.showNextRecord), isWaiting)}
  </form>`;
}

/** The whole quantity in one number, and what it leaves. */
function head(screen: Screen): PadHead {
  const { config, pad, target } = screen.quantity;
  const { field, fieldList, itemData, itemRecord, itemUnitList, list } = target!;
  const title = config.title?.(itemRecord) ?? screen.lan(itemData, 'ItemName');
  // A number alone has its name beside it, and of several fields the tabs tell which one it is.
  const isNamed = fieldList.length > 1 || !padTypes[field.fieldType].hasUnits;
  const name = isNamed ? '' : screen.text(field.title);
  const about = config.about?.(itemRecord);
  const shown: PadHead = { title, about: name && about ? html`${name} · ${about}` : name || about };
  if (list) return shown;
  if (config.difference) shown.more = config.difference(itemRecord, Number(padValue(pad)));
  if (field.fieldType !== 'unitQty') return shown;

  const quantity = padValue(pad) as number | null;
  if (quantity !== null && itemUnitList.length > 1) {
    const counts = inTypedUnit(screen, quantity);
    shown.value = counts.map(([count, unit], index) => html`${index > 0 ? ' ' : nothing}${num(count, unit)}`);
  }
  const available = field.available?.(itemRecord);
  if (available === null || available === undefined) return shown;
  const left = available - (quantity ?? 0);
  const typed = inTypedUnit(screen, Math.abs(left)).flat().join(' ');
  // As the list says it, which is in sight. What is too much has to be taken from what is typed.
  const told = screen.utils.unitText(itemData, Math.max(left, 0), field.UseItemCWUnitList) || typed;
  shown.more =
    left >= 0
      ? screen.text(texts.left, told)
      : html`<span class="state bad" role="alert">${icon('warn')}${screen.text(texts.tooMany, typed)}</span>`;
  return shown;
}

/** Who types 3 packs beside a carton reads "7 pk", and the pieces that fill no pack. */
function inTypedUnit(screen: Screen, quantity: number): [count: string, unit: string][] {
  const units = namedUnits(screen);
  const { pack, short } = units[screen.quantity.pad.focus]!;
  const rest = quantity % pack;
  const counts: [number, string][] = [
    [(quantity - rest) / pack, short],
    [rest, units[0]!.short],
  ];
  const filled = counts.filter(([count]) => count !== 0);
  return (filled.length > 0 ? filled : counts.slice(0, 1)).map(([count, unit]) => [
    screen.utils.numberText(count, 0),
    unit,
  ]);
}

/** The units that are typed, the smallest one first. */
function namedUnits(screen: Screen): CountedUnit[] {
  const { field, itemData } = screen.quantity.target!;
  return screen.utils.splitUnits(itemData, 0, field.UseItemCWUnitList);
}

// What can be typed and looked at --------------------------------------------------------------------------------------

/** Nothing where there is but one thing to type, and nothing else to look at. */
function fields(screen: Screen): TemplateResult | typeof nothing {
  const { fieldList, list } = screen.quantity.target!;
  const views = features(screen);
  // Of a quantity that comes from its entries alone there is nothing else to show.
  const isAlone = views.length === 0 || (list && fieldList[0]!.disableNumpad);
  if (fieldList.length === 1 && isAlone) return nothing;
  return html`<div class="choice">${fieldTabs(screen)}${views}</div>`;
}

/**
 * A tab for each field. Where there are many, the first ones have theirs, since they are typed most, and the last tab stands for all others:
 * it lists them with what they hold.
 */
function fieldTabs(screen: Screen): TemplateResult {
  const { fieldIndex, fieldList } = screen.quantity.target!;
  const hasOthers = fieldList.length > TABS;
  const first = hasOthers ? fieldList.slice(0, TABS - 1) : fieldList;
  const current = fieldList[fieldIndex]!;
  const isOther = fieldIndex >= first.length;
  // A box of its own has the name beside its number; a second one here would push the keys down.
  const isNamedHere = isOther && padTypes[current.fieldType].hasUnits;
  return html`<div class="tabs" role="group" aria-label=${screen.text(texts.fields)} ${label({ touch: screen.onFieldsLabelTap, touchhold: screen.onFieldsLabelTap })}>
    ${first.map(
      ({ title }, index) =>
        html`<button type="button" key=${`field${index}`} aria-pressed=${index === fieldIndex}>${screen.text(title)}</button>`,
    )}
    ${
      hasOthers
        ? html`<button type="button" key=${OTHER_FIELDS} aria-pressed=${isOther} aria-haspopup="listbox">
            ${screen.text(isNamedHere ? current.title : texts.otherFields)}${icon('unfold')}
          </button>`
        : ''
    }
  </div>`;
}

/** How the key looks that leads to a list. In shops the batches are days. */
const lookOf = ({ handlers, type }: OpenList<object>): [icon: IconName, name: Text] =>
  handlers.dates || type === 'BeforeQty' || type === 'StoreQty'
    ? ['calendar', texts.byDate]
    : ['list', texts[type]];

/** Keys for what the quantity is made up of, and for what the item cost before. */
function features(screen: Screen): TemplateResult[] {
  const { config, target } = screen.quantity;
  const { feature, field, itemData } = target!;
  // Of some batches always the first to expire is taken: there is nothing to choose.
  const isAutomatic = (itemData.BatchTrackingModeID ?? 0) > 2;
  const list = isAutomatic ? undefined : openList(field.list, itemData);
  const leadsSomewhere =
    list &&
    (feature === field.list!.feature ||
      list.entries.length > 0 ||
      list.handlers.add !== undefined ||
      list.handlers.get !== undefined);
  const key = (name: string, [iconName, text]: [icon: IconName, text: Text]): TemplateResult => {
    const isOpen = feature === name;
    return html`<button type="button" class="tool" key=${`feature${isOpen ? HOME : name}`} aria-pressed=${isOpen}
      aria-label=${screen.text(text)} title=${screen.text(text)}>${icon(iconName)}</button>`;
  };
  return [
    ...(leadsSomewhere ? [key(field.list!.feature, lookOf(list))] : []),
    ...(config.priceHistory ? [key(PRICE_HISTORY, ['clock', texts.PriceHistory])] : []),
  ];
}

/** The keys that the opener has added for this record. */
function openersKeys(screen: Screen): TemplateResult | typeof nothing {
  const { config, itemRecord } = screen.quantity;
  const keys = config.keys?.(itemRecord!) ?? [];
  if (keys.length === 0) return nothing;
  return html`<div class="chips" ${label({ touch: screen.onHeaderLabelTap, touchhold: screen.onHeaderLabelTap })}>
    ${keys.map(
      ({ key, text, isPressed }) =>
        html`<button type="button" class="chip" key=${key} aria-pressed=${isPressed ?? nothing}>${text}</button>`,
    )}
  </div>`;
}

// The boxes of what is typed -------------------------------------------------------------------------------------------

/** A box for each unit of the item, else one that is named after the field. */
function boxes(screen: Screen): PadBox[] {
  const { field, itemUnitList } = screen.quantity.target!;
  const { fieldType } = field;
  const currency = screen.core.getSetting('CurrencySymbol');
  if (!padTypes[fieldType].hasUnits) {
    const note = fieldType === 'money' ? currency : fieldType === 'percent' ? '%' : undefined;
    return [{ key: '', name: screen.text(field.title), note }];
  }
  const units = namedUnits(screen);
  return itemUnitList.map(({ ItemPackSize, ItemUnitID }, index) => {
    const pack = ItemPackSize > 1 ? `${screen.utils.numberText(ItemPackSize, 0)} ${units[0]!.short}` : '';
    return {
      key: `unit${ItemUnitID}`,
      name: units[index]!.name,
      note: fieldType === 'unitPrice' ? currency : pack,
    };
  });
}

// What this customer paid for the item before --------------------------------------------------------------------------

function priceHistoryView(screen: Screen): TemplateResult {
  const { priceHistory } = screen.quantity;
  return html`<div class="entries scroll">
    ${
      priceHistory === undefined
        ? ghosts(screen.text('Loading'), 3)
        : priceHistory.length === 0
          ? blank('clock', screen.text(texts.noPrices))
          : priceHistory.map((row) => priceRow(screen, row))
    }
  </div>`;
}

/** What was paid for one then. Of a line without a quantity nobody knows. */
function priceRow(screen: Screen, row: PriceHistoryRow): TemplateResult {
  const { itemPriceWthDisc: price, itemPriceWthDiscAndTax: withTax, OrderItemQty, OrderDate } = row;
  const { utils, quantity } = screen;
  const isKnown = (value: number | null | undefined): value is number => Number.isFinite(value);
  return html`<div class="row">
    <span class="name">${toDMYString(OrderDate)}</span>
    <span class="end">${isKnown(price) ? utils.money(price) : '–'}</span>
    <span class="meta">
      <span>${utils.toUnitQty(quantity.target!.itemData, OrderItemQty)}</span>
      ${isKnown(withTax) ? html`<span>${screen.text(texts.withTax, utils.moneyText(withTax))}</span>` : nothing}
    </span>
  </div>`;
}

/** Declares the dialog of a keypad. All look alike; `keypads` says in what they differ. */
export const keypadScreen = (type: string) =>
  screen({ type, controller: UnitQuantityController, view: unitQuantityView, inFoot: true });
