/**
 * An account book of the van beside the app: what each document does to the goods, told once more in a few lines. Random loads, unloads, prepared
 * orders and load requests are written by the app; after each of them, the van holds what the book says.
 */
import { expect, test } from 'vitest';
import { STORE } from '../../sandbox/demo/stores.ts';
import { startTestApp, type TestApp } from '../../tests/app.ts';
import { Random } from '../../tests/faults/random.ts';
import { LOAD_REQUEST } from '../data/tables/loadRequests.ts';
import { PreparedKind } from '../data/tables/preparedLoads.ts';
import { Goods, statesOf } from '../documents/Goods.ts';
import type { StockPlace } from '../documents/places.ts';
import { readVanPlaces } from '../documents/vanPlaces.ts';
import { readStockItems, type StockItem } from './document/queries.ts';
import type { StockDraft } from './document/StockDocumentController.ts';
import { manualLoad, manualUnload } from './document/stockKinds.ts';
import { Decision, readRequestLines, readWaitingRequests } from './load-requests/queries.ts';
import { writeAnswer } from './load-requests/writeAnswer.ts';
import { Answer, answerOrder } from './prepared/answerOrder.ts';
import { readPreparedLines, readWaitingOrders } from './prepared/queries.ts';

/**
 * Each item stands for a way of keeping goods: milk lies in batches, cheese is counted in grams,
 * dispensers have a number each, water and juice are plain quantities.
 */
const [WATER, JUICE, MILK, CHEESE, DISPENSER] = [1013, 1033, 2011, 11021, 12011];
/** What a piece of cheese usually weighs. */
const GRAMS = 900;
/** The first to expire first. */
const BATCHES = [20110, 20111, 20112];
/**
 * State 0 is the sound one; a load by hand brings nothing else.
 */
const STATES = [0, 2];

// The book ------------------------------------------------------------------------------------------------------------

/** Goods at a place. `batch` is 0 where none is named, `piece` empty but for what has numbers. */
interface Entry {
  /**
   * These four name the place; see `placeOf`. Two entries that agree in them speak of the same
   * goods.
   */
  item: number;
  state: number;
  batch: number;
  piece: string;
  /**
   * Pieces, or grams for cheese. In a document it is always counted upwards, and the direction
   * comes from `way`.
   */
  quantity: number;
}
/**
 * Milk in batch 20110 is `2011/0/20110/`, ending in an empty part because it has no number of its
 * own.
 */
const placeOf = ({ batch, item, piece, state }: Entry) => [item, state, batch, piece].join('/');

class Book {
  held = new Map<string, Entry>();

  /**
   * A place never heard of holds 0, so nobody has to create it first.
   */
  at = (entry: Entry): number => this.held.get(placeOf(entry))?.quantity ?? 0;
  /**
   * May leave a place below zero. Whether that is allowed is decided in `move`, after the whole
   * document is entered.
   */
  add(entry: Entry, way: 1 | -1 = 1): void {
    this.held.set(placeOf(entry), { ...entry, quantity: this.at(entry) + way * entry.quantity });
  }

  /** False when the van holds less: then nothing of the document happens. */
  move(entries: readonly Entry[], way: 1 | -1): boolean {
    // A shallow copy is enough to go back to, since `add` puts a new entry in place of the old one
    // and never changes one.
    const before = new Map(this.held);
    // What names its batch comes from there; the rest from what is left then.
    const named = entries.filter(({ batch, piece }) => way === 1 || batch > 0 || piece);
    // With 10 in batch 20110 and 5 in 20111, a document may take 4 from 20110 by name and 8
    // without a batch. The named 4 go first and leave 6; the 8 then take these 6 and 2 from 20111.
    // The other way round the batch would be short by 2. Whatever comes in goes straight to its
    // place.
    for (const entry of named) this.add(entry, way);
    for (const entry of entries)
      if (!named.includes(entry)) for (const part of this.#fromBatches(entry)) this.add(part, way);
    const isPossible = [...this.held.values()].every(({ quantity }) => quantity >= 0);
    if (!isPossible) this.held = before;
    return isPossible;
  }

  /** Batches go first, in the order in which they expire. */
  #fromBatches(entry: Entry): Entry[] {
    let left = entry.quantity;
    // A batch gives what it has, down to nothing; `Math.max` keeps one that is already below zero
    // from giving a negative part.
    const taken = [...BATCHES, 0].map((batch) => {
      const quantity = Math.min(left, Math.max(0, this.at({ ...entry, batch })));
      left -= quantity;
      return { ...entry, batch, quantity };
    });
    // What no batch could cover stays at the place without a batch. That place then falls below
    // zero, and this is how `move` notices that the van holds too little.
    return [...taken, { ...entry, quantity: left }].filter(({ quantity }) => quantity > 0);
  }

  /**
   * Places that were emptied are left out and the rest is sorted, so two books with the same goods
   * are equal whatever order they were written in.
   */
  get lines(): string[] {
    return [...this.held.values()]
      .filter(({ quantity }) => quantity !== 0)
      .map((entry) => `${placeOf(entry)}: ${entry.quantity}`)
      .sort();
  }
}

const ITEMS = [WATER, JUICE, MILK, CHEESE, DISPENSER];

interface Held {
  ItemID: number;
  ItemStatusID: number;
  BatchID: number;
  ItemBatch: string;
  Qty: number;
}

/** What the app says of these items. Its stock of an item counts what lies in batches as well, the book only what lies beside them. */
async function readVan(t: TestApp): Promise<Book> {
  // The third part takes the batches off the stock of the item again. With 30 milk in stock, 12 of
  // them in batch 20110, the place without a batch gets 30 and then -12, which leaves 18.
  const rows = await t.rows<Held>(`
    SELECT ItemID, ItemStatusID, 0 AS BatchID, ItemBatch, OwnerItemQty AS Qty FROM bfrdOwnerItemQty
    UNION ALL SELECT ItemID, ItemStatusID, BatchID, '', OwnerItemQty FROM bfrdOwnerItemBatchQty
    UNION ALL SELECT ItemID, ItemStatusID, 0, '', -OwnerItemQty FROM bfrdOwnerItemBatchQty`);
  const book = new Book();
  // Rows for the same place add up, which the subtraction in the query relies on. The ItemBatch
  // counts as a number for dispensers alone; elsewhere it would split one place into several.
  for (const { BatchID: batch, ItemBatch, ItemID: item, ItemStatusID: state, Qty: quantity } of rows)
    if (ITEMS.includes(item))
      book.add({ item, state, batch, piece: item === DISPENSER ? ItemBatch : '', quantity });
  return book;
}

// Random documents ----------------------------------------------------------------------------------------------------

let pieces = 0;

/** Goods at several places, each named once. Whatever leaves is mostly there. */
function someGoods(random: Random, book: Book, way: 1 | -1, states = STATES): Entry[] {
  const entries = Array.from({ length: 1 + random.below(4) }, (): Entry => {
    const item = random.pick(ITEMS);
    const place = { item, state: random.pick(states), batch: 0, piece: '', quantity: 1 };
    if (item === DISPENSER) {
      // A piece that leaves is taken from the book with its state, so that number and state belong
      // together. If there is none, a new number is made up, which the van cannot hold.
      const there = [...book.held.values()].filter((one) => one.item === item && one.quantity > 0);
      if (way === -1 && there.length > 0) return random.pick(there);
      return { ...place, piece: `N${++pieces}` };
    }
    const batch = item === MILK ? random.pick([...BATCHES, 0]) : 0;
    const there = book.at({ ...place, batch });
    // What leaves is bounded by what lies there, but now and then the bound of a load is used
    // instead, so that some documents ask for too much. That bound is 9 * 900 = 8100 grams for
    // cheese and 60 for the rest.
    const most = way === 1 || random.isOnceIn(9) ? (item === CHEESE ? 9 * GRAMS : 60) : there;
    // Now and then a place is emptied to the last piece, which tries the way down to exactly zero.
    const isAll = way === -1 && there > 0 && random.isOnceIn(3);
    // An empty place would give a bound of 0; with `Math.max` at least one piece is asked for.
    return { ...place, batch, quantity: isAll ? there : 1 + random.below(Math.max(1, most)) };
  });
  // Where two entries name the same place, the later one stays. They are not added up, as a
  // document must not name a place twice.
  return [...new Map(entries.map((entry) => [placeOf(entry), entry])).values()];
}

/**
 * Taking the batch away can make two places one, and again the last wins: 5 milk in batch 20110
 * and 7 in 20111, both sound, become a single entry of 7.
 */
const withoutBatches = (entries: readonly Entry[]): Entry[] => [
  ...new Map(entries.map((entry) => [placeOf({ ...entry, batch: 0 }), { ...entry, batch: 0 }])).values(),
];

/**
 * The batch as the tables write it: the number of a piece, `L20110` for a batch, and '0' where
 * there is neither.
 */
const detailOf = ({ batch, item, piece, state }: Entry) => ({
  ItemID: item,
  ItemStatusID: state,
  BatchID: batch,
  ItemBatch: piece || (batch > 0 ? `L${batch}` : '0'),
});

/** What was saved by the app, and what the book makes of the same goods. */
type Written = { isSaved: boolean; moved: readonly Entry[]; way: 1 | -1 };
/**
 * Writes one document through the app. It reads the book to choose goods but does not change it;
 * that is left to the test, which compares both.
 */
type Write = (t: TestApp, random: Random, book: Book) => Promise<Written>;

/**
 * A load or unload entered by hand: goods are offered and entered as a draft, and the document is
 * written from it. Batches are not named here, so the app has to divide an unload among them, as
 * the book does.
 */
const byHand: Write = async (t, random, book) => {
  const { app } = t;
  const kind = random.pick([manualLoad, manualUnload]);
  const isIn = kind === manualLoad;
  const way = isIn ? 1 : -1;
  const { items, van } = await app.data.transaction(async (tx) => {
    const van = await readVanPlaces(tx);
    return { van, items: await readStockItems(app, tx, van) };
  });
  const goods = new Goods<StockItem>(kind.offers(items), {
    // A load is not bound to what the van holds and gets no places; an unload chooses among the
    // states that lie there.
    placesOf: (item) => (isIn ? [] : statesOf(van.get(item.ItemID) ?? [], '0')),
  });
  // A warehouse hands out sound goods.
  const wanted = withoutBatches(someGoods(random, book, way, isIn ? [0] : STATES));
  // The filter does the entering as well. What the app does not offer is entered neither there nor
  // in `moved`, so both sides still speak of the same goods.
  const moved = wanted.filter(({ item, piece, quantity, state }) => {
    const line = goods.line(item);
    const place = line?.places.find(
      (one) => one.ItemStatusID === state && (!piece || one.ItemBatch === piece),
    );
    if (!line || (!isIn && !place)) return false;
    // A numbered piece that comes in has no place in the van yet, so one is made up for it, with
    // room for one.
    const found = { ItemStatusID: state, ItemBatch: piece, BatchID: 0, ExistQty: 1 } as StockPlace;
    if (isIn && !piece) goods.enter(line, { ItemQty: quantity });
    else goods.enterAt(line, place ?? found, { ItemQty: quantity });
    return true;
  });
  const header = { StoreID: 1, RequestDate: null, LoadRefNumber: null, PaymentNote: null };
  // The draft has just the fields set here, hence the cast by way of `unknown`.
  const draft = { app, kind, goods, header, van: { owner: { StoreID: STORE.van } } } as unknown as StockDraft;
  const vou = await app.tolka.saveDocument(async (tx, save) => {
    const vou = await save.takeNumber(kind.code);
    await kind.write(tx, save, draft, { vou, signed: {} });
    return vou;
  });
  // A document that could not be saved gives no number, and that counts as refused.
  return { isSaved: vou !== undefined, moved, way };
};

/** Of a load he takes what he wants; of goods in batches all or nothing. */
const prepared: Write = async (t, random, book) => {
  const { app } = t;
  const way = random.pick([1, -1] as const);
  const entries = someGoods(random, book, way);
  const name = {
    StockIOType: way === 1 ? PreparedKind.load : PreparedKind.unload,
    StockIONumber: `T${++pieces}`,
  };
  const { lines, order } = await app.data.transaction(async (tx) => {
    // The order is put into the tables as if the company had sent it, then read back through the
    // app's own queries. The second quantity of cheese is in whole pieces: 2000 grams make 2.
    await tx.insertData({
      bfrdStockIOHeader: [
        { ...name, StockIOSerial: 1, StockIOStatusID: 'R', StockIODate: '20260302080000000' },
      ],
      bfrdStockIODetail: entries.map((entry) => ({
        ...name,
        ...detailOf(entry),
        StockIOItemQty: entry.quantity,
        StockIOItemCWQty: 0,
        PASItemQty: entry.quantity,
        PASItemCWQty: entry.item === CHEESE ? Math.trunc(entry.quantity / GRAMS) : 0,
      })),
    });
    const order = (await readWaitingOrders(app, tx)).find((one) => one.StockIONumber === name.StockIONumber)!;
    return { order, lines: await readPreparedLines(app, tx, order) };
  });
  const status = random.isOnceIn(4) ? Answer.sentBack : Answer.taken;
  // Decided once for the document: entries of milk in several batches share one line, and it
  // cannot be both taken and left.
  const takesMilk = !random.isOnceIn(3);
  const moved = entries.map((entry) => {
    const line = lines.find(({ ItemID }) => ItemID === entry.item)!;
    // Unloads are taken as they are, and milk wholly or not at all. Entries of the same item find
    // the same line, so `count` may be called more than once, with the same total each time.
    if (way === -1 || entry.item === MILK) {
      const isTaken = way === -1 || takesMilk;
      line.count(isTaken ? line.PASItemQty : 0);
      return isTaken ? entry : { ...entry, quantity: 0 };
    }
    // Anything from nothing to all of it may be taken, state by state. The book gets the same
    // quantity.
    const quantity = random.below(entry.quantity + 1);
    const place = line.all.find(
      (one) => one.ItemStatusID === entry.state && one.ItemBatch === detailOf(entry).ItemBatch,
    )!;
    line.decide(place, quantity);
    return { ...entry, quantity };
  });
  // An order is answered when nothing in it is left undecided.
  expect(lines.every(({ isDone }) => isDone)).toBe(true);
  const isSaved = await app.tolka.saveDocument(async (tx, save) => {
    await answerOrder(app, tx, save, order, { lines, status });
    return true;
  });
  // An order sent back is saved too but moves nothing, so the book gets an empty list.
  return { isSaved: isSaved === true, moved: status === Answer.taken ? moved : [], way };
};

/**
 * A load request that waits for an answer: its lines are accepted or rejected one by one, and
 * those accepted move.
 */
const asked: Write = async (t, random, book) => {
  const { app } = t;
  const way = random.pick([1, -1] as const);
  const entries = someGoods(random, book, way);
  const name = { YearID: 2026, LoadRequestType: LOAD_REQUEST, LoadRequestNumber: `Q${++pieces}` };
  // The direction lies in the two stores alone; the type of the request is the same for both ways.
  const [from, to] = way === 1 ? [STORE.main, STORE.van] : [STORE.van, STORE.main];
  const { lines, request } = await app.data.transaction(async (tx) => {
    await tx.insertData({
      bfrdLoadRequestHeader: [{ ...name, LoadRequestStatusID: 'N' }],
      bfrdLoadRequestDetail: entries.map((entry) => ({
        ...name,
        ...detailOf(entry),
        ItemQty: entry.quantity,
        TransferorStoreID: from,
        RecipientStoreID: to,
      })),
    });
    const all = await readWaitingRequests(tx);
    const request = all.find((one) => one.LoadRequestNumber === name.LoadRequestNumber)!;
    return { request, lines: await readRequestLines(app, tx, request) };
  });
  for (const line of lines) line.IsSelected = random.pick([Decision.accepted, Decision.rejected]);
  const isSaved = await app.tolka.saveDocument(async (tx, save) => {
    await writeAnswer(app, tx, save, { request, lines, vanStore: STORE.van });
    return true;
  });
  // Lines and entries are matched by position, so the lines must come back in the order in which
  // they were inserted, one for each entry.
  const moved = entries.filter((_, index) => lines[index]!.IsSelected === Decision.accepted);
  return { isSaved: isSaved === true, moved, way };
};

/** There is no piece without a weight. */
const WRONG_PIECES = `SELECT ItemID, ItemStatusID, OwnerItemQty, OwnerItemCWQty FROM bfrdOwnerItemQty
  WHERE OwnerItemCWQty < 0 OR OwnerItemQty = 0 AND OwnerItemCWQty <> 0`;

/** `CASES=3000` looks longer. */
const CASES = Number(process.env.CASES ?? 100);

// Each round writes one random document and lets the book judge it. The book is read from the app
// once, at the start, and from then on goes its own way; a mistake of the app in one round cannot
// slip into the expectation of the next.
test('whatever is loaded, unloaded, prepared or asked for, the van holds what came in less what left', async () => {
  const t = await startTestApp({ user: 'sami', settings: { SalesOwnerConfirmationMode: 6 } });
  const random = new Random(Number(process.env.SEED ?? 24));
  const book = await readVan(t);
  let refused = 0;
  for (let number = 1; number <= CASES; number++) {
    const write = random.pick([byHand, prepared, asked]);
    let written: Written | undefined;
    await t.run(async () => {
      written = await write(t, random, book);
    });
    // A document may end in a message, and the next one needs the screen free.
    if (t.message()) await t.tap('ok');
    const { isSaved, moved, way } = written!;
    const is = { number, isSaved, moved };
    // The order of the fields matters: `book.move` runs before `book.lines` is read. It says
    // whether the goods were there, and the app must have saved in just these cases. `number` and
    // `moved` are on both sides so that a failure shows which document it was.
    expect({ ...is, isSaved: book.move(moved, way), van: book.lines }).toEqual({
      ...is,
      van: (await readVan(t)).lines,
    });
    if (!isSaved) refused++;
    expect({ ...is, wrong: await t.rows(WRONG_PIECES) }).toEqual({ ...is, wrong: [] });
    // After 50 documents everything is exchanged with the company, and what comes back must still
    // be what the book says.
    if (number % 50 === 0) {
      await t.run(() => t.app.sync.fullSync());
      expect((await readVan(t)).lines).toEqual(book.lines);
    }
  }
  // Without a single refusal the check for missing goods would not have been tried; with too many,
  // little would have been moved. For 100 cases, 1 to 49 are right.
  expect(refused).toBeGreaterThan(0);
  expect(refused).toBeLessThan(CASES / 2);
}, 600_000);
