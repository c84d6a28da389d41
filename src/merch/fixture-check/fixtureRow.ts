/** Draws a fixture: whether it was found, and behind one key everything that can be said of it. */
import { html, nothing, type TemplateResult } from 'lit';
import { toDMYString } from '../../base/dates.ts';
import type { Text } from '../../base/translations.ts';
import { icon } from '../../kit/icon.ts';
import { code, num } from '../../kit/number.ts';
import { tickKey } from '../../kit/parts.ts';
import { type Fixture, hasSerial, lacksSerial } from './FixtureCheck.ts';
import type { FixtureCheckController as Screen } from './FixtureCheckController.ts';
import texts from './texts.ts';

/**
 * A tap on the row means 'Checked' while the fixture is open, so one tap says that it was found.
 * Later taps on the row expand it, and so does the arrow in any state. The tick key keeps sending
 * 'Checked' whatever the state.
 */
export function fixtureRow(screen: Screen, fixture: Fixture): TemplateResult {
  const { state } = fixture;
  const name = screen.lan(fixture, 'ItemName');
  const fullName = fullNameOf(screen, fixture);
  // Compares the objects themselves, so one row at most is expanded. A copy of the fixture with
  // the same content would not count.
  const isExpanded = fixture === screen.expanded;
  // The tick has three looks: true for found, 'mixed' for missing and false for what is still
  // open.
  const isOn = state === 'missing' ? 'mixed' : state === 'there';
  return html`<div>
    <div class="branch" style="--depth: 0">
      <div class="row" key=${state === 'open' ? 'Checked' : 'Expand'}>
        ${tickKey('Checked', isOn, fullName)}
        <span class="name">${name}</span>
        ${hasSerial(fixture) ? nothing : html`<span class="end ${state === 'open' ? '' : 'entered'}">${quantity(fixture)}</span>`}
        <span class="meta">${about(screen, fixture)}</span>
      </div>
      <button class="tool" key="Expand" aria-expanded=${isExpanded} aria-label=${`${screen.text(texts.more)}: ${fullName}`}>
        ${icon('next', 'turn')}
      </button>
    </div>
    ${isExpanded ? details(screen, fixture) : nothing}
  </div>`;
}

/** There may be several fridges of a kind. */
export const fullNameOf = (screen: Screen, fixture: Fixture): string =>
  [screen.lan(fixture, 'ItemName'), fixture.ItemBatch].filter(Boolean).join(' ');

/** How many there are, of how many. */
const quantity = ({ AvailableFixtureQty, known, state }: Fixture) => {
  // Undefined for a fixture the company does not know, which then shows its number alone.
  const expected = known?.FixtureQty;
  const found = state === 'missing' ? 0 : AvailableFixtureQty;
  // With 5 expected, 3 found shows as 3 / 5, a missing one as 0 / 5, and 5 found as a plain 5.
  // While the fixture is open nothing has been counted, so no comparison is drawn. An expected
  // number of 0 or null is left out too.
  return state === 'open' || !expected || expected === found ? num(found) : num(found, `/ ${expected}`);
};

/**
 * A missing fixture has no use or condition to show, only its batch and the warning. The filter
 * drops what is empty, so the dots stand only between words that are there.
 */
function about(screen: Screen, fixture: Fixture): TemplateResult {
  const { ItemBatch, known, state } = fixture;
  const isThere = state !== 'missing';
  const words = [
    ItemBatch && code(ItemBatch),
    isThere && screen.details.usageOf(fixture),
    isThere && screen.details.statusOf(fixture),
  ].filter(Boolean);
  // The look 'bad' also changes the icon to the stop sign; other looks get the warning sign.
  const note = (text: Text, look = 'warn') =>
    html`<span class="state ${look}">${icon(look === 'bad' ? 'stop' : 'warn')}${screen.text(text)}</span>`;
  return html`<span>${words.map((word, index) => html`${index > 0 ? ' · ' : nothing}${word}`)}</span>
    ${isThere ? nothing : note(texts.missing, 'bad')}
    ${state === 'open' && known?.ItemIsExist === 0 ? note(texts.missedBefore) : nothing}
    ${lacksSerial(fixture) ? note(texts.noSerial) : nothing}
    ${fixture.IsAssignedToOtherCustomer ? note(texts.ofOther) : nothing}`;
}

/** Of what is not there only a note and pictures tell more. */
function details(screen: Screen, fixture: Fixture): TemplateResult {
  // The chips send their `key` to the tap handler of the list. An undefined `shown` falls back to
  // what was said, or else to the title, which is why the key for removing passes undefined twice
  // just to reach its look.
  const { FixtureItemReceivedDate, FixtureItemValue, FixtureNote, known, pictures, state } = fixture;
  const { tolka, utils } = screen;
  // The labels read aloud include the batch, as the same chips would otherwise sound alike for two
  // fixtures of one kind.
  const name = fullNameOf(screen, fixture);
  /** Shows what was said of it, or that something can be. */
  const chip = (
    key: string,
    text: Text,
    said?: string | false,
    shown: unknown = said || screen.text(text),
    look = '',
  ) =>
    html`<button class="chip ${look}" key=${key} aria-label=${[screen.text(text), said, name].filter(Boolean).join(': ')}>${shown}</button>`;
  const choice = (key: string, text: Text, said: string) =>
    chip(key, text, said, html`${said || screen.text(text)} ${icon('unfold')}`);
  // A note of this check hides the last one the company knows. An empty note counts as none, so
  // the last one then shows again.
  const note = FixtureNote || known?.LastNote;
  // Pictures are offered unless the setting is 0. Without the setting the default of 1 applies.
  const hasPictures = tolka.getSetting('FixtureScreenShotMode', 1) !== 0;
  const isThere = state !== 'missing';
  // Serial number, date and value can be given only for a new fixture that belongs to no other
  // customer. Date and value are tested against null and not for truth, so a value of 0 is shown
  // as money and not as unsaid. The key 'ItemNotExist' is for known fixtures only; a new one can
  // just be removed.
  return html`
    ${note ? html`<p class="pack quiet">${note}</p>` : nothing}
    ${
      isThere && !hasSerial(fixture)
        ? html`${counter(screen, texts.there, 'AvailableQty', fixture.AvailableFixtureQty)}
            ${counter(screen, texts.used, 'UsedQty', fixture.UsedFixtureQty)}`
        : nothing
    }
    ${
      isThere
        ? html`<div class="chips">
            ${choice('Usage', texts.usage, screen.details.usageOf(fixture))}
            ${choice('Status', texts.status, screen.details.statusOf(fixture))}
          </div>`
        : nothing
    }
    ${
      known || fixture.IsAssignedToOtherCustomer
        ? nothing
        : html`<div class="chips under">
            ${hasSerial(fixture) ? chip('AddSerial', lacksSerial(fixture) ? texts.serial : texts.oneMore) : nothing}
            ${chip('ReceiveDate', texts.received, FixtureItemReceivedDate !== null && toDMYString(FixtureItemReceivedDate))}
            ${
              FixtureItemValue === null
                ? chip('Value', texts.value)
                : chip('Value', texts.value, utils.moneyText(FixtureItemValue), utils.money(FixtureItemValue))
            }
          </div>`
    }
    <div class="chips under">
      ${isThere ? chip('RemoveFixture', known ? texts.takeBack : texts.remove, undefined, undefined, 'apart') : nothing}
      ${known && isThere ? chip('ItemNotExist', texts.notHere) : nothing}
      ${chip('ItemNote', texts.note, undefined, icon('edit'))}
      ${hasPictures ? chip('TakePicture', texts.pictures, pictures.length > 0 && String(pictures.length), html`${icon('camera')}${pictures.length || nothing}`) : nothing}
    </div>`;
}

/**
 * The names of the keys are built from `key`: 'UsedQty' gives 'UsedQtyMinus', 'UsedQty' and
 * 'UsedQtyAdd', and FixtureDetails.keys must have all three. The number is itself a key, which
 * opens the keypad.
 */
function counter(screen: Screen, text: Text, key: string, value: number): TemplateResult {
  const name = screen.text(text);
  return html`<div class="row">
    <span class="name">${name}</span>
    <span class="end stepper" role="group" aria-label=${name}>
      <button class="tool" key=${`${key}Minus`} aria-label=${`− ${name}`}>${icon('minus')}</button>
      <button key=${key}>${num(value)}</button>
      <button class="tool" key=${`${key}Add`} aria-label=${`+ ${name}`}>${icon('plus')}</button>
    </span>
  </div>`;
}
