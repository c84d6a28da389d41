/**
 * Fridges, stands and other fixtures of the company are looked for in a shop: a tap or a scan says that one is there. What else is to be said of
 * it, such as its state, lies behind one key. Fixtures that nobody knew of here are added on a page of their own.
 */
import { toTolkaDate, toTolkaString } from '../../base/dates.ts';
import { PictureKind } from '../../core/images/album.ts';
import { sql } from '../../data/sql.ts';
import type { FixtureItem, FixtureStatus, FixtureUsage } from '../../data/tables/fixtures.ts';
import type { PictureRank } from '../../data/tables/locations.ts';
import { MoreKeys, type ScreenAction } from '../../documents/MoreKeys.ts';
import { dropUnusedPictures } from '../../documents/pictures.ts';
import type { KeyTap } from '../../kit/label.ts';
import type { ListSeek, RecordTap } from '../../kit/list.ts';
import { agree } from '../../ui/asking/agree.ts';
import { PictureGrid } from '../../ui/pictures/PictureGrid.ts';
import { PICTURE_RANKS } from '../../ui/pictures/pictureRanks.ts';
import { UnitQuantity } from '../../ui/unit-quantity/UnitQuantity.ts';
import type { Answer } from '../../ui/unit-quantity/UnitQuantityConfig.ts';
import { findFixtureOnline } from '../online-fixtures/findFixtureOnline.ts';
import { noteKey, ShopCheckController } from '../ShopCheckController.ts';
import { AddedFixtures } from './AddedFixtures.ts';
import {
  type Fixture,
  FixtureCheck,
  type FixturePicture,
  hasCode,
  hasSerial,
  lacksSerial,
  newFixture,
} from './FixtureCheck.ts';
import { picturesOf, readFixtures, writeFixtureCheck } from './savedFixtures.ts';
import { mayTakeBack } from './takeBack.ts';
import texts from './texts.ts';

const USAGES = sql<FixtureUsage>`SELECT * FROM bfrdFixtureUsage ORDER BY FixtureUsageID`;
const STATUSES = sql<FixtureStatus>`SELECT * FROM bfrdFixtureStatus ORDER BY FixtureStatusID`;
const ITEMS = sql<FixtureItem>`SELECT * FROM bfrdFixtureItem ORDER BY ItemID`;

/** The values of `MustScanFixtureBarcode`: who stands before a fixture can scan it. */
const MustScan = { all: 1, serials: 2 } as const;
export class FixtureCheckController extends ShopCheckController<readonly Fixture[]> {
  readonly code = 'FIXTURECHECK';
  check!: FixtureCheck;
  usages: readonly FixtureUsage[] = [];
  statuses: readonly FixtureStatus[] = [];
  /** What may be added. */
  items: readonly FixtureItem[] = [];
  ranks: readonly PictureRank[] = [];
  /** The one of which everything is shown. */
  expanded: Fixture | undefined;
  seek: ListSeek<Fixture> = {};
  /** As the check that is corrected has told of them. */
  #before: readonly Fixture[] = [];

  readonly keypad = new UnitQuantity<Fixture>(this, {
    fieldList: [
      {
        fieldName: 'AvailableFixtureQty',
        fieldType: 'int',
        title: texts.there,
        isOffered: (fixture) => !hasSerial(fixture),
        confirm: this.confirmAvailableQty,
      },
      {
        fieldName: 'UsedFixtureQty',
        fieldType: 'int',
        title: texts.used,
        isOffered: (fixture) => !hasSerial(fixture),
        confirm: this.confirmUsedQty,
      },
      {
        fieldName: 'FixtureItemValue',
        fieldType: 'money',
        title: texts.value,
        isOffered: ({ known }) => !known,
        confirm: this.confirmValue,
      },
    ],
  });

  /** Those of the fixture that is expanded. */
  readonly pictures: PictureGrid<FixturePicture> = new PictureGrid<FixturePicture>(this, {
    pictures: () => this.expanded?.pictures ?? [],
    change: (pictures) => this.tell(this.expanded!, { pictures }),
    make: (PictureID) => this.pictures.newPicture(PictureID),
    imageType: () => PictureKind.shopCheck,
    ranks: () => this.ranks,
    isSaved: ({ PictureID }) => picturesOf(this.#before).some((one) => one.PictureID === PictureID),
  });

  readonly added = new AddedFixtures(this);
  readonly more = new MoreKeys<FixtureCheckController>(this, () => [addKey, noteKey]);

  get kept(): readonly Fixture[] {
    return this.check.kept;
  }

  async offer(kept?: readonly Fixture[]): Promise<void> {
    const { corrected, CustomerID } = this;
    const known = await this.data.transaction(async (tx) => {
      this.usages = await tx.getKept(USAGES);
      this.statuses = await tx.getKept(STATUSES);
      this.items = await tx.getKept(ITEMS);
      this.ranks = await tx.getKept(PICTURE_RANKS);
      return readFixtures(
        tx,
        CustomerID,
        corrected && { VouTypeID: corrected.type, VouNumber: corrected.number },
      );
    });
    this.#before = known.filter(({ state }) => state !== 'open').map((one) => ({ ...one }));
    this.check = new FixtureCheck(known, kept);
    this.openPage({ name: 'fixtures' });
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
    if (key === 'ItemNotExist') return this.#miss(record);
    if (key === 'RemoveFixture') return this.#takeBack(record);
    if (this.#mustScan(record))
      return this.core.showMessage('MustReadItemBarcode', [this.lan(record, 'ItemName')]);
    return this.#keys[key]?.(record, element);
  };

  readonly #keys: Record<string, (fixture: Fixture, element: Element | undefined) => unknown> = {
    Checked: (fixture) => {
      this.check.tick(fixture);
      this.unsaved.keep();
    },
    Status: (fixture, element) => this.#askStatus(fixture, element),
    Usage: (fixture, element) => this.#askUsage(fixture, element),
    ItemNote: (fixture) => this.#askNoteOf(fixture),
    TakePicture: (fixture) => this.#showPictures(fixture),
    AvailableQtyMinus: (fixture) => this.confirmAvailableQty(fixture, fixture.AvailableFixtureQty - 1),
    AvailableQty: (fixture) => this.keypad.show(fixture, 'AvailableFixtureQty'),
    AvailableQtyAdd: (fixture) => this.confirmAvailableQty(fixture, fixture.AvailableFixtureQty + 1),
    UsedQtyMinus: (fixture) => this.confirmUsedQty(fixture, fixture.UsedFixtureQty - 1),
    UsedQty: (fixture) => this.keypad.show(fixture, 'UsedFixtureQty'),
    UsedQtyAdd: (fixture) => this.confirmUsedQty(fixture, fixture.UsedFixtureQty + 1),
    AddSerial: (fixture) => this.added.askSerial(fixture),
    ReceiveDate: (fixture) => this.#askReceiveDate(fixture),
    Value: (fixture) => this.keypad.show(fixture, 'FixtureItemValue'),
  };

  async #askUsage(fixture: Fixture, anchor?: Element): Promise<boolean> {
    const chosen = await this.core.showMenuList({
      anchor,
      rows: [...this.usages],
      value: fixture.FixtureUsageID ?? undefined,
      title: this.text(texts.usage),
      valueField: 'FixtureUsageID',
      displayField: 'FixtureUsageDesc',
    });
    if (chosen) this.tell(fixture, { FixtureUsageID: chosen.FixtureUsageID });
    return chosen !== undefined;
  }
  async #askStatus(fixture: Fixture, anchor?: Element): Promise<boolean> {
    const chosen = await this.core.showMenuList({
      anchor,
      rows: [...this.statuses],
      value: fixture.FixtureStatusID ?? undefined,
      title: this.text(texts.status),
      valueField: 'FixtureStatusID',
      displayField: 'FixtureStatusDesc',
    });
    if (chosen) this.tell(fixture, { FixtureStatusID: chosen.FixtureStatusID });
    return chosen !== undefined;
  }

  async #askNoteOf(fixture: Fixture): Promise<void> {
    const labelTitle = this.lan(fixture, 'ItemName');
    const answer = await this.tolka.showMoreInfo({ labelTitle, Notes: fixture.FixtureNote });
    if (answer) this.tell(fixture, { FixtureNote: answer.Notes ?? '' });
  }

  async #askReceiveDate(fixture: Fixture): Promise<void> {
    const dateValue = toTolkaDate(fixture.FixtureItemReceivedDate);
    const date = await this.tolka.showDatePicker({ title: this.text(texts.received), dateValue });
    if (date) this.tell(fixture, { FixtureItemReceivedDate: toTolkaString(date) });
  }

  /** Each picture is kept as it is taken. The first one is taken at once. */
  async #showPictures(fixture: Fixture): Promise<void> {
    this.expanded = fixture;
    this.openPage({ name: 'pictures', titlebar: { title: this.lan(fixture, 'ItemName') } });
    if (fixture.pictures.length > 0) return;
    await this.pictures.take();
    if (fixture.pictures.length === 0) await this.closePage();
  }

  /** None is no number of a thing that is there. */
  async confirmAvailableQty(fixture: Fixture, value: number): Promise<Answer> {
    if (value <= 0) return fixture.known ? this.#miss(fixture) : this.refuse('InvalidAvailableQty');
    this.check.count(fixture, value);
    this.unsaved.keep();
    return true;
  }

  confirmUsedQty(fixture: Fixture, value: number): Answer {
    if (value < 0) return false;
    if (value > fixture.AvailableFixtureQty)
      return this.refuse('UsedQtyExcdAvlblQty', fixture.AvailableFixtureQty);
    this.tell(fixture, { UsedFixtureQty: value });
    return true;
  }

  confirmValue(fixture: Fixture, value: number): Answer {
    this.tell(fixture, { FixtureItemValue: value });
    return true;
  }

  async #miss(fixture: Fixture): Promise<boolean> {
    const name = this.lan(fixture, 'ItemName');
    if ((await this.core.showConfirmMessage('ConfirmItemNotExist', [name])) !== true) return false;
    this.check.miss(fixture);
    this.unsaved.keep();
    return true;
  }

  /** What has come by a slip may always go. */
  async #takeBack(fixture: Fixture): Promise<void> {
    const { app, asker, CustomerID } = this;
    const facts = { app, customer: { CustomerID }, line: fixture };
    if (fixture.known && !(await agree([mayTakeBack], facts, asker))) return;
    this.check.takeBack(fixture);
    this.unsaved.keep();
    if (!fixture.known) await this.#dropPictures([fixture]);
  }

  onTakenBackTap = ({ record }: RecordTap<Fixture>): void => {
    this.check.find(record);
    this.unsaved.keep();
  };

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
      fixtures.find(({ ItemBatch }) => ItemBatch.toLowerCase() === code.trim().toLowerCase());
    if (!found) return this.#findElsewhere(code);
    this.check.find(found);
    this.unsaved.keep();
    this.show(found, false);
  }

  /** The company may know it at another customer. */
  async #findElsewhere(code: string): Promise<void> {
    if ((await this.core.showConfirmMessage('InvalidBarcodeMessage', [code])) !== true) return;
    const found = await findFixtureOnline(this, code);
    if (!found) return;
    const fixture = newFixture({ ...found, ItemUnitListID: found.ItemUnitListID ?? 1 }, found.ItemBatch, {
      IsAssignedToOtherCustomer: 1,
    });
    this.show(this.check.add(fixture));
    this.unsaved.keep();
  }

  // The end ---------------------------------------------------------------------------------------------------------

  onFixturesLabelTap = async (tap: KeyTap): Promise<void> => {
    if (await this.more.tap(tap)) return;
    if (tap.key === 'Barcode') await this.device.showBarcodeScanner();
    else if (tap.key === 'addFixtureButton') await this.added.open();
    else if (tap.key === 'Save') await this.confirmFixtureCheck();
  };

  onPicturesLabelTap = async (tap: KeyTap): Promise<void> => {
    if (!(await this.pictures.tap(tap)) && tap.key === 'Done') await this.closePage();
  };

  /** Leads to what is still missing. */
  async confirmFixtureCheck(): Promise<void> {
    const { check, core, note, tolka } = this;
    if (check.entered.length === 0) return core.showMessage('FixtureCheckNotChanged');
    for (const fixture of check.untold) if (!(await this.#complete(fixture))) return;
    const { open } = check;
    if (open && tolka.getSetting('MustCheckAllFixtures', 0) === 1) {
      await core.showMessage('MustCheckAllFixItem', [this.lan(open, 'ItemName')]);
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
    await this.core.showMessage('FixtrueInvalidData', [this.lan(fixture, 'ItemName')]);
    return (
      (!lacksSerial(fixture) || (await this.added.askSerial(fixture))) &&
      (fixture.FixtureUsageID !== null || (await this.#askUsage(fixture))) &&
      (fixture.FixtureStatusID !== null || (await this.#askStatus(fixture)))
    );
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
