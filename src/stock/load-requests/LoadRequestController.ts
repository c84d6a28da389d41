/** What a warehouse wants the salesman to load: he accepts or rejects it line by line. */
import { sumOf } from '../../base/arrays.ts';
import { toDMYString } from '../../base/dates.ts';
import { namesOf } from '../../base/names.ts';
import type { Right } from '../../core/product/privileges.ts';
import { ScreenController } from '../../core/screens/ScreenController.ts';
import { RecordStore } from '../../data/RecordStore.ts';
import type { LoadRequest } from '../../data/tables/loadRequests.ts';
import type { Store } from '../../data/tables/stores.ts';
import { confirmDocument } from '../../documents/confirmDocument.ts';
import { itemsWithCode } from '../../documents/ItemList.ts';
import { MoreKeys, type ScreenAction } from '../../documents/MoreKeys.ts';
import { UnsavedWork } from '../../documents/UnsavedWork.ts';
import type { KeyTap } from '../../kit/label.ts';
import type { ListSeek, RecordTap } from '../../kit/list.ts';
import { searchBy } from '../../kit/search.ts';
import { ListOrder } from '../../ui/pick-list/ListOrder.ts';
import * as limits from '../document/limits.ts';
import { readWarehouses } from '../document/queries.ts';
import { StockAsker } from '../document/StockAsker.ts';
import { stockOrders } from '../document/stockOrders.ts';
import {
  areAllOf,
  Decision,
  type RequestLine,
  readRequestLines,
  readWaitingRequests,
  requestedText,
} from './queries.ts';
import texts from './texts.ts';
import { signOf, writeAnswer } from './writeAnswer.ts';

const lineSearch = searchBy<RequestLine>((line) => [...namesOf(line, 'ItemName'), line.ItemNumber]);

/** What is decided of each line. */
type Decisions = readonly (readonly [line: string, decision: RequestLine['IsSelected']])[];

/**
 * A request is picked by initPanel, and #read turns it into lines in itemStore, which carry the
 * decisions themselves in IsSelected. Taps change them through decide, which also keeps them as
 * unsaved work, and confirm hands over the answer for all lines at once when none is open. New
 * data comes in through onPanelChange, which reads the request again and carries over the
 * decisions on goods that are unchanged.
 */
export class LoadRequestController extends ScreenController {
  readonly asker = new StockAsker(this.app);
  readonly itemStore = new RecordStore<RequestLine>();
  readonly order = new ListOrder(
    this,
    stockOrders.map(({ name }) => name),
  );
  readonly more = new MoreKeys<LoadRequestController>(this, () => actions);
  request!: LoadRequest;
  van!: limits.VanStanding;
  /** Where the goods come from. */
  warehouse: Store | undefined;
  typed = '';
  seek: ListSeek<RequestLine> = {};
  /**
   * The decisions are kept with the number of their request, because initPanel may give them back
   * only to that one.
   */
  readonly unsaved = new UnsavedWork(this, {
    entered: () => ({ LoadRequestNumber: this.request.LoadRequestNumber, lines: this.#decisions }),
    // There is something to lose once a line is decided: of 3 lines, 3 open is nothing to miss, 2
    // open is.
    isMissed: () => this.decided(Decision.open).length < this.itemStore.allRows.length,
  });

  right = (): Right => ({ makes: ['LOADORDER'] });

  async initPanel(): Promise<unknown> {
    const { data } = this;
    const kept = this.unsaved.takeUp();
    const waiting = await data.transaction(readWaitingRequests);
    // What was kept counts only while its request still waits; otherwise he chooses afresh and all
    // lines start open.
    const begun = waiting.find(({ LoadRequestNumber }) => LoadRequestNumber === kept?.LoadRequestNumber);
    const request = begun ?? (await this.#choose(waiting));
    if (!request) return this.refuse();
    // Whatever was allowed, was for another one.
    if (!begun) this.asker.approvals.restore();
    // Has to be set before #read, which takes the request from this field.
    this.request = request;
    if (!(await this.#read(begun ? kept!.lines : []))) return this.refuse('LoadRequestIsUnknown');
    this.titlebar = { ...this.definition.titlebar, subtitle: request.LoadRequestNumber };
    return undefined;
  }

  /** What was decided of a line holds as long as that is the same. False when the device does not know all of its items. */
  #read(decisions: Decisions): Promise<boolean> {
    const { app, core, data, request } = this;
    const decided = new Map(decisions);
    return core.busy('LoadingItem', () =>
      data.transaction(async (tx) => {
        const lines = await readRequestLines(app, tx, request);
        // Goods whose item is unknown here are left out by readRequestLines, so a request of 3
        // lines may come back as 2. Stopping before the load keeps a part from being shown as the
        // whole.
        if (!(await areAllOf(tx, request, lines))) return false;
        // Decisions are found by the text of the goods, not by the Id of the line. A line changed
        // from 48 to 12 pieces has another text, finds nothing and is open again. Two lines with
        // the same text both get the decision of the later one.
        for (const line of lines) line.IsSelected = decided.get(requestedText(line)) ?? Decision.open;
        this.van = await limits.readVanStanding(app, tx);
        this.itemStore.load(lines);
        const stores = await readWarehouses(tx, this.van.owner?.StoreID);
        // Either end of a line may be the warehouse, since lines can bring goods or take them
        // away.
        const ends = this.itemStore.allRows.flatMap((line) => [
          line.TransferorStoreID,
          line.RecipientStoreID,
        ]);
        this.warehouse = stores.find(({ StoreID }) => ends.includes(StoreID));
        return true;
      }),
    );
  }

  /** New data may have changed the request, or taken it back. */
  async onPanelChange(): Promise<void> {
    const { core, data, itemStore, request } = this;
    if (!request) return;
    // Taken before #read, which replaces the rows that the decisions come from.
    const decided = this.#decisions;
    const waiting = await data.transaction(readWaitingRequests);
    const isWaiting = waiting.some(
      ({ LoadRequestNumber }) => LoadRequestNumber === request.LoadRequestNumber,
    );
    // The request is read again only if it still waits; when that succeeds there is no message and
    // the store has new rows.
    const message = !isWaiting
      ? 'NoLoadRequests'
      : !(await this.#read(decided))
        ? 'LoadRequestIsUnknown'
        : undefined;
    if (message) {
      core.removePanel(this);
      return core.showMessage(message);
    }
    this.#show(this.typed);
    // Open lines are in here too, so only goods that are new or altered cause the message. A line
    // that the warehouse merely took out causes none.
    const before = new Set(decided.map(([line]) => line));
    if (itemStore.allRows.some((line) => !before.has(requestedText(line))))
      await core.showMessage('LoadRequestHasChanged');
  }

  /** Mostly there is one. Nothing when none waits, or he has left the question. */
  async #choose(waiting: readonly LoadRequest[]): Promise<LoadRequest | undefined> {
    const { core } = this;
    if (waiting.length === 0) await core.showMessage('NoLoadRequests');
    if (waiting.length < 2) return waiting[0];
    return core.showMenuList({
      rows: [...waiting],
      valueField: 'LoadRequestNumber',
      displayField: 'LoadRequestNumber',
      more: ({ LoadRequestDate }) => toDMYString(LoadRequestDate),
      title: this.text(texts.whichRequest),
    });
  }

  // What is decided -------------------------------------------------------------------------------------------------

  get #decisions(): Decisions {
    return this.itemStore.allRows.map((line) => [requestedText(line), line.IsSelected]);
  }
  /** Of all lines, also those that a search hides. */
  decided(decision: RequestLine['IsSelected']): readonly RequestLine[] {
    return this.itemStore.allRows.filter(({ IsSelected }) => IsSelected === decision);
  }
  /** Goods that leave the van make room. */
  #sum(lines: readonly RequestLine[], of: (line: RequestLine) => number): number {
    const vanStore = this.van.owner?.StoreID;
    // The sign is negative for goods that leave the van. With signs of 1 and -1, 10 pieces in at 5
    // and 4 out at 5 give 50 - 20 = 30.
    return sumOf(lines, (line) => signOf(line, vanStore) * line.ItemQty * of(line));
  }
  leavesVan(line: RequestLine): boolean {
    return signOf(line, this.van.owner?.StoreID) < 0;
  }
  /**
   * The worth of the accepted lines on balance, below zero when more leaves than comes. A negative
   * unit price counts as 0, or it would turn the sign of its line round.
   */
  get OrderStockValue(): number {
    const { utils } = this;
    const accepted = this.decided(Decision.accepted);
    return utils.toMoney(this.#sum(accepted, ({ ItemPriceUnit1 }) => Math.max(0, ItemPriceUnit1)));
  }
  /**
   * What he may still take after this load. With a maximum of 1000, 700 in the van and 200
   * accepted, 100 remain; a load that is too large gives a figure below zero. Without an owner
   * record the maximum is 0.
   */
  get RemainingStockValue(): number {
    const { OrderStockValue, utils, van } = this;
    return utils.toMoney((van.owner?.OwnerMaxStockVal ?? 0) - van.CurrentVanValue - OrderStockValue);
  }

  /**
   * Taps change decisions only through here. The lines are altered in place, so keeping the work
   * and raising the version have to follow by hand.
   */
  decide(lines: readonly RequestLine[], decision: RequestLine['IsSelected']): void {
    for (const line of lines) line.IsSelected = decision;
    this.unsaved.keep();
    this.itemStore.version++;
  }
  async decideAll(question: 'AcceptAll' | 'RejectAll'): Promise<void> {
    if ((await this.core.showConfirmMessage(question)) !== true) return;
    // These are the rows and not allRows: during a search only the lines that it shows are
    // decided, and the hidden ones stay as they were.
    this.decide(this.itemStore.rows, question === 'AcceptAll' ? Decision.accepted : Decision.rejected);
  }

  /**
   * The first tap on a line accepts it, the next rejects it, and further ones go back and forth.
   * None makes it open again; that takes Reset.
   */
  async onItemListTap({ key, record }: RecordTap<RequestLine>): Promise<void> {
    if (key === 'ItemBatchDetails')
      await this.core.addPanelModal('tolka-itembatchinfo', {
        BatchItemData: { ...record, BatchNumber: record.BatchNumber ?? record.ItemBatch },
      });
    else
      this.decide([record], record.IsSelected === Decision.accepted ? Decision.rejected : Decision.accepted);
  }

  // What is shown ---------------------------------------------------------------------------------------------------

  async onOrderByTap({ element }: KeyTap): Promise<void> {
    await this.order.ask(element);
    this.core.endSearch();
    this.#show('');
  }
  geTitlebarSearchData(text: string): void {
    this.#show(text);
  }
  /**
   * Typed text is searched for in place of the filter that belongs to the chosen order; that
   * filter applies only while nothing is typed.
   */
  #show(typed: string): void {
    const { core, itemStore, order } = this;
    const { compare, shows } = stockOrders[order.OrderID]!;
    this.typed = typed;
    itemStore.clearFilter(true);
    itemStore.sort(compare(core.LangTag));
    if (typed) itemStore.search(lineSearch(typed));
    else if (shows) itemStore.filter(shows);
  }

  /** The item is seen. Nobody counts it here. */
  async readBarcode(code: string): Promise<void> {
    const { app, core, itemStore } = this;
    // Codes of items go first, then those of the batches. Only listed rows are looked through, so
    // a line that a search hides gives InvalidBarcode.
    const [found] = await itemsWithCode(app, code, itemStore.rows);
    const record =
      found?.item ?? itemStore.rows.find((line) => [line.ItemBatch, line.BatchBarcode].includes(code));
    if (record) this.seek = { record };
    else await core.showMessage('InvalidBarcode', [code]);
  }

  // The answer ------------------------------------------------------------------------------------------------------

  async onBottomLabelTap(tap: KeyTap): Promise<void> {
    if (tap.key === 'AcceptAll') await this.decideAll('AcceptAll');
    else if (tap.key === 'Confirm') await this.confirm();
    else await this.more.tap(tap);
  }

  async confirm(): Promise<void> {
    const { app, asker, core, data, itemStore, OrderStockValue, request, tolka, utils, van } = this;
    // Hidden lines count as well, so a search cannot make him pass over one. The list is sent to
    // the first of them.
    const open = this.decided(Decision.open);
    if (open.length > 0) {
      this.seek = { record: open[0] };
      return core.showMessage('MustCheckAllItems', [open.length]);
    }
    const numbered = await data.transaction((tx) => tolka.getOwnerVou(tx, 'LOADORDER'));
    if (!numbered.ok) return core.showMessage(numbered.message);
    const { LoadRequestBarcode, LoadRequestNumber, LoadRequestType } = request;
    const accepted = this.decided(Decision.accepted);
    const items = this.text('itemCount', accepted.length);
    // The answer goes by the type and number of the request, which have to follow the spread to
    // replace the values in it. A request without a barcode uses its number.
    const vou = {
      ...numbered.vou,
      VouTypeID: LoadRequestType,
      VouNumber: LoadRequestNumber,
      VouBarcode: LoadRequestBarcode ?? LoadRequestNumber,
    };
    // When nothing is accepted, the question is whether to reject the whole load. The limits are
    // checked only if an accepted line comes into the van; an answer that only rejects or hands
    // back skips them.
    await confirmDocument<limits.LoadDraft>(this, {
      vou,
      asker,
      isNumbered: true,
      menuCode: 'store-manualload',
      facts: {
        app,
        van,
        vou,
        OrderStockValue,
        OrderStockSize: this.#sum(accepted, ({ ItemSize }) => ItemSize),
      },
      readAgain: async (tx) => ({ van: await limits.readVanStanding(app, tx) }),
      total: () => items,
      question:
        accepted.length > 0
          ? {
              message: 'ConfirmManualLoad',
              params: [LoadRequestNumber, utils.moneyText(OrderStockValue), items],
            }
          : { message: 'RejectWholeLoad', params: [] },
      lastChecks: accepted.some((line) => !this.leavesVan(line)) ? answerLimits : [],
      // All lines are handed over, rejected and hidden ones too, since the answer covers the whole
      // request.
      write: (tx, save) =>
        writeAnswer(app, tx, save, { lines: itemStore.allRows, request, vanStore: van.owner?.StoreID }),
    });
  }

  onBackButtonTap = (): Promise<boolean> => this.unsaved.stays();
}

/** The limits of a load, but for what he answers for altogether. */
const answerLimits = limits.loadLimits.filter((limit) => limit !== limits.isWithinComprehensiveCredit);

const actions: readonly ScreenAction<LoadRequestController>[] = [
  { key: 'RejectAll', icon: 'ban', text: texts.rejectAll, tap: (screen) => screen.decideAll('RejectAll') },
  {
    key: 'Reset',
    icon: 'undo',
    text: texts.reset,
    tap: (screen) => screen.decide(screen.itemStore.rows, Decision.open),
  },
];
