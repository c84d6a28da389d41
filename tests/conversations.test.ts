/**
 * People of the company write to each other, alone and in groups, one of them on two phones. The service fails, and the apps are killed. In the end
 * everybody has each message that was meant for him once, in the order in which it was written, and nobody has any other. What nobody has seen
 * counts as unread.
 */
import { expect, test } from 'vitest';
import { createCompany } from '../sandbox/company.ts';
import type { Role } from '../sandbox/demo/owners.ts';
import type { Conversations } from '../src/conversations/Conversations.ts';
import { type Conversation, findConversation } from '../src/conversations/messages.ts';
import type { Outbox } from '../src/conversations/Outbox.ts';
import { unreadMessages } from '../src/core/product/unreadMessages.ts';
import { MortalDevice } from './faults/MortalDevice.ts';
import { Random } from './faults/random.ts';

// To search for longer: ROUNDS=4000 npx vitest run tests/conversations. To repeat a failure: SEED=… with its number.
const { ROUNDS = '200', SEED = '1' } = process.env;
const ROUNDS_OF_A_LIFE = 40;

const FAULTS = ['drop', 'lose', 'cut', 'garbage', 'late:2', 'delay:5', 'refuse:Busy'] as const;
const OPERATIONS = [
  'Connect',
  'GetOwnerUserId',
  'GetNotificationsList',
  'GetNotificationDetailsList',
  'ChangeIsReadedNotification',
  'GetCountOfUnreadMessages',
  'InsertNotificationDetailsList',
  'InsertNotificationDetailsList',
];
const SAMI = 501;
const PHONES: readonly (readonly [user: number, role: Role])[] = [
  [SAMI, 'salesman'],
  [SAMI, 'salesman'],
  [502, 'merchandiser'],
  [503, 'supervisor'],
];
const PEOPLE = [...new Set(PHONES.map(([user]) => user))];

interface Written {
  phone: Phone;
  text: string;
  people: readonly number[];
}

class Phone extends MortalDevice {
  readonly user: number;
  /** The messages that were in sight here. */
  readonly seen = new Set<string>();
  /** Those that the company did not want at first: others go before them. */
  readonly refused = new Set<string>();

  constructor(user: number, ...[options]: ConstructorParameters<typeof MortalDevice>) {
    super(options);
    this.user = user;
  }

  override async start(): Promise<void> {
    await super.start();
    // What a killed app could not keep is no defect.
    this.app.core.messages.logDefect = () => {};
  }

  outbox(): Promise<Outbox> {
    return this.app.conversations.outbox();
  }

  /** As the screen does: with one colleague he goes on, with several he begins anew. */
  async write(people: readonly number[], text: string): Promise<void> {
    const outbox = await this.outbox();
    const all: Conversation[] = [...outbox.letters, ...outbox.company.listed];
    const known = people.length === 1 ? findConversation(all, people) : undefined;
    const letter = outbox.of(known ?? { NotificationSession: crypto.randomUUID(), people });
    outbox.write(letter, { MessageText: text });
    outbox.post(letter, 1);
    await this.app.data.saveSettings();
  }

  async read(): Promise<Conversations> {
    const { company } = await this.outbox();
    if (!(await company.refreshPeople())) return company;
    await company.refreshList();
    for (const one of company.listed) {
      if (!company.hasMore(one)) continue;
      await company.refreshMessages(one, () => true);
      for (const { MessageText } of company.messagesOf(one) ?? []) this.seen.add(MessageText);
    }
    return company;
  }

  /** What the company does not want he sends again. */
  async send(): Promise<void> {
    const outbox = await this.outbox();
    await outbox.deliver();
    for (const letter of outbox.letters)
      for (const message of letter.sent.filter(({ refusal }) => refusal)) {
        this.refused.add(message.MessageText);
        await outbox.tryAgain(letter, message);
      }
  }
}

async function live(seed: number): Promise<void> {
  const random = new Random(seed);
  const company = createCompany();
  const phones = PHONES.map(([user, role], index) => {
    company.assign(`phone ${index}`, role);
    return new Phone(user, { company, identifier: `phone ${index}` });
  });
  for (const phone of phones) {
    await phone.start();
    await phone.read();
  }
  const written: Written[] = [];
  for (let round = 0; round < ROUNDS_OF_A_LIFE; round++) {
    const phone = random.pick(phones);
    if (random.isOnceIn(2))
      company.fail(random.pick(OPERATIONS), random.pick(FAULTS), { times: 1 + random.below(2) });
    if (random.isOnceIn(2)) {
      const others = PEOPLE.filter((one) => one !== phone.user);
      const people = random.isOnceIn(4) ? others : [random.pick(others)];
      written.push({ phone, text: `${seed}.${round}`, people });
      await phone.write(people, `${seed}.${round}`);
    }
    // An answer may come when a later one has been read.
    const both = () => Promise.all([phone.read(), phone.send()]);
    const work = random.pick([() => phone.read(), () => phone.send(), () => phone.send(), both]);
    await phone.attempt(work, random.isOnceIn(4) ? 1 + random.below(12) : undefined);
  }

  company.start();
  // A refused one waits for its writer, and what was lost on the way is looked for first.
  for (let time = 0; time < 2; time++) for (const phone of phones) await phone.send();
  for (const phone of phones) {
    const { user } = phone;
    expect(await phone.app.conversations.unsent()).toBe(0);
    const { company: told } = await phone.outbox();
    // He opens the screen anew: what he has written on his other phone may be missing until then.
    told.putAway();
    await told.refreshPeople();
    await told.refreshList();
    const hasSeen = (text: string) => phones.some((one) => one.user === user && one.seen.has(text));
    const fresh = written.filter((one) => one.people.includes(user) && !hasSeen(one.text));
    expect(unreadMessages(phone.app)!.count).toBeGreaterThanOrEqual(fresh.length);

    await phone.read();
    expect(await told.hasNews()).toBe(false);
    expect(unreadMessages(phone.app)!.count).toBe(0);
    const got = told.listed.flatMap((one) =>
      told
        .messagesOf(one)!
        .map(({ MessageText, SenderID }) => ({ text: MessageText, people: [...one.people, user], SenderID })),
    );
    const his = written.filter((one) => one.phone.user === user || one.people.includes(user));
    const ofThisLife = got.filter(({ text }) => text.startsWith(`${seed}.`));
    expect(ofThisLife.map(({ text }) => text).sort()).toEqual(his.map(({ text }) => text).sort());
    for (const { people, phone: sender, text } of his) {
      const { people: readers, SenderID } = ofThisLife.find((one) => one.text === text)!;
      expect({ SenderID, readers: readers.sort() }).toEqual({
        SenderID: sender.user,
        readers: [...people, sender.user].sort(),
      });
    }
    for (const one of told.listed) {
      const texts = told.messagesOf(one)!.map(({ MessageText }) => MessageText);
      for (const sender of phones) {
        const order = written.filter(
          ({ phone: from, text }) => from === sender && texts.includes(text) && !sender.refused.has(text),
        );
        const isHis = (text: string) => order.some((message) => message.text === text);
        expect(texts.filter(isHis)).toEqual(order.map(({ text }) => text));
      }
    }
  }
  for (const { app } of phones) await app.data.close();
  (await company.records).close();
}

test('whatever fails, each message reaches those for whom it is meant, and nobody else', async () => {
  for (let life = 0; life < Number(ROUNDS) / ROUNDS_OF_A_LIFE; life++) {
    const seed = Number(SEED) + life;
    await live(seed).catch((error) => {
      throw new Error(`Seed ${seed}`, { cause: error });
    });
  }
}, 3_600_000);
