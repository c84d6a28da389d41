/** The page of fixtures that stand in the shop and that its list lacks: each kind is chosen or scanned, and then its serials. */
import { html, nothing, type TemplateResult } from 'lit';
import type { FixtureItem } from '../../data/tables/fixtures.ts';
import { icon } from '../../kit/icon.ts';
import { type KeyTap, label } from '../../kit/label.ts';
import { list } from '../../kit/list.ts';
import { blank } from '../../kit/parts.ts';
import {
  type Fixture,
  type FixtureKind,
  hasCode,
  hasSerial,
  lacksSerial,
  newFixture,
} from './FixtureCheck.ts';
import type { FixtureCheckController } from './FixtureCheckController.ts';
import { fixtureRow } from './fixtureRow.ts';
import texts from './texts.ts';

/** The value of `AddFixtureCheckSerialMode` with which serials are typed. */
const TYPED_ONLY = 2;

/**
 * Has no list of its own: it works on the check that the screen holds. Whatever is chosen, typed
 * or scanned ends in `#put` or in the screen's `tell`, and both keep the change as unsaved work.
 */
export class AddedFixtures {
  readonly #screen: FixtureCheckController;

  constructor(screen: FixtureCheckController) {
    this.#screen = screen;
  }

  get areAllowed(): boolean {
    const { CustomerID, tolka } = this.#screen;
    return tolka.getCustomerSetting('AllowAddFixturesInMobile', CustomerID, 1) === 1;
  }
  get #areSerialsTyped(): boolean {
    return this.#screen.tolka.getSetting('AddFixtureCheckSerialMode', 1) === TYPED_ONLY;
  }

  /**
   * The page opens before a kind is asked for, so whoever cancels the choice still has a page on
   * which to scan or choose again.
   */
  async open(): Promise<void> {
    const screen = this.#screen;
    if (screen.items.length === 0) return screen.core.showMessage('noAssignedFixtureItems');
    screen.openPage({ name: 'added', titlebar: { title: texts.customerFixtures } });
    if (screen.check.added.length === 0) await this.#addChosen();
  }

  #choose(rows: readonly FixtureItem[], title: string): Promise<FixtureItem | undefined> {
    return this.#screen.tolka.showSearchableMenuList({
      rows: [...rows],
      valueField: 'ItemID',
      displayField: 'ItemName',
      title,
    });
  }

  async #addChosen(): Promise<void> {
    const chosen = await this.#choose(this.#screen.items, this.#screen.text(texts.which));
    if (chosen) await this.#add(chosen);
  }

  /** A kind without serials is on the list once, and counted there. */
  async #add(item: FixtureItem): Promise<void> {
    const { check, core, tolka } = this.#screen;
    // A kind with serials starts with an empty one, to be filled in by `askSerial`; a counted kind
    // goes by the default batch.
    const batch = hasSerial(item) ? '' : tolka.getSetting('DefaultItemBatch', '');
    const before = check.get(item.ItemID, batch);
    // One that still waits for its serial passes, and so does one that was taken back: `check.add`
    // then brings the same fixture again instead of a double.
    if (before && !lacksSerial(before) && before.state !== 'takenBack')
      return core.showMessage('BatchAlreadyExist', [core.lan(item, 'ItemName')]);
    // It is on the list before its serial is asked for. After a cancel it stays there without one,
    // and the save asks again.
    const fixture = this.#put(item, batch);
    if (lacksSerial(fixture)) await this.askSerial(fixture);
  }

  #put(item: FixtureKind, batch: string): Fixture {
    const { check, details, unsaved } = this.#screen;
    const usual = {
      FixtureUsageID: details.usages[0]?.FixtureUsageID ?? null,
      FixtureStatusID: details.statuses[0]?.FixtureStatusID ?? null,
    };
    // `add` may return a fixture that was there before, and then the new one with its usual values
    // is dropped. Go on with what it returns.
    const fixture = check.add(newFixture(item, batch, usual));
    this.#screen.show(fixture);
    unsaved.keep();
    return fixture;
  }

  /**
   * True only if the serial was taken: a cancel, mere spaces or a serial that is there already
   * give false, and the controller then stops its save.
   */
  async askSerial(fixture: Fixture): Promise<boolean> {
    const { core } = this.#screen;
    const typed = await core.showInput('serial', {
      inputLabelText: this.#screen.text(texts.serialOf, core.lan(fixture, 'ItemName')),
      inputMaxLength: 50,
      inputIsBarcodeFill: !this.#areSerialsTyped,
    });
    return typed !== undefined && this.#takeSerial(fixture, typed.trim());
  }

  /** One that has a serial already gets a second one beside it. */
  async #takeSerial(fixture: Fixture, serial: string): Promise<boolean> {
    const { check, core } = this.#screen;
    if (!serial) return false;
    // The lookup ignores case: after "cm-1", "CM-1" is refused for the same kind.
    const before = check.get(fixture.ItemID, serial);
    if (before && before.state !== 'takenBack') {
      await core.showMessage('ItemBatchExists', [serial]);
      return false;
    }
    // A fixture without a serial is filled in where it stands. Otherwise only its kind is copied
    // into a new one, without its note or pictures.
    if (lacksSerial(fixture)) this.#screen.tell(fixture, { ItemBatch: serial });
    else this.#put(fixture, serial);
    return true;
  }

  /** One more of a kind, or a serial: of the kind that was added last, or of one that he names then. */
  async scan(code: string): Promise<void> {
    const { check, core, items } = this.#screen;
    // The codes of kinds come first, so they can be scanned even where serials must be typed.
    const item = items.find((one) => hasCode(one, code));
    if (item) return this.#add(item);
    if (this.#areSerialsTyped) return core.showMessage('InsertSerialsManualOnly');
    const serial = code.trim();
    const numbered = check.added.filter(hasSerial);
    // One that waits for a serial goes before the last one added. Counted kinds were filtered out,
    // as they take none.
    const last = numbered.find(lacksSerial) ?? numbered.at(-1);
    if (last) return void (await this.#takeSerial(last, serial));
    const kind = await this.#choose(items.filter(hasSerial), this.#screen.text(texts.whatIs, serial));
    // This fixture only carries the kind. As it has a serial, `#takeSerial` checks for a double
    // and has `#put` make the one that is listed.
    if (kind) await this.#takeSerial(newFixture(kind, serial), serial);
  }

  /**
   * An arrow function, so that `this` holds when `view` hands it over as a handler. Confirm only
   * closes the page; the check is saved from the main one.
   */
  onAddFixtureCheckLabelTap = async ({ key }: KeyTap): Promise<void> => {
    if (key === 'Barcode') await this.#screen.device.showBarcodeScanner();
    else if (key === 'addNewFixtureButton') await this.#addChosen();
    else if (key === 'Confirm') await this.#screen.closePage();
  };

  view(): TemplateResult {
    const screen = this.#screen;
    const { check, seek } = screen;
    // Until something is added, adding is the main key and there is no Confirm.
    const isEmpty = check.added.length === 0;
    const { keypad } = screen.details;
    return html`<div class="body">
        ${list({
          rows: check.added,
          row: (fixture) => fixtureRow(screen, fixture),
          tap: screen.onFixturesListItemTap,
          seek: keypad.itemRecord ? keypad.seek : seek,
          blank: blank('plus', screen.text(texts.nothingNew), screen.text(texts.nothingNewHint)),
        })}
      </div>
      <footer class="foot" ${label({ tap: this.onAddFixtureCheckLabelTap })}><div class="acts">
        <button class="btn" key="Barcode" aria-label=${screen.text(texts.scan)}>${icon('scan')}</button>
        <button class="btn ${isEmpty ? 'main' : ''}" key="addNewFixtureButton">${screen.text(texts.addAnother)}</button>
        ${isEmpty ? nothing : html`<button class="btn main" key="Confirm">${screen.text('done')}</button>`}
      </div></footer>`;
  }
}
