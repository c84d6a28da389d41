/** What there is to say of a fixture besides that it is there: how many, how it is used, in which state it is, with a note and pictures. */
import { toTolkaDate, toTolkaString } from '../../base/dates.ts';
import { PictureKind } from '../../core/images/album.ts';
import type { Transaction } from '../../data/database/Transaction.ts';
import { sql } from '../../data/sql.ts';
import type { FixtureStatus, FixtureUsage } from '../../data/tables/fixtures.ts';
import type { PictureRank } from '../../data/tables/locations.ts';
import { PictureGrid } from '../../ui/pictures/PictureGrid.ts';
import { PICTURE_RANKS } from '../../ui/pictures/pictureRanks.ts';
import { UnitQuantity } from '../../ui/unit-quantity/UnitQuantity.ts';
import type { Answer } from '../../ui/unit-quantity/UnitQuantityConfig.ts';
import { type Fixture, type FixturePicture, hasSerial, lacksSerial } from './FixtureCheck.ts';
import type { FixtureCheckController } from './FixtureCheckController.ts';
import texts from './texts.ts';

/**
 * The rows keep this order in the menu that asks for the usage, so the ID decides what stands
 * first there.
 */
const USAGES = sql<FixtureUsage>`SELECT * FROM bfrdFixtureUsage ORDER BY FixtureUsageID`;
const STATUSES = sql<FixtureStatus>`SELECT * FROM bfrdFixtureStatus ORDER BY FixtureStatusID`;

export class FixtureDetails {
  readonly #screen: FixtureCheckController;
  /**
   * Empty until load has run. An empty list also means that a usage is not asked for, so lacksAny
   * and askMissing give the right answer only after load. The same holds for statuses.
   */
  usages: readonly FixtureUsage[] = [];
  statuses: readonly FixtureStatus[] = [];
  ranks: readonly PictureRank[] = [];
  readonly keypad: UnitQuantity<Fixture>;
  /** The pictures of the fixture that is expanded. */
  readonly pictures: PictureGrid<FixturePicture>;

  constructor(screen: FixtureCheckController) {
    this.#screen = screen;
    // A fixture with a serial number stands for one thing, so its two quantities are not offered
    // on the keypad. The counters in its details are left out by the same test.
    const isCounted = (fixture: Fixture) => !hasSerial(fixture);
    // The confirm functions are fields of this class. Fields are set before the body of the
    // constructor runs, so they can be handed over here, and as arrow functions they keep their
    // `this`.
    this.keypad = new UnitQuantity<Fixture>(screen, {
      fieldList: [
        {
          fieldName: 'AvailableFixtureQty',
          fieldType: 'int',
          title: texts.there,
          isOffered: isCounted,
          confirm: this.confirmAvailableQty,
        },
        {
          fieldName: 'UsedFixtureQty',
          fieldType: 'int',
          title: texts.used,
          isOffered: isCounted,
          confirm: this.confirmUsedQty,
        },
        {
          fieldName: 'FixtureItemValue',
          fieldType: 'money',
          title: texts.value,
          // The value can be typed only for a fixture the company does not know yet. For a known
          // one it stays as it is.
          isOffered: ({ known }) => !known,
          confirm: this.confirmValue,
        },
      ],
    });
    // These are functions so that each call reads the present state: load fills the ranks later,
    // another fixture may be expanded by then, and `this.pictures` itself is not set before the
    // grid has been made. A change is told to the expanded fixture without a test, so one must be
    // expanded whenever pictures change.
    this.pictures = new PictureGrid<FixturePicture>(screen, {
      pictures: () => screen.expanded?.pictures ?? [],
      change: (pictures) => screen.tell(screen.expanded!, { pictures }),
      make: (PictureID) => this.pictures.newPicture(PictureID),
      imageType: () => PictureKind.shopCheck,
      ranks: () => this.ranks,
      isSaved: ({ PictureID }) => screen.isSavedPicture(PictureID),
    });
  }

  async load(tx: Transaction): Promise<void> {
    this.usages = await tx.getKept(USAGES);
    this.statuses = await tx.getKept(STATUSES);
    this.ranks = await tx.getKept(PICTURE_RANKS);
  }

  /** How it is used and in which condition it is, in the user's language. Empty where nobody has said it. */
  usageOf(fixture: Fixture): string {
    // An ID that is not in the list gives the same empty text as no ID, so the chip then shows its
    // title instead.
    const usage = this.usages.find(({ FixtureUsageID }) => FixtureUsageID === fixture.FixtureUsageID);
    return usage ? this.#screen.lan(usage, 'FixtureUsageDesc') : '';
  }
  statusOf(fixture: Fixture): string {
    const status = this.statuses.find(({ FixtureStatusID }) => FixtureStatusID === fixture.FixtureStatusID);
    return status ? this.#screen.lan(status, 'FixtureStatusDesc') : '';
  }

  /** What the keys of a fixture do. */
  readonly keys: Record<string, (fixture: Fixture, element: Element | undefined) => unknown> = {
    // The names here must equal the `key` attributes that the details of a row draw. Those of the
    // counters are put together there, as 'AvailableQty' with 'Minus' or 'Add'.
    Status: (fixture, element) => this.#askStatus(fixture, element),
    Usage: (fixture, element) => this.#askUsage(fixture, element),
    ItemNote: (fixture) => this.#askNote(fixture),
    TakePicture: (fixture) => this.#showPictures(fixture),
    // The steps go through the same functions as typed numbers, so the same limits hold. From 1
    // this passes 0, which marks a known fixture as missing and is refused for a new one.
    AvailableQtyMinus: (fixture) => this.confirmAvailableQty(fixture, fixture.AvailableFixtureQty - 1),
    AvailableQty: (fixture) => this.keypad.show(fixture, 'AvailableFixtureQty'),
    AvailableQtyAdd: (fixture) => this.confirmAvailableQty(fixture, fixture.AvailableFixtureQty + 1),
    // At 0 this passes -1, which confirmUsedQty turns down without a message.
    UsedQtyMinus: (fixture) => this.confirmUsedQty(fixture, fixture.UsedFixtureQty - 1),
    UsedQty: (fixture) => this.keypad.show(fixture, 'UsedFixtureQty'),
    UsedQtyAdd: (fixture) => this.confirmUsedQty(fixture, fixture.UsedFixtureQty + 1),
    ReceiveDate: (fixture) => this.#askReceiveDate(fixture),
    Value: (fixture) => this.keypad.show(fixture, 'FixtureItemValue'),
  };

  /**
   * Tells whether something was chosen, so that askMissing can stop when the menu is left. The
   * anchor is the tapped element; askMissing has none to give.
   */
  async #askUsage(fixture: Fixture, anchor?: Element): Promise<boolean> {
    const chosen = await this.#screen.core.showMenuList({
      anchor,
      rows: [...this.usages],
      value: fixture.FixtureUsageID ?? undefined,
      title: this.#screen.text(texts.usage),
      valueField: 'FixtureUsageID',
      displayField: 'FixtureUsageDesc',
    });
    // Leaving the menu keeps the earlier usage.
    if (chosen) this.#screen.tell(fixture, { FixtureUsageID: chosen.FixtureUsageID });
    return chosen !== undefined;
  }

  async #askStatus(fixture: Fixture, anchor?: Element): Promise<boolean> {
    const chosen = await this.#screen.core.showMenuList({
      anchor,
      rows: [...this.statuses],
      value: fixture.FixtureStatusID ?? undefined,
      title: this.#screen.text(texts.status),
      valueField: 'FixtureStatusID',
      displayField: 'FixtureStatusDesc',
    });
    if (chosen) this.#screen.tell(fixture, { FixtureStatusID: chosen.FixtureStatusID });
    return chosen !== undefined;
  }

  /** Where the company has no words for it, it does not want to know. */
  #lacksUsage({ FixtureUsageID }: Fixture): boolean {
    // 0 counts as not said, just like null. A check is stored with 0 where nothing was chosen, and
    // it comes back as 0 when that check is corrected.
    return !FixtureUsageID && this.usages.length > 0;
  }
  #lacksStatus({ FixtureStatusID }: Fixture): boolean {
    return !FixtureStatusID && this.statuses.length > 0;
  }
  /**
   * This also looks at the serial number, which askMissing does not ask for. A fixture can
   * therefore still lack something after askMissing has returned true.
   */
  lacksAny(fixture: Fixture): boolean {
    return lacksSerial(fixture) || this.#lacksUsage(fixture) || this.#lacksStatus(fixture);
  }

  /** Whatever of the two nobody has said yet. */
  async askMissing(fixture: Fixture): Promise<boolean> {
    // The usage comes first, and the status is asked for only once the usage is there. False means
    // that a menu was left without a choice; a usage chosen before that stays.
    return (
      (!this.#lacksUsage(fixture) || (await this.#askUsage(fixture))) &&
      (!this.#lacksStatus(fixture) || (await this.#askStatus(fixture)))
    );
  }

  async #askNote(fixture: Fixture): Promise<void> {
    const labelTitle = this.#screen.lan(fixture, 'ItemName');
    const answer = await this.#screen.tolka.showMoreInfo({ labelTitle, Notes: fixture.FixtureNote });
    // Leaving the dialog changes nothing, while an emptied note is kept as '' and clears the
    // earlier one. When the check is stored, '' becomes null.
    if (answer) this.#screen.tell(fixture, { FixtureNote: answer.Notes ?? '' });
  }

  async #askReceiveDate(fixture: Fixture): Promise<void> {
    const title = this.#screen.text(texts.received);
    const dateValue = toTolkaDate(fixture.FixtureItemReceivedDate);
    const date = await this.#screen.tolka.showDatePicker({ title, dateValue });
    // The picker has its own form of a date, so the stored date is converted on the way in and
    // back again here. Without a choice the old date stays.
    if (date) this.#screen.tell(fixture, { FixtureItemReceivedDate: toTolkaString(date) });
  }

  /** Each picture is kept as it is taken. The first one is taken at once. */
  async #showPictures(fixture: Fixture): Promise<void> {
    const screen = this.#screen;
    // This has to come before the page opens and before a picture is taken, because the grid reads
    // and changes the pictures of whatever fixture is expanded.
    screen.expanded = fixture;
    screen.openPage({ name: 'pictures', titlebar: { title: screen.lan(fixture, 'ItemName') } });
    if (fixture.pictures.length > 0) return;
    await this.pictures.take();
    // The same fixture is looked at again after the camera. If it still has no picture, the page
    // would be empty, so it is closed again.
    if (fixture.pictures.length === 0) await screen.closePage();
  }

  // Typed values ----------------------------------------------------------------------------------------------------

  /** None is no number of a thing that is there. Of those that are fewer now, no more can be in use. */
  readonly confirmAvailableQty = async (fixture: Fixture, value: number): Promise<Answer> => {
    const screen = this.#screen;
    // For a known fixture, 0 is an answer: it is missing. A new one exists only because somebody
    // found it, so 0 is refused, with the hint to remove it.
    if (value <= 0) return fixture.known ? screen.miss(fixture) : screen.refuse('InvalidAvailableQty');
    // With 5 there and 4 in use, a new count of 3 lowers those in use to 3. A new count of 6
    // leaves them at 4. Both numbers are told together, so more are never in use than are there.
    const UsedFixtureQty = Math.min(fixture.UsedFixtureQty, value);
    screen.tell(fixture, { AvailableFixtureQty: value, UsedFixtureQty });
    return true;
  };

  /**
   * Accepts 0 up to the number that is there. With 3 there, 3 is taken and 4 is refused with a
   * message that names the 3. To enter more, the number found must be raised first.
   */
  readonly confirmUsedQty = (fixture: Fixture, value: number): Answer => {
    const { AvailableFixtureQty } = fixture;
    if (value < 0) return false;
    if (value > AvailableFixtureQty) return this.#screen.refuse('UsedQtyExcdAvlblQty', AvailableFixtureQty);
    this.#screen.tell(fixture, { UsedFixtureQty: value });
    return true;
  };

  readonly confirmValue = (fixture: Fixture, value: number): Answer => {
    this.#screen.tell(fixture, { FixtureItemValue: value });
    return true;
  };
}
