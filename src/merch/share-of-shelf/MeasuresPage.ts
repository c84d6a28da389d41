/** How much room the company's goods take on each shelf: its part and the whole, by widths and boards or by what its kind of shelf is measured in. */
import { html, nothing, type TemplateResult } from 'lit';
import { bfruLocationTrackSharingUnitDetail } from '../../data/tables/locationTrackings.ts';
import { icon } from '../../kit/icon.ts';
import type { KeyTap } from '../../kit/label.ts';
import { list } from '../../kit/list.ts';
import { num } from '../../kit/number.ts';
import { blank, cells } from '../../kit/parts.ts';
import { marked } from '../../kit/search.ts';
import { UnitQuantity } from '../../ui/unit-quantity/UnitQuantity.ts';
import type { KeypadField } from '../../ui/unit-quantity/UnitQuantityConfig.ts';
import { sharingDuty } from '../tracking/sharingDuty.ts';
import { showPlan } from '../tracking/showPlan.ts';
import { percent } from './percent.ts';
import type { SharedLocation, ShelfSharingController } from './ShelfSharingController.ts';
import { averageShare, DIMENSIONS, measuredShare, objectionTo, unitMeasures } from './shares.ts';
import texts from './texts.ts';

const unitIds = ({ units }: SharedLocation) => units.map(({ ShelfSharingUnitID }) => ShelfSharingUnitID);

/**
 * The values sit in each location's measures: under the names in DIMENSIONS for a shelf without
 * units, under two names per unit for the others. The keypad fills them by way of #enter, and
 * onFootTap saves them.
 */
export class MeasuresPage {
  readonly #screen: ShelfSharingController;
  #keypad: UnitQuantity<SharedLocation> | undefined;
  /**
   * The shelf tapped last. A round of questions begun for another shelf sees the change and ends.
   */
  #inWork: SharedLocation | undefined;

  constructor(screen: ShelfSharingController) {
    this.#screen = screen;
  }

  /** Which units there are is known when the shelves have been read. */
  get keypad(): UnitQuantity<SharedLocation> {
    // Built at first use and then kept. The controller creates this page while its locations are
    // still empty, so a keypad built in the constructor would have no fields for units.
    this.#keypad ??= this.#makeKeypad();
    return this.#keypad;
  }

  #makeKeypad(): UnitQuantity<SharedLocation> {
    const screen = this.#screen;
    // Several shelves can have the same unit; the map keeps one entry per id, so each unit yields
    // one pair of fields.
    const units = new Map(
      screen.locations.flatMap((one) => one.units).map((unit) => [unit.ShelfSharingUnitID, unit]),
    );
    // The value belongs to location.measures under fieldName, not to the location itself, which is
    // why fieldData is given.
    const field = (
      fieldName: string,
      title: KeypadField<SharedLocation>['title'],
      isOffered: (location: SharedLocation) => boolean,
    ): KeypadField<SharedLocation> => ({
      fieldName,
      fieldData: 'measures',
      fieldType: 'int',
      title,
      isOffered,
      confirm: (location: SharedLocation, value: number) => this.#enter(location, fieldName, value),
    });
    return new UnitQuantity<SharedLocation>(screen, {
      fieldList: [
        ...DIMENSIONS.map((name) => field(name, texts[name], (location) => location.units.length === 0)),
        ...[...units.values()].flatMap((unit) => {
          const name = screen.lan(unit, 'ShelfSharingUnitDesc');
          // A unit's two fields are offered only for shelves that have the unit, the dimensions
          // above only for shelves without units.
          const has = (location: SharedLocation) => unitIds(location).includes(unit.ShelfSharingUnitID);
          const [actual, total] = unitMeasures(unit.ShelfSharingUnitID);
          return [
            field(actual, screen.text(texts.ourPart, name), has),
            field(total, screen.text(texts.whole, name), has),
          ];
        }),
      ],
      title: (location) => screen.lan(location, 'LocationDesc'),
      itemStore: {
        // A getter, so the keypad gets the shelves as searched and filtered at that moment, not as
        // they were when it was built.
        get rows() {
          return screen.found;
        },
      },
      keys: ({ LocationPlanogramId }) =>
        LocationPlanogramId ? [{ key: 'Planogram', text: screen.text(texts.plan) }] : [],
      // Planogram is the only key offered above, so the key itself is not looked at.
      onUnitQuantityTap: (_, location) => showPlan(screen, location),
    });
  }

  /** Asks for one measure after the other: none is of use without the rest. Whoever turns to another shelf goes on there. */
  async #measure(location: SharedLocation): Promise<void> {
    const names = location.units.length > 0 ? unitIds(location).flatMap(unitMeasures) : DIMENSIONS;
    // Zero is a value; only null or an absent name counts as missing.
    const missing = () => names.find((name) => (location.measures[name] ?? null) === null);
    this.#inWork = location;
    // Begins with the first gap, or with the first measure if there is none, so a complete shelf
    // can still be changed. If only the third is missing, it alone is asked for: once it is
    // entered, missing gives undefined and the loop ends.
    for (let name: string | undefined = missing() ?? names[0]; name; name = missing()) {
      const isConfirmed = await this.keypad.ask(location, name);
      // A name still missing after its own question would otherwise be asked for again without
      // end.
      if (!isConfirmed || this.#inWork !== location || missing() === name) return;
    }
  }

  #enter(location: SharedLocation, name: string, value: number) {
    const screen = this.#screen;
    const mayBeNothing = screen.tolka.getSetting('AllowTotalZeroInSOS', 1) !== 1;
    // Checked before anything is stored, so a refused value leaves the measures as they were.
    const objection = objectionTo(location.measures, name, value, mayBeNothing);
    if (objection) return screen.refuse(objection);
    location.measures = { ...location.measures, [name]: value };
    screen.keep(location);
    return true;
  }

  shareOf(location: SharedLocation): number | null {
    // As long as the measures give no share, the one stored with the shelf is used, and null
    // remains if it has none.
    return measuredShare(location.measures, unitIds(location)) ?? location.LocationSharingPercent;
  }

  /** Saves the shelves whose measures have changed. */
  onFootTap = async ({ key }: KeyTap): Promise<void> => {
    if (key !== 'confirm') return;
    const screen = this.#screen;
    // A list of its own, because each save takes its shelf out of screen.changed; the number told
    // at the end still counts them all.
    const changed = screen.locations.filter(({ LocationID }) => screen.changed.has(LocationID));
    const isWhole = (location: SharedLocation) =>
      measuredShare(location.measures, unitIds(location)) !== undefined;
    // Complete shelves are saved one by one. If one fails, the round stops: those before it are
    // saved, while it and the later ones stay marked as changed.
    for (const location of changed.filter(isWhole)) {
      const isSaved = await screen.save(location, this.shareOf(location)!, async (tracking) => {
        const { LocationID, measures } = location;
        const dimensions = Object.fromEntries(DIMENSIONS.map((name) => [name, measures[name] ?? null]));
        await tracking.note(LocationID, { ...dimensions, LocationSharingPercent: this.shareOf(location) });
        await tracking.replace(
          bfruLocationTrackSharingUnitDetail,
          { LocationID },
          unitIds(location).map((LocationSharingUnitID) => {
            const [actual, total] = unitMeasures(LocationSharingUnitID);
            return {
              LocationID,
              LocationSharingUnitID,
              LocationSharingUnitQty: measures[actual] ?? null,
              LocationSharingTotalUnitQty: measures[total] ?? null,
            };
          }),
        );
      });
      if (!isSaved) return;
    }
    // The first incomplete shelf is named and the panel stays open, though the complete ones are
    // saved by now.
    const half = changed.find((location) => !isWhole(location));
    if (half) return screen.core.showMessage('SharingNotComplete', [screen.lan(half, 'LocationDesc')]);
    screen.core.tell('SharingSaved', [changed.length]);
    await screen.core.removePanel(screen);
  };

  /**
   * A tap opens the brands where faces are counted and otherwise starts the questions for the
   * measures. When faces are counted, the keypad is not touched here, so it is not built
   * needlessly.
   */
  rows(): unknown {
    const screen = this.#screen;
    return list({
      rows: screen.found,
      key: ({ LocationID }) => LocationID,
      row: (location) => this.#row(location),
      tap: ({ record }) =>
        screen.countsFaces ? screen.faces.open(record) : screen.run(() => this.#measure(record)),
      seek: screen.countsFaces ? undefined! : this.keypad.seek,
      blank: blank('search', screen.text('nothingFound')),
    });
  }

  /**
   * Covers all shelves of the screen, not just those found; a shelf without a share goes in as
   * null.
   */
  get average(): number | undefined {
    return averageShare(this.#screen.locations.map((location) => this.shareOf(location)));
  }

  #row(location: SharedLocation): TemplateResult {
    const screen = this.#screen;
    const share = this.shareOf(location);
    const { measures, units } = location;
    const value = (name: string) => ((measures[name] ?? null) === null ? '–' : num(measures[name]!));
    // The duty is judged by the share shown in this row, so measures entered but not saved yet
    // count too.
    const isDue = sharingDuty(screen.app, { ...location, LocationSharingPercent: share }) === 'due';
    // Each pair is our part and the whole. Without units, the first and third dimensions make up
    // the widths, the second and fourth the boards.
    const pairs =
      units.length > 0
        ? units.map((unit) => {
            const [actual, total] = unitMeasures(unit.ShelfSharingUnitID);
            return [
              screen.lan(unit, 'ShelfSharingUnitDesc'),
              html`${value(actual)} / ${value(total)}`,
            ] as const;
          })
        : ([
            [screen.text(texts.width), html`${value(DIMENSIONS[0])} / ${value(DIMENSIONS[2])}`],
            [screen.text(texts.boards), html`${value(DIMENSIONS[1])} / ${value(DIMENSIONS[3])}`],
          ] as const);
    // countsFaces is tested first, so that drawing a row does not build the keypad when faces are
    // counted.
    return html`<button class="row ${!screen.countsFaces && location === this.keypad.itemRecord ? 'on' : ''}" key="location">
      ${icon('shelf', 'lead')}
      <span class="name">${marked(screen.lan(location, 'LocationDesc'), screen.searchtext)}</span>
      ${
        screen.countsFaces && screen.changed.has(location.LocationID)
          ? html`<span class="end state warn">${screen.text(texts.notSaved)}</span>`
          : share === null
            ? html`<span class="end state ${isDue ? 'warn' : ''}">${screen.text(isDue ? texts.due : texts.open)}</span>`
            : html`<span class="end">${percent(screen.utils, share)}</span>`
      }
      ${screen.countsFaces ? nothing : cells(pairs)}
    </button>`;
  }
}
