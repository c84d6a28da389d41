/**
 * Orders of all kinds with random goods and random entries, beside a sheet of paper that shares no code with the app. What was entered, what it
 * comes to and what the company gets of it have to be the same. `ROUNDS=100000 npx vitest run anyTeamOrder` searches longer.
 */
import { expect, test } from 'vitest';
import { Random } from '../../../tests/faults/random.ts';
import { startRules } from '../../core/product/testRules.ts';
import { normalPack } from '../../core/utils/units.ts';
import { type OrderKind, type OrderKindName, orderKinds } from './orderKinds.ts';
import { itemChecks, placeChecks } from './orderList.ts';
import { proposals } from './proposals.ts';
import { type OrderLine, readOrder } from './readOrder.ts';
import { TeamOrder } from './TeamOrder.ts';

/**
 * How many seeds each kind of order is tried with; every seed makes its own goods and up to twelve
 * checked steps.
 */
const ROUNDS = Number(process.env.ROUNDS ?? 400);

/** An item in one state, */
interface PaperState {
  id: number;
  /** of which there is so much to order, */
  free: number;
  /**
   * What paper holds for this state; the states together may come to less than the total of the
   * item.
   */
  entered: number;
}
/** and all of it. */
interface PaperItem {
  id: number;
  price: number;
  van: number;
  /**
   * The most that the total may be; each state has a limit of its own besides.
   */
  free: number;
  /** One pack, as plus and minus count it. */
  pack: number;
  entered: number;
  first: number;
  /**
   * Empty for goods that are not told apart by state; their total then counts as settled.
   */
  states: PaperState[];
  /** What others would load. */
  wishes: Record<string, number>;
}

const given = ({ states }: PaperItem): number => states.reduce((sum, { entered }) => sum + entered, 0);

/**
 * A total outside 0 to free changes nothing. A lone state takes all of it, while several go back
 * to 0 and wait to be filled: with 5 and 3 entered, a new total of 10 leaves 0 and 0, which is
 * unsettled.
 */
function enterTotal(item: PaperItem, quantity: number): boolean {
  if (quantity < 0 || quantity > item.free) return false;
  item.entered = quantity;
  for (const state of item.states) state.entered = item.states.length === 1 ? quantity : 0;
  return true;
}

/**
 * A settled total follows its states: 5 and 3 make 8, and changing the 5 to 2 makes it 5. An
 * unsettled one stays until the states outgrow it: of a total of 10, entering 4 keeps 10, and 7 in
 * the other state raises it to 11.
 */
function enterState(item: PaperItem, state: PaperState, quantity: number): boolean {
  if (quantity > state.free) return false;
  // This has to be asked before the state changes, or the old total would be compared with the new
  // sum.
  const isSettled = given(item) === item.entered;
  state.entered = quantity;
  item.entered = isSettled ? given(item) : Math.max(item.entered, given(item));
  return true;
}

/**
 * A wish of nothing, or of more than is free, leaves the item as it was. Otherwise all of it goes
 * to state 0 if that has enough; if not, several states stay empty and the total is unsettled.
 */
function copy(item: PaperItem, wish: string): void {
  const quantity = item.wishes[wish]!;
  if (quantity <= 0 || !enterTotal(item, quantity)) return;
  const sound = item.states.find(({ id }) => id === 0);
  if (sound && quantity <= sound.free) sound.entered = quantity;
}

/** Of random goods: as the company tells them, and on paper. */
function goodsOf(random: Random, { isBack, way }: OrderKind) {
  const rows: object[] = [];
  const states: object[] = [];
  const paper: PaperItem[] = [];
  // The limit is drawn again on each turn. The first item passes whatever is drawn, and a fifth
  // cannot, so there are one to four.
  for (let id = 1; id <= 1 + random.below(4); id++) {
    const packs = [1 + random.below(5), 1 + random.below(4), 1 + random.below(3)] as const;
    const units = 1 + random.below(4);
    // The unit for plus and minus is one of those that the item has, from the first up to the
    // last.
    const unit = 1 + random.below(units);
    const price = random.below(2000) / 100;
    // One time in five the states begin at 1, so that copying also meets goods without state 0.
    const firstState = random.isOnceIn(5) ? 1 : 0;
    const own = Array.from(
      { length: way === 'out' || random.isOnceIn(2) ? 1 + random.below(3) : 0 },
      (_, at) => ({
        state: at + firstState,
        held: random.below(60),
        reserved: random.below(20),
        ordered: isBack ? random.below(9) : 0,
      }),
    );
    // Of some goods the company tells no states: they leave the van as sound ones.
    const isWhole = way === 'out' && !isBack && own.length === 1 && firstState === 0;
    const all = (of: 'held' | 'ordered' | 'reserved') => own.reduce((sum, one) => sum + one[of], 0);
    const [stored, reserved, asked] = [random.below(150), random.below(40), random.below(90)];
    // For an unload, what was ordered before counts as still in the van: 20 held and 5 ordered
    // make 25 that may leave it.
    const van = way === 'out' ? all('held') + all('ordered') : random.below(50);
    // The limit runs from -1 to 118, and -1 stands for no limit, for which paper expects that
    // copying the maximum does nothing.
    const [min, limit, target, usual, coming] = [
      random.below(90),
      random.below(120) - 1,
      random.below(60),
      random.below(60),
      random.below(40),
    ];
    // A returned load is not split, even where states have been drawn for it.
    const isSplit = own.length > 0 && !(way === 'in' && isBack);
    const row = {
      ItemID: id,
      ItemNumber: String(id),
      ItemTypeID: isSplit ? 1 : 2,
      ItemPrice: price,
      NumberOfUnits: units,
      ItemUnitID1: 11,
      ItemUnitID2: 12,
      ItemUnitID3: 13,
      ItemUnitID4: 14,
      ItemPackSize12: packs[0],
      ItemPackSize23: packs[1],
      ItemPackSize34: packs[2],
      DefaultLoadUnitID: 10 + unit,
      DefaultUnloadUnitID: 10 + unit,
      OwnerVanQty: van,
      OwnerVanMinQty: min,
      OwnerVanLimitQty: limit,
      OwnerSRQty: asked,
      OwnerReservedQty: coming,
      TodayTargetQty: target,
      SRTemp: usual,
      WHAvailableQty: stored,
      WHReservedQty: reserved,
    };
    // For goods that leave the van, the fields of the item come first, so that the quantities of
    // the state replace those of the whole item.
    const inStates = own.map(({ held, ordered, reserved: taken, state }) => ({
      ...(way === 'out' && row),
      ItemID: id,
      ItemStatusID: state,
      OwnerVanQty: held,
      ActualLoadQty: ordered,
      WHAvailableQty: held,
      WHReservedQty: taken,
    }));
    // A returned unload is told by state alone: one row for each, the fields of the item repeated,
    // and no second list.
    if (way === 'out' && isBack) rows.push(...inStates);
    else {
      rows.push(row);
      if (!isWhole) states.push(...inStates);
    }
    // A new order begins at 0, a returned one with what was ordered: the asked quantity of a load,
    // or the sum over the states of an unload.
    const first = !isBack ? 0 : way === 'in' ? asked : all('ordered');
    // A returned load may use its own quantity again: 100 stored, 40 reserved and 30 asked leave
    // 90 free. The pack multiplies the sizes below the chosen unit: with sizes 5, 4 and 3, the
    // third unit holds 20 and the first 1.
    paper.push({
      id,
      price,
      van,
      free: way === 'out' ? van : Math.max(0, stored - reserved + (isBack ? asked : 0)),
      pack: packs.slice(0, unit - 1).reduce((size, pack) => size * pack, 1),
      entered: first,
      first,
      states: isSplit
        ? own.map(({ held, ordered, reserved: taken, state }) => ({
            id: state,
            free: way === 'out' ? held + ordered : Math.max(0, held - taken),
            entered: ordered,
          }))
        : [],
      wishes: {
        SRQty: asked,
        MinVanQty: min - van,
        MinLoadQty: min - van - coming,
        MaxVanQty: limit === -1 ? 0 : limit - van,
        TargetQty: target,
        TemplateQty: usual,
      },
    });
  }
  return { told: { data: rows, data1: states }, paper };
}

/**
 * Amounts are compared as whole cents, so that tiny errors of binary fractions do not count as
 * differences.
 */
const cents = (value: number): number => Math.round(value * 100);

test.each(Object.keys(orderKinds) as OrderKindName[])(
  '%s: an order comes to what paper says',
  async (name) => {
    const app = await startRules();
    const kind: OrderKind = orderKinds[name];
    // Each check answers undefined when it has no objection, and the first objection is enough to
    // refuse the entry.
    const isTaken = (checks: readonly ((facts: never) => unknown)[], facts: object) =>
      checks.every((check) => check({ app, ...facts } as never) === undefined);

    for (let seed = 1; seed <= ROUNDS; seed++) {
      // Goods and steps draw from the same generator, so the seed in a failure message leads back
      // to both.
      const random = new Random(seed);
      const { paper, told } = goodsOf(random, kind);
      const order = new TeamOrder(kind, readOrder(kind, told, false), {
        toMoney: (value) => cents(value) / 100,
      });
      const { goods } = order;
      const story: string[] = [];
      // Stands in for the screen: a quantity that is negative or refused by a check does not reach
      // the goods. Paper refuses by its own rule, and the comparison below shows whether both
      // agree.
      const enter = (line: OrderLine, value: number): void => {
        if (value >= 0 && isTaken(itemChecks(kind), { line, value })) goods.enter(line, { ItemQty: value });
      };
      for (let step = 0; step < 12; step++) {
        const item = random.pick(paper);
        const line = goods.line(item.id)!;
        // The weights add up to 19, so a total is typed in 4 of 19 steps. A deed that does not
        // suit the kind or the item changes nothing, and the comparison still runs.
        const deed = random.pickBy({
          total: 4,
          plus: 3,
          minus: 3,
          state: 4,
          copy: 2,
          reset: 1,
          all: 1,
          kill: 1,
        });
        const quantity = random.below(100);
        story.push(`${deed} ${item.id} ${quantity}`);
        if (deed === 'total') {
          // The keypad answers only what has changed.
          if (quantity === item.entered) continue;
          enterTotal(item, quantity);
          enter(line, quantity);
        } else if (deed === 'plus' || deed === 'minus') {
          // Paper counts with its own pack, the app with the one it works out from the line. With
          // 3 entered and a pack of 5, minus would give -2, and both have to stay at 3.
          const way = deed === 'plus' ? 1 : -1;
          enterTotal(item, item.entered + way * item.pack);
          enter(line, line.ItemQty + way * normalPack(line, line[kind.unit]));
        } else if (deed === 'state' && item.states.length > 0) {
          const at = random.below(item.states.length);
          // Places and states are matched by position, so the app has to keep the order in which
          // the states were told.
          const place = line.places[at]!;
          enterState(item, item.states[at]!, quantity);
          if (isTaken(placeChecks(kind), { line, place, value: quantity }))
            goods.enterAt(line, place, { ItemQty: quantity });
        } else if (deed === 'copy' && kind.way === 'in') {
          const wish = random.pick(proposals);
          // Copying covers the whole order, not just the item picked for this step.
          for (const one of paper) copy(one, wish.key);
          order.takeOver(goods.lines, wish.quantity);
        } else if (deed === 'reset') {
          for (const one of paper) enterTotal(one, 0);
          goods.clear();
        } else if (deed === 'all' && kind.way === 'out') {
          // Filling each state to its limit ends with the whole van ordered and settled, whatever
          // was entered before.
          for (const one of paper) for (const state of one.states) enterState(one, state, state.free);
          // Goods survive a restart of the app as plain JSON; paper stays as it is, so restoring
          // them must change nothing.
          order.unload(goods.lines);
        } else if (deed === 'kill') goods.restore(JSON.parse(JSON.stringify(goods.kept)));

        const isSettled = (one: PaperItem) => one.states.length === 0 || given(one) === one.entered;
        const worth = cents(paper.reduce((sum, { entered, price }) => sum + entered * price, 0));
        const vanWorth = paper.reduce((sum, { price, van }) => sum + van * price, 0);
        const about = `seed ${seed}: ${story.join(', ')}`;
        expect(
          goods.lines.map(({ ItemQty, places }) => [ItemQty, ...places.map((place) => place.ItemQty)]),
          about,
        ).toEqual(paper.map(({ entered, states }) => [entered, ...states.map((state) => state.entered)]));
        expect(cents(order.value), about).toBe(worth);
        // A load adds its worth to that of the van, and an unload takes it away: 200.00 less 50.00
        // leaves 150.00. The van is rounded to cents before the order is counted in.
        expect(cents(order.thenOnVan), about).toBe(
          cents(cents(vanWorth) / 100 + (kind.way === 'in' ? worth : -worth) / 100),
        );
        expect(
          goods.lines.map((one) => goods.isPlaced(one)),
          about,
        ).toEqual(paper.map(isSettled));
        // Both sides become sorted text, since the order of the rows does not matter. Five of item
        // 2 in state 0 read "2,0,5,11": goods without states go as state 0, empty states are left
        // out, and quantities are in the first unit. An unsettled total sends just what its states
        // hold.
        const sent = order.ordered.map((one) =>
          [one.ItemID, one.ItemStatusID, one.ItemQty, one.ItemUnitID].join(),
        );
        expect(sent.sort(), about).toEqual(
          paper
            .flatMap(({ entered, id, states }) =>
              (states.length > 0 ? states : [{ id: 0, entered }])
                .filter((one) => one.entered > 0)
                .map((one) => [id, one.id, one.entered, 11].join()),
            )
            .sort(),
        );
      }
    }
  },
);
