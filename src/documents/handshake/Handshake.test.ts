/** Two phones hand goods to each other while messages are lost, late or repeated and both are killed: the goods have to be in exactly one van. */
import { expect, test } from 'vitest';
import { Random } from '../../../tests/faults/random.ts';
import {
  type Answered,
  type Given,
  Handshake,
  type Ledger,
  type Mailbox,
  type Message,
  type Offer,
  PATIENCE,
  type Role,
  Signal,
} from './Handshake.ts';

type Boxes = string;
type Standing = Given | Answered;
/** Whether the goods of an own offer are on his van. */
const isHis = (standing: Standing) => standing === 'released' || standing === 'back';

/**
 * Tells a simulated crash from a real failure: attempt restarts the van on this one and throws
 * everything else on.
 */
class Killed extends Error {}

/** The company keeps what two devices leave for each other. */
class Post {
  readonly #random: Random;
  readonly #waiting = { a: [] as Message<Boxes>[], b: [] as Message<Boxes>[] };
  readonly #late: (() => void)[] = [];
  hasFaults = true;

  constructor(random: Random) {
    this.#random = random;
  }

  /**
   * Without faults the first half decides, and no random number is drawn.
   */
  #fails(times: number): boolean {
    return this.hasFaults && this.#random.isOnceIn(times);
  }

  deliverLate(): void {
    // splice(0) empties the list while handing over its content, so a late message arrives once.
    // It lands behind whatever was sent in the meantime, and so out of order.
    for (const deliver of this.#late.splice(0)) deliver();
  }

  boxOf(sender: 'a' | 'b', alive: () => Promise<void>): Mailbox<Boxes> {
    const { own, partner } = { a: { own: 'a', partner: 'b' }, b: { own: 'b', partner: 'a' } }[sender] as {
      own: 'a' | 'b';
      partner: 'a' | 'b';
    };
    return {
      send: async (message) => {
        await alive();
        if (this.#fails(6)) return false;
        // Messages wait under the name of their sender. The partner takes them from there, and the
        // sender can still read back or clear what is left.
        const deliver = () => void this.#waiting[own].push(message);
        // push returns the new length, which is at least 1, so the comparison gives false: the
        // sender hears of no success although the message will still come.
        if (this.#fails(8)) return this.#late.push(deliver) < 0;
        deliver();
        if (this.#fails(8)) deliver();
        await alive();
        // False can also follow a message that has arrived. Together with the two cases above, the
        // sender learns nothing from false, just as Mailbox says.
        return !this.#fails(6);
      },
      read: async (whose) => {
        await alive();
        if (this.#fails(6)) return false;
        // The message is gone from here on. If the app is killed in the next step, or the answer
        // fails, the reader never sees it and depends on its being told again.
        const message = this.#waiting[whose === 'own' ? own : partner].shift();
        await alive();
        return this.#fails(6) ? false : message;
      },
      clear: async () => {
        await alive();
        // A failed clear is silent, so old messages can stay in the box beside newer ones.
        if (!this.#fails(6)) this.#waiting[own].length = 0;
      },
    };
  }
}

/** A phone in a van. What is in its books outlives the app. */
class Van {
  boxes = 100;
  readonly books = new Map<string, { offer: Offer<Boxes>; standing: Standing }>();
  /**
   * Offers taken here whose answer has not been noted as sent. Like the books it belongs to the
   * van, so a restart can hand it to the next handshake.
   */
  readonly #unanswered = new Set<string>();
  handshake!: Handshake<Boxes>;
  #random: Random;
  #post: Post;
  #name: 'a' | 'b';

  constructor(name: 'a' | 'b', post: Post, random: Random) {
    this.#name = name;
    this.#post = post;
    this.#random = random;
    this.restart();
  }

  restart(): void {
    // Each restart has a life of its own. Once it is false, whatever still holds this alive throws
    // at its next call, so the old handshake cannot go on beside the new one.
    let life = true;
    const alive = async () => {
      // A random number of microtasks mixes the steps of the two vans, which run at the same time
      // in talk.
      for (let waits = this.#random.below(4); waits > 0; waits--) await Promise.resolve();
      if (this.#post.hasFaults && this.#random.isOnceIn(60)) life = false;
      if (!life) throw new Killed();
    };
    // Standing and boxes change without an await between them, so no kill can separate the two.
    const move = (offer: Offer<Boxes>, standing: Standing, boxes: number) => {
      this.books.set(offer.id, { offer, standing });
      this.boxes += boxes;
    };
    const ledger: Ledger<Boxes> = {
      find: async (id) => this.books.get(id)?.standing,
      settle: async (id, standing) => {
        await alive();
        const { offer, standing: before } = this.books.get(id)!;
        // The boxes left the van in give, so only a change of isHis moves them. With 3 boxes,
        // offered to released adds 3, released to given takes them off again (0 - 1 = -3), and
        // offered to given changes nothing.
        move(offer, standing, (Number(isHis(standing)) - Number(isHis(before))) * offer.lines.length);
      },
      take: async (offer) => {
        await alive();
        // Taking an offer twice would count its goods twice. This is no Killed, so it fails the
        // test.
        if (this.books.has(offer.id)) throw new Error(`${offer.id} was answered before`);
        move(offer, 'taken', offer.lines.length);
        this.#unanswered.add(offer.id);
        return true;
      },
      refuse: async (id) => move({ id, lines: [] }, 'refused', 0),
      answered: async (id) => void this.#unanswered.delete(id),
    };
    // The next handshake gets whatever the partner has not answered. A released offer belongs to
    // it although its goods are back, since the partner may still say that he took them.
    const open = [...this.books.values()].flatMap(({ offer, standing }) =>
      standing === 'offered' || standing === 'withdrawn' || standing === 'released'
        ? [{ ...offer, standing }]
        : [],
    );
    this.handshake = new Handshake(
      { ledger, mailbox: this.#post.boxOf(this.#name, alive) },
      { own: open, taken: [...this.#unanswered].map((id) => ({ id, lines: [] })) },
    );
  }

  give(id: string): void {
    // One own offer at a time; a released one does not count. The books come before the handshake,
    // as the ledger has to know an offer before it is sent.
    if (this.handshake.own) return;
    const offer = { id, lines: Array<Boxes>(1 + this.#random.below(5)).fill('box') };
    this.books.set(id, { offer, standing: 'offered' });
    this.boxes -= offer.lines.length;
    this.handshake.offer(offer);
  }

  async attempt(work: () => unknown): Promise<void> {
    try {
      await work();
    } catch (error) {
      if (!(error instanceof Killed)) throw error;
      this.restart();
    }
  }
}

async function talk(seed: number): Promise<{ given: number; back: number }> {
  const random = new Random(seed);
  const post = new Post(random);
  const vans = [new Van('a', post, random), new Van('b', post, random)] as const;
  let offers = 0;
  for (let round = 0; round < 120; round++) {
    if (random.isOnceIn(5)) post.deliverLate();
    await Promise.all(
      vans.map((van) =>
        van.attempt(() => {
          const { handshake } = van;
          const does = random.pickBy({
            turn: 12,
            give: handshake.isMet ? 4 : 1,
            accept: 3,
            refuse: 1,
            withdraw: 1,
            meet: 2,
            leave: 1,
          });
          if (does === 'meet') return handshake.meet(random.pick(['giver', 'taker']));
          // Both vans share the counter, so no id occurs in the books of both as an own offer.
          return does === 'give' ? van.give(`${seed}/${offers++}`) : handshake[does]();
        }),
      ),
    );
  }
  // In the end both stand together once more, where the network is good.
  post.hasFaults = false;
  post.deliverLate();
  // Only books and unanswered offers are carried over, so these have to be enough to finish
  // everything.
  for (const van of vans) van.restart();
  // With a PATIENCE of 10, an open offer is told in turns 1, 11, 21 and 31. Refusing whatever
  // shows up gives each offer an answer.
  for (let round = 0; round < 40; round++)
    for (const van of vans) {
      await van.handshake.turn();
      await van.handshake.refuse();
    }
  const [a, b] = vans;
  const standings = [a, b].flatMap((giver, index) => {
    const taker = vans[1 - index]!;
    return [...giver.books].flatMap(([id, { standing }]) => {
      // These are answers to the partner's offers, which are checked from his side.
      if (standing === 'taken' || standing === 'refused') return [];
      const answer = taker.books.get(id)?.standing;
      if (standing === 'offered' || (standing === 'given') !== (answer === 'taken'))
        throw new Error(`Seed ${seed}: ${id} is ${standing} here and ${answer} there`);
      return [standing];
    });
  });
  // Goods of an offer that is still offered or withdrawn are on neither van and would keep the sum
  // below 200; goods taken twice would raise it.
  expect(a.boxes + b.boxes).toBe(200);
  // Whatever still lies in the mailbox, the next two find each other.
  a.handshake.meet('giver');
  b.handshake.meet('taker');
  // The first turn calls, the second hears it and says that he is there, and the third hears that.
  for (const van of [a, b, a]) await van.handshake.turn();
  expect([a.handshake.isMet, b.handshake.isMet], `Seed ${seed}`).toEqual([true, true]);
  const count = (wanted: Standing) => standings.filter((one) => one === wanted).length;
  return { given: count('given'), back: count('back') };
}

// To search for longer: ROUNDS=100000 npx vitest run Handshake. To repeat a failure: SEED=… with its number.
const { ROUNDS = '400', SEED = '1' } = process.env;

test('whatever is lost, late or repeated, and whoever is killed: goods are on exactly one van', async () => {
  const total = { given: 0, back: 0 };
  for (let seed = Number(SEED); seed < Number(SEED) + Number(ROUNDS); seed++) {
    const { back, given } = await talk(seed);
    total.given += given;
    total.back += back;
  }
  // Without goods that were given and goods that came back, the checks above would have proved
  // little.
  expect(total.given).toBeGreaterThan(0);
  expect(total.back).toBeGreaterThan(0);
}, 600_000);

/** Two who stand together, and what they want. */
async function stand(...roles: readonly [Role, Role]): Promise<[Van, Van]> {
  const random = new Random(1);
  const post = new Post(random);
  post.hasFaults = false;
  const vans: [Van, Van] = [new Van('a', post, random), new Van('b', post, random)];
  for (const [index, van] of vans.entries()) van.handshake.meet(roles[index]!);
  // Two turns each, in the order a, b, a, b: enough for a call and its answer.
  for (const van of [...vans, ...vans]) await van.handshake.turn();
  return vans;
}

test('two who both want to give hear of it', async () => {
  const vans = await stand('giver', 'giver');
  expect(vans.map(({ handshake }) => handshake.end)).toEqual(['bothGive', 'bothGive']);
});

test.each([0, 1])(
  'who leaves before anything is offered does not let the other one wait',
  async (leaving) => {
    const vans = await stand('giver', 'taker');
    expect(vans.map(({ handshake }) => handshake.isMet)).toEqual([true, true]);
    await vans[leaving]!.handshake.leave();
    const other = vans[1 - leaving]!.handshake;
    await other.turn();
    expect([other.end, other.isMet]).toEqual(['left', false]);
  },
);

test('who leaves in the moment in which something is offered does not want it', async () => {
  const [a, b] = await stand('giver', 'taker');
  a.give('1');
  await a.handshake.turn();
  // leave reads the mailbox first and finds the offer, so it refuses it by its id. A mere "left"
  // without an id would not settle the offer of a.
  await b.handshake.leave();
  await a.handshake.turn();
  expect([a.handshake.end, a.boxes, b.boxes]).toEqual(['back', 100, 100]);
});

test('what nobody has read comes back at once, so that a wrong partner is no trap', async () => {
  const random = new Random(1);
  const post = new Post(random);
  post.hasFaults = false;
  const van = new Van('a', post, random);
  van.give('1');
  await van.handshake.turn();
  // The offer is still in the box, so withdraw reads it back, tells that it is off, and settles it
  // as released.
  await van.handshake.withdraw();
  expect([van.boxes, van.handshake.own, van.handshake.end]).toEqual([100, undefined, 'back']);
});

test('what the other one may have read and taken does not come back before he has answered', async () => {
  const random = new Random(1);
  const post = new Post(random);
  post.hasFaults = false;
  const [a, b] = [new Van('a', post, random), new Van('b', post, random)];
  a.give('1');
  await a.handshake.turn();
  await b.handshake.turn();
  // He is out of reach since, and the offer is told again.
  for (let turn = 0; turn <= PATIENCE; turn++) await a.handshake.turn();
  // The tenth of these turns told the offer again and found the first message gone. The second one
  // comes back unread now, but the offer already counts as seen and stays withdrawn.
  await a.handshake.withdraw();
  expect([a.boxes < 100, a.handshake.own?.standing]).toEqual([true, 'withdrawn']);
});

test('who accepts gets what he has seen, and nothing that was offered in its place', async () => {
  const random = new Random(1);
  const post = new Post(random);
  post.hasFaults = false;
  const [a, b] = [new Van('a', post, random), new Van('b', post, random)];
  a.give('1');
  await a.handshake.turn();
  await b.handshake.turn();
  await a.handshake.withdraw();
  // b hears the withdrawal and answers it, and a hears that answer in the next turn. Until then
  // give would do nothing, because offer 1 is still his own.
  await b.handshake.turn();
  await a.handshake.turn();
  a.give('2');
  await a.handshake.turn();
  await b.handshake.turn();
  expect([await b.handshake.accept('1'), b.boxes]).toEqual(['left', 100]);
  const { lines } = b.handshake.theirs!;
  // The same name with more in it.
  await post.boxOf('a', async () => {}).send({ id: '2', lines: [...lines, 'box'], state: Signal.handed });
  // accept hears the longer message first, but an offer already seen under that id keeps its
  // lines, so b gets the number he saw.
  expect([await b.handshake.accept('2'), b.boxes]).toEqual(['taken', 100 + lines.length]);
});
