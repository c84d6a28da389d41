/**
 * What can be typed on a record: the first fields beside each other, since they are typed most. The last tab stands for all others
 * when there are many, and lists them with what they hold.
 */
import { html, type TemplateResult } from 'lit';
import { icon } from '../../kit/icon.ts';
import { label } from '../../kit/label.ts';
import { padTypes } from '../pad/padTypes.ts';
import type { Field } from './fields.ts';
import { HOME, Place } from './Place.ts';
import texts from './texts.ts';
import type { UnitQuantityController } from './UnitQuantityController.ts';

type Screen = UnitQuantityController;

const MOST_TABS = 3;
export const OTHER_FIELDS = 'otherFields';

export function fieldTabs(screen: Screen): TemplateResult {
  const { fieldIndex, fieldList } = screen.quantity.place!;
  const hasOthers = fieldList.length > MOST_TABS;
  const first = hasOthers ? fieldList.slice(0, MOST_TABS - 1) : fieldList;
  const other = fieldList[fieldIndex]!;
  const isOther = fieldIndex >= first.length;
  // A box of its own has the name beside its number; a second one here would push the keys down.
  const isNamedHere = isOther && padTypes[other.fieldType].hasUnits;
  return html`<div class="tabs" role="group" aria-label=${screen.text(texts.fields)} ${label({ tap: screen.onFieldsLabelTap })}>
    ${first.map(
      ({ title }, index) =>
        html`<button type="button" key=${`field${index}`} aria-pressed=${index === fieldIndex}>${screen.text(title)}</button>`,
    )}
    ${
      hasOthers
        ? html`<button type="button" key=${OTHER_FIELDS} aria-pressed=${isOther} aria-haspopup="listbox">
            ${screen.text(isNamedHere ? other.title : texts.otherFields)}${icon('unfold')}
          </button>`
        : ''
    }
  </div>`;
}

/** Answers the number of a field; nothing when the user has left the list. */
export async function chooseField(screen: Screen, anchor: Element | undefined): Promise<number | undefined> {
  const { config, fieldIndex, fieldList, itemRecord } = screen.quantity.place!;
  const rows = fieldList.slice(MOST_TABS - 1).map((field, position) => {
    const index = position + MOST_TABS - 1;
    const place = new Place(config, itemRecord, field, HOME, 0);
    return { index, title: screen.text(field.title), value: valueText(screen, field, place) };
  });
  const chosen = await screen.core.showMenuList({
    anchor,
    rows,
    value: fieldIndex,
    valueField: 'index',
    displayField: 'title',
    more: ({ value }) => value,
    title: screen.lan(itemRecord, 'ItemName'),
  });
  return chosen?.index;
}

/** Of prices that of the smallest unit says enough. */
function valueText(
  { utils }: Screen,
  { fieldType }: Field<object>,
  { itemData, value }: Place<object>,
): string {
  const amount = Number([value].flat()[0] ?? 0);
  if (fieldType === 'percent') return utils.toPercentStr(amount);
  return fieldType === 'unitQty' ? utils.toUnitQty(itemData, amount) : utils.moneyText(amount);
}
