/**
 * One invoice that is handed over: how much of each line the customer has got, why something is missing, and who has brought it. What is missing
 * goes back to the vendor. The goods are not those of the van, which stays as it is.
 */
import type { TemplateResult } from 'lit';
import type { Right } from '../../core/product/privileges.ts';
import { ScreenController } from '../../core/screens/ScreenController.ts';
import { normalPack } from '../../core/utils/units.ts';
import { RecordStore } from '../../data/RecordStore.ts';
import { sql } from '../../data/sql.ts';
import type { ItemStatusReason } from '../../data/tables/stock.ts';
import { confirmDocument } from '../../documents/confirmDocument.ts';
import { DeliveryDetails } from '../../documents/DeliveryDetails.ts';
import { ItemList, type ItemOrder, itemSearch } from '../../documents/ItemList.ts';
import type { ScreenAction } from '../../documents/MoreKeys.ts';
import { ReturnReasons } from '../../documents/returnReasons.ts';
import { sendNow } from '../../documents/sendNow.ts';
import { UnsavedWork } from '../../documents/UnsavedWork.ts';
import type { KeyTap } from '../../kit/label.ts';
import type { RecordTap } from '../../kit/list.ts';
import { num } from '../../kit/number.ts';
import { words } from '../../kit/search.ts';
import { UserAsker } from '../../ui/asking/UserAsker.ts';
import { ListOrder } from '../../ui/pick-list/ListOrder.ts';
import type { Answer } from '../../ui/unit-quantity/UnitQuantityConfig.ts';
import { itemOrdersWith } from '../itemOrders.ts';
import {
  type DeliveredLine,
  type InvoiceToDeliver,
  type LineToDeliver,
  missingOf,
  totalsOf,
} from './invoicesToDeliver.ts';
import texts from './texts.ts';
import { writeInvoiceDelivery } from './writeInvoiceDelivery.ts';

interface InvoiceDeliveryDetailsConfig {
  invoice: InvoiceToDeliver;
  /** As the company has told them, so that a killed app goes on without a network. */
  lines: readonly LineToDeliver[];
}

/** What a line says at a glance: how much of it, and why not all. */
type KeptLine = readonly [DeliveredQty: number | null, ItemStatusReasonID: number | null];

const REASONS = sql<ItemStatusReason>`SELECT * FROM bfrdItemStatusReason ORDER BY Id`;

/** The value of `ProofOfDeliveryReferenceMode` with which the customer's number has to be there. */
const NEEDS_REFERENCE = 2;
/** The values of `DeliveryPersonSelectionMode` with which it has to be said who has brought the goods. */
const NEED_PERSON = [3, 5, 7, 9];

/**
 * `OrderID` is the place in this array. The summary looks its order up by that number, and its
 * `ListOrder` gets the names in the same sequence, so the two must not be sorted apart.
 */
const orders: readonly ItemOrder<DeliveredLine>[] = itemOrdersWith<DeliveredLine>(
  ({ OriginalQty }) => OriginalQty,
).map((order, OrderID) => ({ OrderID, ...order }));

/**
 * The lines pass through two pages. On the first they get their quantities and reasons;
 * `showSummary` opens the second once nothing is left to say; there `confirmPOD` has them signed
 * and written. Both pages show the same line objects, which are changed in place, so whatever
 * changes one has to end in `#changed`.
 */
export class InvoiceDeliveryDetailsController extends ScreenController<InvoiceDeliveryDetailsConfig> {
  /** Holds why something goes back. */
  readonly asker = new UserAsker(this.app);
  /**
   * A `DeliveredQty` of null means that nobody has said anything yet, 0 that nothing of it came.
   * The difference decides whether a line counts as entered and whether the summary opens.
   */
  lines: readonly DeliveredLine[] = [];
  readonly details = new DeliveryDetails(this, {
    customer: () => this.core.getIntSetting('VisitCustomerID', 0),
    isReferenceNeeded: () => this.tolka.getSetting('ProofOfDeliveryReferenceMode', 1) === NEEDS_REFERENCE,
    needPerson: NEED_PERSON,
    onChange: () => this.#changed(),
  });
  ItemStatusReasonStore: readonly ItemStatusReason[] = [];
  readonly itemSummaryStore = new RecordStore<DeliveredLine>();
  readonly orderOfSummary = new ListOrder(
    this,
    orders.map(({ name }) => name),
  );
  /**
   * The kept lines are bare pairs without a key, so `initPanel` finds them again by their place.
   * The order of the lines in the config and the order within the pair must stay as they are, or
   * kept quantities land on other items.
   */
  readonly unsaved = new UnsavedWork(this, {
    entered: () => ({
      lines: this.lines.map((line): KeptLine => [line.DeliveredQty, line.ItemStatusReasonID]),
      details: this.details.noted,
    }),
    // A quantity on one line is enough for the question, even 0. Reasons or details alone are
    // thrown away without asking.
    isMissed: () => this.lines.some(({ DeliveredQty }) => DeliveredQty !== null),
    question: () => 'cancelPOD',
  });
  readonly items = new ItemList<DeliveredLine, InvoiceDeliveryDetailsController>(this, {
    all: () => this.lines,
    keyOf: ({ LineNo }) => LineNo,
    isEntered: ({ DeliveredQty }) => DeliveredQty !== null,
    keypad: {
      fieldList: [
        {
          fieldName: 'DeliveredQty',
          fieldType: 'unitQty',
          title: texts.delivered,
          focusUnitFieldName: 'DefaultSellUnitID',
          confirm: this.confirmDeliveredQty,
        },
      ],
      keys: (line) => [
        {
          key: 'CopyOriginalQty',
          text: this.text(texts.allOfIt, this.invoiced(line)),
          value: line.OriginalQty,
        },
      ],
    },
    orders: () => orders,
    row: (line) => ({ quantity: this.quantityOf(line) }),
    figure: (entered) => [
      this.text(texts.checked),
      num(entered.length, this.text(texts.ofLines, this.lines.length)),
    ],
    next: () => this.showSummary(),
    actions: () => actions,
  });

  right = (): Right => ({ makes: ['PROOFOFDLVRY'] });

  async initPanel({ invoice, lines }: InvoiceDeliveryDetailsConfig): Promise<void> {
    const kept = this.unsaved.takeUp();
    this.lines = lines.map((line, index) => {
      const [DeliveredQty = null, ItemStatusReasonID = null] = kept?.lines[index] ?? [];
      // What is sold by weight is delivered by it as well.
      return { ...line, IsCWItem: 0, LineNo: index + 1, DeliveredQty, ItemStatusReasonID };
    });
    await this.details.load(kept?.details);
    this.ItemStatusReasonStore = await this.data.transaction((tx) => tx.getKept(REASONS));
    await this.items.load();
    this.openPage({ name: 'items', titlebar: { title: texts.oneInvoice, subtitle: invoice.InvoiceNumber } });
  }

  // How much he has got -----------------------------------------------------------------------------------------------

  quantityOf = (line: DeliveredLine): TemplateResult | string =>
    this.utils.unitCounts(line, line.DeliveredQty ?? 0) ?? '0';

  invoiced(line: DeliveredLine): string {
    return this.utils.unitText(line, line.OriginalQty) || '0';
  }

  /**
   * Shows the change in the list and keeps the work. A change that does not come through here
   * would be lost if the app were killed.
   */
  #changed(): void {
    this.items.store.refresh();
    this.unsaved.keep();
  }

  /**
   * Keypad and the plus and minus keys meet here, so the limit is the same for them. Of 48
   * invoiced, 48 is taken and 49 refused; a refusal leaves the line as it was. A reason chosen
   * earlier stays on a line that becomes full, but is not asked about, as nothing is missing.
   */
  confirmDeliveredQty(line: DeliveredLine, quantity: number): Answer {
    if (quantity > line.OriginalQty) return this.refuse('OverOriginalQty', this.invoiced(line));
    line.DeliveredQty = quantity;
    this.#changed();
    return true;
  }

  /**
   * Plus and minus go by the pack of the unit the item is usually sold in, and null counts as 0.
   * Minus on an untouched line therefore says that nothing came. Plus does not trim: with a pack
   * of 12, 40 of 48 would become 52 and is refused.
   */
  onItemListItemTap = ({ key, record }: RecordTap<DeliveredLine>): unknown => {
    const { DeliveredQty, ItemDefaultSellUnitID } = record;
    const pack = normalPack(record, ItemDefaultSellUnitID);
    if (key === 'CopyOriginalQty') return this.#tick(record);
    if (key === 'DeliveredQtyAdd') return this.confirmDeliveredQty(record, (DeliveredQty ?? 0) + pack);
    if (key === 'DeliveredQtyMinus')
      return this.confirmDeliveredQty(record, Math.max(0, (DeliveredQty ?? 0) - pack));
    return key === 'AddReason' ? this.addItemStatusReason(record) : this.items.open(record);
  };

  /** All of it, or still to be said. */
  #tick(line: DeliveredLine): void {
    // A part of it becomes all of it first, and the next tap takes the quantity away: 47, then 48,
    // then null.
    line.DeliveredQty = line.DeliveredQty === line.OriginalQty ? null : line.OriginalQty;
    this.#changed();
  }

  /**
   * Overwrites what was counted before, also a smaller quantity. The work is kept once after the
   * loop, not line by line.
   */
  deliverAllQty(): void {
    for (const line of this.lines) line.DeliveredQty = line.OriginalQty;
    this.#changed();
  }

  /**
   * The details are emptied before the work is kept, so that the quantities and the details are
   * gone together after a restart.
   */
  async resetEnteredData(): Promise<void> {
    if ((await this.core.showConfirmMessage('resetEnteredData')) !== true) return;
    for (const line of this.lines) line.DeliveredQty = null;
    await this.details.reset();
    this.#changed();
  }

  // Why not all of it -------------------------------------------------------------------------------------------------

  /** Those that the company knows for goods in that state. */
  reasonsFor({ ItemStatusID }: DeliveredLine): readonly ItemStatusReason[] {
    return this.ItemStatusReasonStore.filter((reason) => reason.ItemStatusID === ItemStatusID);
  }
  /**
   * Gives undefined both where no reason was chosen and where the chosen one is not among those
   * loaded. `needsReason` treats the two alike and has the user choose again.
   */
  #reasonOf({ ItemStatusReasonID }: DeliveredLine): ItemStatusReason | undefined {
    return this.ItemStatusReasonStore.find((one) => one.ItemStatusReasonID === ItemStatusReasonID);
  }
  reasonOf(line: DeliveredLine): string | undefined {
    const reason = this.#reasonOf(line);
    return reason && this.lan(reason, 'ItemStatusReasonName');
  }
  /** Where the company has given none to choose from, nobody is held up. */
  needsReason = (line: DeliveredLine): boolean =>
    missingOf(line) > 0 && !this.reasonOf(line) && this.reasonsFor(line).length > 0;

  /**
   * Closing the list without a choice leaves the former reason in place.
   */
  async addItemStatusReason(line: DeliveredLine): Promise<void> {
    const chosen = await this.tolka.showSearchableMenuList({
      rows: this.reasonsFor(line),
      value: line.ItemStatusReasonID,
      valueField: 'ItemStatusReasonID',
      displayField: 'ItemStatusReasonName',
      title: this.text(texts.whyMissing, this.lan(line, 'ItemName')),
    });
    if (!chosen) return;
    line.ItemStatusReasonID = (chosen as ItemStatusReason).ItemStatusReasonID;
    this.#changed();
  }

  // The end -----------------------------------------------------------------------------------------------------------

  /** The first line that something is still to be said about is shown to him. */
  async showSummary(): Promise<void> {
    // A missing reason goes before a missing quantity. With 47 of 48 and no reason, the line is
    // shown and the reasons are offered at once. Choosing one does not open the summary: Next has
    // to be tapped again, and then finds the next open line, if there is one.
    const { core, items, lines } = this;
    const unexplained = lines.find(this.needsReason);
    const open = unexplained ?? lines.find(({ DeliveredQty }) => DeliveredQty === null);
    if (open) {
      const message = unexplained ? 'EnterStatusReason' : 'PleaseCheckAllItems';
      await core.showMessage(message, [this.lan(open, 'ItemName')]);
      await items.reveal(open);
      items.keypad.seek = { record: open };
      return unexplained ? this.addItemStatusReason(open) : undefined;
    }
    // The summary starts in the order of the items page and can be sorted by itself afterwards.
    // The empty search also clears what was typed on an earlier visit.
    this.orderOfSummary.OrderID = items.OrderID;
    this.itemSummaryStore.load(lines);
    this.geTitlebarSearchData('');
    const subtitle = this.config.invoice.InvoiceNumber;
    this.openPage({
      name: 'summary',
      titlebar: { title: texts.summary, subtitle, option2: 'titlebarSearch' },
    });
  }

  /**
   * The old filter has to go first, or a shorter text would search only among the rows that the
   * longer one had left. The text is remembered, so that a change of order can apply it again.
   */
  geTitlebarSearchData(text: string): void {
    const { itemSummaryStore: store, orderOfSummary } = this;
    const tag = this.core.LangTag;
    this.typed = text;
    store.clearFilter(true);
    store.sort(orders[orderOfSummary.OrderID]!.compare(tag));
    if (text) store.search(itemSearch(tag)(words(text)));
  }
  typed = '';

  async onItemSummaryLabelTap({ element, key }: KeyTap): Promise<void> {
    if (key === 'OrderBy') {
      await this.orderOfSummary.ask(element);
      this.geTitlebarSearchData(this.typed);
    } else if (key === 'Option') await this.details.ask();
    else if (key === 'Confirm' || key === 'ConfirmAndSend') await this.confirmPOD(key === 'ConfirmAndSend');
  }

  /** Scans find items on the first page. */
  readBarcode(text: string): unknown {
    return this.page?.name === 'items' ? this.items.readBarcode(text) : undefined;
  }

  async confirmPOD(isSent: boolean): Promise<void> {
    const { app, asker, config, lines } = this;
    const { delivered, difference, original } = totalsOf(app, lines);
    const { InvoiceNumber } = config.invoice;
    // Decides three things below: whether the question tells that something goes back, which lines
    // need a reason for the return, and whether that check runs at all.
    const missing = lines.filter((line) => missingOf(line) > 0);
    const goesBack = missing.length > 0 ? this.text(texts.goesBack, difference) : '';
    // The approvals belong to the screen's `asker`, so they outlast a confirmation that was broken
    // off. The key of a line names its reason as well: choose another reason, and the former
    // approval no longer fits.
    const reasons = new ReturnReasons(app, asker.approvals, {
      CustomerID: this.core.getIntSetting('VisitCustomerID', 0),
      about: { InvoiceNumber },
      lines: missing.map((line) => ({
        item: line,
        quantity: missingOf(line),
        reason: this.#reasonOf(line),
        key: `line ${line.LineNo}, reason ${line.ItemStatusReasonID}`,
      })),
    });
    // The checks on the details run before those on the reasons for the return, so the delivery
    // person is asked for first. `signedFor` lists the single quantities and not their sum: 27,
    // 36, 47 and 27, 35, 48 both make 110, but a signature under the one is none for the other.
    await confirmDocument(this, {
      vou: 'PROOFOFDLVRY',
      total: () => `${InvoiceNumber} · ${delivered}`,
      checks: [...this.details.checks, ...(missing.length > 0 ? [reasons.areGiven] : [])],
      question: { message: 'TotalPODMsg', params: [InvoiceNumber, delivered, original, goesBack] },
      more: async () => goesBack,
      isSigned: true,
      isPrinted: true,
      menuCode: 'sales-invoicedelivery',
      signedFor: lines.map(({ DeliveredQty }) => DeliveredQty),
      // Runs after the checks, and reads the noted details and the given reasons only then. Taken
      // earlier, they would lack what the user has just answered.
      write: (tx, save, document) =>
        writeInvoiceDelivery(app, tx, save, document, {
          invoice: config.invoice,
          lines,
          details: this.details.noted,
          reasons: reasons.given,
        }),
      follow: isSent ? [sendNow(app, 'invoiceDelivery')] : [],
    });
  }

  onBackButtonTap = (): Promise<boolean> => this.unsaved.stays();

  /** Another invoice is opened while this one is not finished. */
  async refreshPanel(config: InvoiceDeliveryDetailsConfig): Promise<void> {
    // `InvoiceID` tells whether the new config is about another invoice. Without an invoice in the
    // config the screen stays as it is.
    if (config.invoice) await this.unsaved.giveWay(config, ({ invoice }) => invoice.InvoiceID);
  }

  onRemovePanel(): Promise<void> {
    return this.details.leave();
  }
}

const actions: readonly ScreenAction<InvoiceDeliveryDetailsController>[] = [
  { key: 'Option', icon: 'edit', text: texts.details, tap: ({ details }) => details.ask() },
  {
    key: 'OrderBy',
    icon: 'sort',
    text: texts.sortBy,
    tap: (screen, anchor) => screen.items.askOrder(anchor),
  },
  {
    key: 'Reset',
    icon: 'undo',
    text: texts.reset,
    // Offered as soon as one line has a quantity; 0 counts as one.
    isOffered: ({ items }) => items.entered.length > 0,
    tap: (screen) => screen.resetEnteredData(),
  },
];
