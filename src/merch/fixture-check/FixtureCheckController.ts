/**
 * Fridges, stands and other fixtures of the company are looked for in a shop: a tap or a scan says that one is there. What else is to be said of
 * it, such as its state, lies behind one key. Fixtures that nobody knew of here are added on a page of their own.
 */
import { sql } from '../../data/sql.ts';
import type { FixtureItem } from '../../data/tables/fixtures.ts';
import { MoreKeys, type ScreenAction } from '../../documents/MoreKeys.ts';
import { dropUnusedPictures } from '../../documents/pictures.ts';
import type { KeyTap } from '../../kit/label.ts';
import type { ListSeek, RecordTap } from '../../kit/list.ts';
import { agree } from '../../ui/asking/agree.ts';
import { findFixtureOnline } from '../online-fixtures/findFixtureOnline.ts';
import { noteKey, ShopCheckController } from '../ShopCheckController.ts';
import type { SavedLine } from '../shopChecks.ts';
import { AddedFixtures } from './AddedFixtures.ts';
import { type Fixture, FixtureCheck, hasCode, hasSerial, lacksSerial, newFixture } from './FixtureCheck.ts';
import { FixtureDetails } from './FixtureDetails.ts';
import { fullNameOf } from './fixtureRow.ts';
import { picturesOf, readFixtures, writeFixtureCheck } from './savedFixtures.ts';
import { mayTakeBack } from './takeBack.ts';
import texts from './texts.ts';

const ITEMS = sql<FixtureItem>`SELECT * FROM bfrdFixtureItem ORDER BY ItemID`;

/** The values of `MustScanFixtureBarcode`: who stands before a fixture can scan it. */
const MustScan = { all: 1, serials: 2 } as const;

export class FixtureCheckController extends ShopCheckController<readonly Fixture[]> {
  readonly code = 'FIXTURECHECK';
  check!: FixtureCheck;
  /** What may be added. */
  items: readonly FixtureItem[] = [];
  /** The one of which everything is shown. */
  expanded: Fixture | undefined;
  seek: ListSeek<Fixture> = {};
  /** As the check that is corrected has told of them. */
  #before: readonly Fixture[] = [];

  readonly details = new FixtureDetails(this);
  readonly added = new AddedFixtures(this);
  readonly more = new MoreKeys<FixtureCheckController>(this, () => [addKey, noteKey]);

  get kept(): readonly Fixture[] {
    return this.check.entered;
  }

  async offer(kept?: readonly Fixture[]): Promise<void> {
    const { corrected, CustomerID } = this;
    const known = await this.data.transaction(async (tx) => {
      await this.details.load(tx);
      this.items = await tx.getKept(ITEMS);
      return readFixtures(
        tx,
        CustomerID,
        corrected && { VouTypeID: corrected.type, VouNumber: corrected.number },
      );
    });
    this.#before = known.filter(({ state }) => state !== 'open').map((one) => ({ ...one }));
    this.check = new FixtureCheck(known, kept);
    if (!this.page) this.openPage({ name: 'fixtures' });
  }

  protected override isShown({ ItemBatch, ItemID }: SavedLine): boolean {
    return this.#before.some((one) => one.ItemID === ItemID && one.ItemBatch === ItemBatch);
  }

  // What is found ---------------------------------------------------------------------------------------------------

  /** Brings it into view, with everything that can be said of it. */
  show(fixture: Fixture, isExpanded = true): void {
    this.expanded = isExpanded ? fixture : undefined;
    this.seek = { record: fixture };
  }

  /** Whoever says something of a fixture has found it. */
  tell(fixture: Fixture, found: Partial<Fixture>): void {
    Object.assign(fixture, found);
    if (fixture.state === 'open') this.check.find(fixture);
    this.unsaved.keep();
  }

  /** Some companies want to be sure that somebody stood before it. What nobody can find nobody can scan. */
  #mustScan(fixture: Fixture): boolean {
    const mode = this.tolka.getSetting('MustScanFixtureBarcode', 0);
    const isAsked = mode === MustScan.all || (mode === MustScan.serials && hasSerial(fixture));
    return isAsked && fixture.state === 'open';
  }

  onFixturesListItemTap = async ({ element, key, record }: RecordTap<Fixture>): Promise<unknown> => {
    if (key === 'Expand') return this.show(record, record !== this.expanded);
    if (key === 'ItemNotExist' || key === 'RemoveFixture') {
      this.details.keypad.close();
      return key === 'ItemNotExist' ? this.miss(record) : this.#takeBack(record);
    }
    if (this.#mustScan(record))
      return this.core.showMessage('MustReadItemBarcode', [fullNameOf(this, record)]);
    if (key === 'Checked') return this.#change(() => this.check.tick(record));
    if (key === 'AddSerial') return this.added.askSerial(record);
    return this.details.keys[key]?.(record, element);
  };

  #change(change: () => void): void {
    change();
    this.unsaved.keep();
  }

  async miss(fixture: Fixture): Promise<boolean> {
    const name = fullNameOf(this, fixture);
    if ((await this.core.showConfirmMessage('ConfirmItemNotExist', [name])) !== true) return false;
    this.#change(() => this.check.miss(fixture));
    return true;
  }

  /** What has come by a slip may always go. */
  async #takeBack(fixture: Fixture): Promise<void> {
    const { app, asker, CustomerID } = this;
    const facts = { app, customer: { CustomerID }, line: fixture };
    if (fixture.known && !(await agree([mayTakeBack], facts, asker))) return;
    this.#change(() => this.check.takeBack(fixture));
    if (!fixture.known) await this.#dropPictures([fixture]);
  }

  onTakenBackTap = ({ record }: RecordTap<Fixture>): void => this.#change(() => this.check.find(record));

  // Scans -----------------------------------------------------------------------------------------------------------

  async readBarcode(code: string): Promise<void> {
    if (this.page?.name === 'added') return this.added.scan(code);
    if (this.page?.name !== 'fixtures') return;
    const fixtures = this.check.all;
    const ofKind = fixtures.filter((fixture) => hasCode(fixture, code));
    // Of several fridges of a kind, one that is still looked for.
    const found =
      ofKind.find(({ state }) => state !== 'there') ??
      ofKind[0] ??
      fixtures.find(({ known }) => known?.CouponBarcode === code) ??
      fixtures.find(({ ItemBatch }) => ItemBatch.toLowerCase() === code.trim().toLowerCase());
    if (!found) return this.#findElsewhere(code);
    this.#change(() => this.check.find(found));
    this.show(found, false);
  }

  /** The company may know it at another customer. What would be asked before the save is asked at once, while the user stands before it. */
  async #findElsewhere(code: string): Promise<void> {
    if ((await this.core.showConfirmMessage('InvalidBarcodeMessage', [code])) !== true) return;
    const found = await findFixtureOnline(this, code);
    if (!found) return;
    const fixture = newFixture({ ...found, ItemUnitListID: found.ItemUnitListID ?? 1 }, found.ItemBatch, {
      IsAssignedToOtherCustomer: 1,
    });
    const added = this.check.add(fixture);
    this.show(added);
    this.unsaved.keep();
    await this.details.askMissing(added);
  }

  // The end ---------------------------------------------------------------------------------------------------------

  onFixturesLabelTap = async (tap: KeyTap): Promise<void> => {
    if (await this.more.tap(tap)) return;
    if (tap.key === 'Barcode') await this.device.showBarcodeScanner();
    else if (tap.key === 'addFixtureButton') await this.added.open();
    else if (tap.key === 'Save') await this.confirmFixtureCheck();
  };

  onPicturesLabelTap = async (tap: KeyTap): Promise<void> => {
    if (!(await this.details.pictures.tap(tap)) && tap.key === 'Done') await this.closePage();
  };

  /** Leads to what is still missing. */
  async confirmFixtureCheck(): Promise<void> {
    const { check, core, details, note, tolka } = this;
    if (check.entered.length === 0) return core.showMessage('FixtureCheckNotChanged');
    for (const fixture of check.there)
      if (details.lacksAny(fixture) && !(await this.#complete(fixture))) return;
    const { open } = check;
    if (open && tolka.getSetting('MustCheckAllFixtures', 0) === 1) {
      await core.showMessage('MustCheckAllFixItem', [fullNameOf(this, open)]);
      return this.show(open);
    }
    await this.save({
      total: () => this.text(texts.count, check.entered.length),
      write: (tx, save, document) =>
        writeFixtureCheck(tx, save, { ...document, fixtures: check.entered, note, before: this.#before }),
    });
  }

  /** Asks for all that the company wants to know of it. */
  async #complete(fixture: Fixture): Promise<boolean> {
    this.show(fixture);
    await this.core.showMessage('FixtrueInvalidData', [fullNameOf(this, fixture)]);
    if (lacksSerial(fixture) && !(await this.added.askSerial(fixture))) return false;
    return this.details.askMissing(fixture);
  }

  isSavedPicture(id: string): boolean {
    return picturesOf(this.#before).some(({ PictureID }) => PictureID === id);
  }
  /** Saved or not: pictures that no check shows are not needed. */
  async onRemovePanel(): Promise<void> {
    if (this.check) await this.#dropPictures([...this.#before, ...this.check.all]);
  }
  #dropPictures(fixtures: readonly Fixture[]): Promise<void> {
    return dropUnusedPictures(
      this.app,
      picturesOf(fixtures).map(({ PictureID }) => PictureID),
    );
  }
}

const addKey: ScreenAction<FixtureCheckController> = {
  key: 'addFixtureButton',
  icon: 'plus',
  text: texts.add,
  isOffered: ({ added }) => added.areAllowed,
  tap: ({ added }) => added.open(),
};
