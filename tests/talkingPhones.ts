/**
 * Sami and Omar tap whatever the screens offer on which they hand something to each other, while messages are lost and both apps are killed. In the
 * end they stand together once more, and whoever still waits is answered. For tests that look afterwards who has what.
 */
import { owners, team } from '../sandbox/demo/owners.ts';
import { killBoth, type Phones } from '../src/documents/handshake/testPhones.ts';
import type { TestApp } from './app.ts';
import type { Random } from './faults/random.ts';

export interface Talking {
  /** The one on which they stand together comes first. */
  screens: readonly (keyof Screens)[];
  /** Of the company service: any of them may fail. */
  operations: readonly string[];
  /** The keys of who gives and who receives. */
  roles: readonly [give: string, receive: string];
  /** How often each key is tapped, where there is a choice. */
  keys: Readonly<Record<string, number>>;
  /** How often new data come in between. */
  downloads?: number;
}

const KEYS: Readonly<Record<string, number>> = {
  Radio: 9,
  Next: 4,
  Send: 9,
  Confirm: 9,
  Reject: 1,
  Cancel: 1,
  backButton: 1,
  yes: 9,
  ok: 9,
  no: 1,
  button1: 1,
  button2: 3,
  1: 3,
};
/** With one of these it goes on. */
const FORWARD = ['Next', 'Send', 'Confirm', 'yes', 'ok', 'Radio', 'AddExchange'];

/** For so many steps the same one has something to give. */
const IN_TURN = 100;

/** Colleagues who never answer. */
const absent = team
  .map(({ OwnerDescLan1 }) => OwnerDescLan1)
  .filter((name) => name !== owners.salesman.OwnerDescLan1 && name !== owners.colleague.OwnerDescLan1);

/** He waits for the other one. */
const PATIENCE = '';

async function step(
  t: TestApp,
  random: Random,
  { keys, roles, screens }: Talking,
  giver: string,
): Promise<unknown> {
  const isTalking = screens.some((code) => t.app.core.activePanel?.panelCode === code);
  if (!isTalking && !t.app.core.getActiveModal()) return t.open(random.pick(screens) as 'store-itemexchange');
  const offered = t.keyed.filter(
    (one) =>
      one.matches('button, [role=option]') &&
      !one.matches(':disabled') &&
      !absent.some((name) => one.textContent.includes(name)),
  );
  const names = new Set(offered.map((one) => one.getAttribute('key') ?? ''));
  const [give, receive] = roles;
  const all = { ...KEYS, [give]: 3, [receive]: 3, ...keys };
  const weights = Object.fromEntries(Object.entries(all).filter(([key]) => names.has(key)));
  if (Object.keys(weights).length === 0) return t.app.core.getActiveModal()?.close();
  const waits = !FORWARD.some((one) => names.has(one));
  // Mostly they have agreed on who gives.
  const isGiver = t.app.device.getDeviceId().includes(giver);
  const agreed = names.has(give) && { [isGiver ? give : receive]: 9 };
  const key = random.pickBy({ ...weights, ...agreed, [PATIENCE]: waits ? 40 : 1 });
  if (key === PATIENCE) return t.wait(3000);
  if (process.env.STORY) console.log(t.app.device.getDeviceId(), key, '|', t.shown().slice(0, 90));
  await t.wait(3000);
  const element = random.pick(offered.filter((one) => one.getAttribute('key') === key).slice(0, 3));
  return t.run(() => element.click());
}

/** Whoever still waits is answered. */
async function settle(phones: Phones, { roles, screens }: Talking): Promise<void> {
  const { omar, sami } = phones;
  const [together] = screens as readonly ['store-itemexchange'];
  await killBoth(phones);
  for (let round = 0; round < 6; round++)
    for (const [t, other] of [
      [sami, 'Omar Khalil'],
      [omar, 'Sami Haddad'],
    ] as const) {
      const screen = t.app.core.panels.find(({ panelCode }) => panelCode === together);
      if (screen) t.app.core.removePanel(screen);
      while (t.app.core.getActiveModal()) t.app.core.getActiveModal()!.close();
      await t.open(together);
      const offered = () => t.keyed.map((one) => one.getAttribute('key'));
      if (offered().includes('Radio')) {
        await t.tap('Radio', other);
        await t.tap(roles[1]);
      }
      for (const phone of [t, t === sami ? omar : sami, t]) await phone.wait(12_000);
      // Where both give, one of them cancels.
      const answer = t.shown().includes('has to cancel first') ? 'Cancel' : 'Reject';
      if (offered().includes(answer)) {
        await t.tap(answer);
        await t.tap('yes');
      }
    }
}

export async function liveTogether(
  phones: Phones,
  random: Random,
  steps: number,
  talking: Talking,
): Promise<void> {
  const { omar, sami } = phones;
  for (let count = 0; count < steps; count++) {
    const t = random.pick([sami, omar]);
    const giver = Math.floor(count / IN_TURN) % 2 === 0 ? 'sami' : 'omar';
    const does = random.pickBy({
      tap: 40,
      wait: 8,
      fault: 3,
      network: 2,
      kill: 1,
      download: talking.downloads ?? 0,
    });
    if (does === 'tap') await step(t, random, talking, giver);
    else if (does === 'wait') await t.wait(random.pick([1000, 3000]));
    else if (does === 'download') await t.run(() => t.app.sync.fullSync());
    else if (does === 'fault')
      t.company.fail(random.pick(talking.operations), random.pick(['drop', 'lose', 'cut']));
    else if (does === 'network') {
      t.isOnline = false;
      await step(t, random, talking, giver);
      t.isOnline = true;
    } else await killBoth(phones);
  }
  sami.company.start();
  await settle(phones, talking);
  for (const phone of [sami, omar, sami]) await phone.run(() => phone.app.sync.fullSync());
}
