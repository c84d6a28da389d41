/**
 * Leads through the locations of the visited customer, for screens that show one at a time:
 *
 *   readonly pager = new LocationPager(this);
 *   async initPanel({ LocationID }: AtLocation) { if (!(await this.pager.load(LocationID))) return this.refuse('NoLocations'); … }
 *   html`<div class="body">${this.pager.head()} …</div>`
 *   html`<footer class="foot"><div class="acts" ${label({ tap: this.onFootTap })}>${this.pager.keys()} …</div></footer>`
 *   if (this.pager.tap(key)) return; // first in the handler of the foot
 *   readBarcode = (code: string) => this.pager.scan(code);
 */
import { html, type TemplateResult } from 'lit';
import { texts } from '../../base/translations.ts';
import type { ScreenController } from '../../core/screens/ScreenController.ts';
import type { Location } from '../../data/tables/locations.ts';
import { readLocations } from '../../documents/shop.ts';
import { icon } from '../../kit/icon.ts';
import { type KeyTap, label } from '../../kit/label.ts';

const words = texts({
  shelves: ['Shelves', 'الرفوف', 'Rayons'],
  previous: ['Previous shelf', 'الرف السابق', 'Rayon précédent'],
  next: ['Next shelf', 'الرف التالي', 'Rayon suivant'],
});

/** With what such a screen is opened; without it, at the first location. */
export interface AtLocation {
  LocationID?: number;
}

export class LocationPager {
  readonly #screen: ScreenController;
  locations: readonly Location[] = [];
  #index = 0;

  constructor(screen: ScreenController) {
    this.#screen = screen;
  }

  /** False where the customer has no locations. */
  async load(LocationID?: number): Promise<boolean> {
    const { core, data } = this.#screen;
    this.locations = await data.transaction((tx) =>
      readLocations(tx, core.getIntSetting('VisitCustomerID', 0)),
    );
    this.#index = Math.max(
      0,
      this.locations.findIndex((location) => location.LocationID === LocationID),
    );
    return this.locations.length > 0;
  }

  get location(): Location {
    return this.locations[this.#index]!;
  }
  get name(): string {
    return this.#screen.lan(this.location, 'LocationDesc');
  }

  /** The name of the location, behind which the others are. A shop can have forty. */
  head(): TemplateResult {
    return html`<div ${label({ tap: this.#choose })}>
      <button class="head" key="location" aria-haspopup="dialog"><span>${this.name}</span>${icon('next', 'turn')}</button>
    </div>`;
  }
  #choose = async ({ element: anchor }: KeyTap): Promise<void> => {
    const chosen = await this.#screen.tolka.showSearchableMenuList({
      anchor,
      rows: [...this.locations],
      title: this.#screen.text(words.shelves),
      value: this.location.LocationID,
      valueField: 'LocationID',
      displayField: 'LocationDesc',
    });
    if (chosen) this.#index = this.locations.indexOf(chosen);
  };
  /** Who scans a shelf stands in front of it. */
  async scan(code: string): Promise<void> {
    const found = this.locations.findIndex(({ LocationBarcode }) => LocationBarcode === code);
    if (found < 0) await this.#screen.core.showMessage('InvalidBarcode', [code]);
    else this.#index = found;
  }

  /** False when the key is none of its own. */
  tap(key: string): boolean {
    const step = { PrevLocation: -1, NextLocation: 1 }[key];
    if (!step) return false;
    if (this.locations[this.#index + step]) this.#index += step;
    return true;
  }

  keys(): TemplateResult {
    const key = (name: string, text: string, symbol: 'previous' | 'next', isPossible: boolean) =>
      html`<button class="btn" key=${name} ?disabled=${!isPossible} aria-label=${text}>${icon(symbol)}</button>`;
    const { length } = this.locations;
    return html`${key('PrevLocation', this.#screen.text(words.previous), 'previous', this.#index > 0)}
      ${key('NextLocation', this.#screen.text(words.next), 'next', this.#index < length - 1)}`;
  }
}
