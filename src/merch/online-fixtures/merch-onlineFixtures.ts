/** Where the company believes a fixture to be, which the user may have before him: the customer, his address and his telephone. */
import { html, nothing, type TemplateResult } from 'lit';
import { texts } from '../../base/translations.ts';
import { areasAround, areaText } from '../../core/product/areas.ts';
import { ScreenController } from '../../core/screens/ScreenController.ts';
import { screen } from '../../core/screens/screen.ts';
import type { Geo } from '../../data/tables/customers.ts';
import { icon } from '../../kit/icon.ts';
import { type KeyTap, label } from '../../kit/label.ts';
import { list, type RecordTap } from '../../kit/list.ts';
import { code } from '../../kit/number.ts';
import { pick } from '../../kit/parts.ts';
import type { OnlineFixture } from './findFixtureOnline.ts';

/**
 * The three possible titles are here: initPanel puts `several` or `here` in place of `title`,
 * which the screen definition at the end sets.
 */
const words = texts({
  title: ['Listed at another customer', 'مسجّل لدى عميل آخر', 'Enregistré chez un autre client'],
  here: ['Listed here by now', 'أصبح مسجّلًا هنا', 'Désormais enregistré ici'],
  several: ['Which one stands here?', 'أيها موجود هنا؟', 'Lequel est ici ?'],
  report: ['It is here', 'إنه هنا', 'Il est ici'],
  notHere: ['It is not', 'ليس هنا', "Il n'y est pas"],
});

/**
 * Opened by findFixtureOnline, which awaits the answer. A tap on a row only moves `current`; the
 * buttons below end the dialog, either with `current` or with no value at all, and the latter
 * means that nothing was reported.
 */
export class OnlineFixturesController extends ScreenController<
  { fixtures: readonly OnlineFixture[] },
  OnlineFixture
> {
  /** The one that is looked at, and that is reported. */
  current!: OnlineFixture;
  /**
   * The areas by GeoID, filled once when the panel starts. Fixtures without a GeoID share the
   * entry under null.
   */
  #areas = new Map<number | null, readonly Geo[]>();

  /**
   * Needs at least one fixture, since the first becomes `current` unchecked. findFixtureOnline
   * keeps to this: for an empty reply it shows a message and never opens the dialog.
   */
  async initPanel({ fixtures }: { fixtures: readonly OnlineFixture[] }): Promise<void> {
    this.current = fixtures[0]!;
    // A colleague may have found it here since the last synchronisation.
    const isHere = this.current.CustomerID === this.core.getIntSetting('VisitCustomerID', 0);
    // With several fixtures the question of which one comes first, even when the first of them is
    // listed here. With a single one listed elsewhere, neither branch applies and the title of the
    // definition stays.
    if (fixtures.length > 1) this.titlebar = { title: words.several };
    else if (isHere) this.titlebar = { title: words.here };
    // Read ahead of time, because addressOf is called while the rows are drawn and cannot wait for
    // the database.
    await this.data.transaction(async (tx) => {
      for (const { GeoID } of fixtures) this.#areas.set(GeoID, await areasAround(tx, GeoID));
    });
  }

  /** The street as his record has it, then the areas. */
  addressOf({ CustomerAddress, GeoID }: OnlineFixture): readonly string[] {
    // A GeoID that has not been read yet counts as having no areas, so a row can be drawn before
    // the transaction is done.
    const areas = areaText(this.#areas.get(GeoID) ?? [], this.core.LangTag);
    // Empty parts are dropped so that no blank line is drawn: a customer without a street but with
    // areas gets one line, one with neither gets none.
    return [CustomerAddress ?? '', areas].filter(Boolean);
  }

  onOnlineFixturesListItemTap({ record }: RecordTap<OnlineFixture>): void {
    this.current = record;
  }

  /**
   * Closing without a value makes the answer undefined, which findFixtureOnline hands on to its
   * caller as "not reported".
   */
  onOnlineFixturesLabelTap({ key }: KeyTap): void {
    if (key === 'Report') this.close(this.current);
    if (key === 'cancel') this.close();
  }
}

function onlineFixturesView(dialog: OnlineFixturesController): TemplateResult {
  const { config, current } = dialog;
  // Taken from `current`, so the telephone row follows the choice and disappears when the chosen
  // customer has no number. Spaces are shown but left out of the link: "050 123 4567" dials as
  // tel:0501234567.
  const { CustomerContactPerson1: person, CustomerMobile1: phone } = current;
  return html`
    <div class="picks" role=${config.fixtures.length > 1 ? 'radiogroup' : nothing}>
      ${list({
        rows: config.fixtures,
        row: (fixture) => fixtureRow(dialog, fixture),
        tap: dialog.onOnlineFixturesListItemTap,
      })}
      ${
        phone
          ? html`<a class="row" href=${`tel:${phone.replace(/\s/g, '')}`}>
              ${icon('phone', 'lead')}<span class="name">${code(phone)}<small>${person}</small></span>
            </a>`
          : nothing
      }
    </div>
    <div class="acts" ${label({ tap: dialog.onOnlineFixturesLabelTap })}>
      <button class="btn" key="cancel">${dialog.text(words.notHere)}</button>
      <button class="btn main" key="Report">${dialog.text(words.report)}</button>
    </div>`;
}

function fixtureRow(dialog: OnlineFixturesController, fixture: OnlineFixture): TemplateResult {
  // A single fixture leaves nothing to choose, so its row is plain text without a key; several
  // become radio buttons, in step with the radiogroup role around them.
  const isOne = dialog.config.fixtures.length === 1;
  // Compared by identity: `current` is one of the objects of `config.fixtures`, so two fixtures
  // with the same serial are still told apart. Copying the rows would lose the mark.
  const isCurrent = fixture === dialog.current;
  const content = html`
    <span class="name">
      <b>${dialog.lan(fixture, 'CustomerDesc')}</b>
      <small>${dialog.lan(fixture, 'ItemName')} · ${code(fixture.ItemBatch)}</small>
      ${dialog.addressOf(fixture).map((line) => html`<small>${line}</small>`)}
    </span>`;
  return isOne
    ? html`<div class="row">${content}</div>`
    : html`<button class="row" role="radio" aria-checked=${isCurrent} key="fixture">${content}${pick(isCurrent)}</button>`;
}

declare global {
  interface Screens {
    'merch-onlineFixtures': OnlineFixturesController;
  }
}

export default screen({
  type: 'onlineFixtures',
  controller: OnlineFixturesController,
  view: onlineFixturesView,
  titlebar: { title: words.title },
});
