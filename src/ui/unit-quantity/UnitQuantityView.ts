/** From above: what it is about, the fields that can be typed, the typed value, the keys, and what comes next. */
import { html, nothing, type TemplateResult } from 'lit';
import type { CountedUnit } from '../../core/utils/UtilsController.ts';
import { icon } from '../../kit/icon.ts';
import { label } from '../../kit/label.ts';
import { num } from '../../kit/number.ts';
import { type PadBox, type PadHead, padActs, padBoxes, padHead, padKeys } from '../pad/PadView.ts';
import { padValue } from '../pad/pad.ts';
import { padTypes } from '../pad/padTypes.ts';
import { entriesView } from './EntriesView.ts';
import { openList } from './entries.ts';
import { fieldTabs } from './FieldTabs.ts';
import { HOME, PRICE_HISTORY } from './Place.ts';
import { priceHistoryView } from './PriceHistoryView.ts';
import texts from './texts.ts';

import type { UnitQuantityController } from './UnitQuantityController.ts';

type Screen = UnitQuantityController;

export function unitQuantityView(screen: Screen): TemplateResult {
  const { config, isRefused, isWaiting, pad, place } = screen.quantity;
  const { canType, feature, hasValue, list } = place!;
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
  const { config, pad, place } = screen.quantity;
  const { field, fieldList, itemData, itemRecord, itemUnitList, list } = place!;
  const title = config.title?.(itemRecord) ?? screen.lan(itemData, 'ItemName');
  // A number alone has its name beside it, and of several fields the tabs tell which one it is.
  const isNamed = fieldList.length > 1 || !padTypes[field.fieldType].hasUnits;
  const name = isNamed ? '' : screen.text(field.title);
  const about = config.about?.(itemRecord);
  const shown: PadHead = { title, about: name && about ? html`${name} · ${about}` : name || about };
  if (field.fieldType !== 'unitQty' || list) return shown;

  const quantity = padValue(pad) as number | null;
  if (quantity !== null && itemUnitList.length > 1) {
    const counts = inTypedUnit(screen, quantity);
    shown.value = counts.map(([count, unit], index) => html`${index > 0 ? ' ' : nothing}${num(count, unit)}`);
  }
  const available = field.available?.(itemRecord);
  if (available === null || available === undefined) return shown;
  const left = available - (quantity ?? 0);
  const count = inTypedUnit(screen, Math.abs(left)).flat().join(' ');
  shown.more =
    left >= 0
      ? screen.text(texts.left, count)
      : html`<span class="state bad">${icon('warn')}${screen.text(texts.tooMany, count)}</span>`;
  return shown;
}

/** Who types 3 boxes beside a carton reads "7 bx", and the pieces that fill no box. */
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

/** The smallest one first. */
function namedUnits(screen: Screen): CountedUnit[] {
  const { field, itemData } = screen.quantity.place!;
  return screen.utils.splitUnits(itemData, 0, field.UseItemCWUnitList);
}

// Fields and features -------------------------------------------------------------------------------------------------

function fields(screen: Screen): TemplateResult | typeof nothing {
  const { fieldList, list } = screen.quantity.place!;
  const views = features(screen);
  // Of a quantity that comes from its entries alone there is nothing else to show.
  const isAlone = views.length === 0 || (list && fieldList[0]!.disableNumpad);
  if (fieldList.length === 1 && isAlone) return nothing;
  return html`<div class="choice">${fieldTabs(screen)}${views}</div>`;
}

/** Of what the quantity is made up, and what the item cost before. */
function features(screen: Screen): TemplateResult[] {
  const { config, place } = screen.quantity;
  const { feature, field, itemData } = place!;
  // Of some batches always the first to expire is taken: there is nothing to choose.
  const isAutomatic = (itemData.BatchTrackingModeID ?? 0) > 2;
  const entries = isAutomatic ? undefined : openList(field.list, itemData);
  const key = (name: string, iconName: 'list' | 'clock', text: string): TemplateResult => {
    const isOpen = feature === name;
    return html`<button type="button" class="tool" key=${`feature${isOpen ? HOME : name}`} aria-pressed=${isOpen}
      aria-label=${text} title=${text}>${icon(iconName)}</button>`;
  };
  return [
    ...(entries ? [key(field.list!.feature, 'list', screen.text(texts[entries.type]))] : []),
    ...(config.priceHistory ? [key(PRICE_HISTORY, 'clock', screen.text(texts.PriceHistory))] : []),
  ];
}

function openersKeys(screen: Screen): TemplateResult | typeof nothing {
  const { config, itemRecord } = screen.quantity;
  const keys = config.keys?.(itemRecord!) ?? [];
  if (keys.length === 0) return nothing;
  return html`<div class="chips" ${label({ tap: screen.onHeaderLabelTap })}>
    ${keys.map(
      ({ key, text, isPressed }) =>
        html`<button type="button" class="chip" key=${key} aria-pressed=${isPressed ?? nothing}>${text}</button>`,
    )}
  </div>`;
}

// What is typed -------------------------------------------------------------------------------------------------------

/** A box for each unit of the item, else one that is named after the field. */
function boxes(screen: Screen): PadBox[] {
  const { field, itemUnitList } = screen.quantity.place!;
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
