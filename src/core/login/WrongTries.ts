/**
 * Who tries codes or passwords until one fits has to wait after a few wrong ones, longer after each further one, and the company
 * hears of it:
 *
 *   const checked = await core.tries.test('approval', () => checkCode(app, typed, asked));
 *   if (!checked.ok) return core.showMessage(checked.message, checked.params);
 *
 * The wait passes while the app runs, whatever the clock of the device says, since anybody can set that. What is left of it
 * outlives a restart.
 */
import type { App } from '../../app.ts';
import { messages, texts } from '../../base/translations.ts';

const waits = texts({
  seconds: ['{0|1 second|# seconds}', '{0|ثانية واحدة|ثانيتين|# ثوانٍ|# ثانية}', '{0|# seconde|# secondes}'],
  minutes: ['{0|1 minute|# minutes}', '{0|دقيقة واحدة|دقيقتين|# دقائق|# دقيقة}', '{0|# minute|# minutes}'],
});

messages({
  WaitAfterCodes: ['Please try again in {0}', 'حاول مرة أخرى بعد {0}', 'Réessayez dans {0}'],
  'WaitAfterCodes.more': [
    'Several codes did not fit. You see a new code here now: read it to your supervisor.',
    'أُدخلت عدة رموز غير صحيحة. يظهر هنا الآن رمز جديد، فاقرأه على مشرفك.',
    'Plusieurs codes étaient incorrects. Un nouveau code est affiché ici : dictez-le à votre superviseur.',
  ],
  WaitAfterPasswords: ['Please try again in {0}', 'حاول مرة أخرى بعد {0}', 'Réessayez dans {0}'],
  'WaitAfterPasswords.more': [
    'The password was wrong several times. If you have forgotten it, your company can give you a new one.',
    'أُدخلت كلمة مرور غير صحيحة عدة مرات. إذا نسيتها، يمكن لشركتك أن تعطيك كلمة جديدة.',
    "Mot de passe incorrect à plusieurs reprises. Si vous l'avez oublié, votre entreprise peut vous en donner un nouveau.",
  ],
});

const MINUTE = 60_000;
/** The first wrong ones are slips. */
const FREE = 2;
const FIRST_WAIT = MINUTE / 2;

/** How long it takes until one wrong try is forgotten. */
const FORGOTTEN = 60 * MINUTE;

/**
 * What is tried, with the longest wait: nobody is kept from his work for long because a colleague has mistaken his name. Who knows
 * his password is no stranger, and begins anew. A right code shows nothing: he may know that of one card, and look for others.
 */
const KINDS = {
  approval: { longest: FORGOTTEN, endsCount: false, message: 'WaitAfterCodes' },
  password: { longest: 5 * MINUTE, endsCount: true, message: 'WaitAfterPasswords' },
} as const;

interface Refusal {
  ok: false;
  message: string;
  params?: readonly unknown[];
}

/** What came of a try where nothing but that matters. */
export type Tried = { ok: true } | Refusal;

/** Times in milliseconds. */
interface Count {
  wrong: number;
  /** How long he has to wait yet. */
  left: number;
  /** How long it is since the last one was wrong, or forgotten. */
  since: number;
}
const NONE: Count = { wrong: 0, left: 0, since: 0 };

/** `isNew`: the wait begins with this answer. */
interface Wait extends Refusal {
  isNew: boolean;
}

const SETTING = 'WrongTries';
/** How often the times are kept: while somebody waits, and else. */
const KEPT = { waiting: 10_000, else: 5 * MINUTE };

export class WrongTries {
  #app: App;
  #counts: Record<string, Count>;
  /** When they were counted last, in the time that the app has been running. */
  #at = performance.now();
  #timer: ReturnType<typeof setTimeout> | undefined;

  constructor(app: App) {
    this.#app = app;
    this.#counts = app.data.settings.getObjectSetting(SETTING, {});
    this.#keepOn();
  }

  /** The answer of the check, unless he has to wait. A password is that of one user: others need not wait for him. */
  async test<Answer extends Tried>(
    kind: keyof typeof KINDS,
    check: () => Promise<Answer>,
    userId?: number,
  ): Promise<Answer | Wait> {
    const { endsCount, longest, message } = KINDS[kind];
    const of = userId === undefined ? kind : `${kind} ${userId}`;
    this.#pass();
    const before = this.#counts[of] ?? NONE;
    const refusal = (isNew: boolean, time: number): Wait => ({
      ok: false,
      message,
      params: [this.#text(time)],
      isNew,
    });
    if (before.left > 0) return refusal(false, before.left);

    // It counts before anybody knows the answer: who kills the app then has tried all the same.
    const wrong = before.wrong + 1;
    const wait = wrong > FREE ? Math.min(FIRST_WAIT * 2 ** (wrong - FREE - 1), longest) : 0;
    await this.#keep(of, { wrong, left: wait, since: 0 });
    const answer = await check();
    if (answer.ok) {
      await this.#keep(of, endsCount ? NONE : before);
      return answer;
    }
    if (wait === 0) return answer;
    const { action, data } = this.#app;
    await data.transaction((tx) => action.onWrongTries(tx, kind, wrong, userId));
    return refusal(true, wait);
  }

  #text(time: number): string {
    const seconds = Math.ceil(time / 1000);
    const [text, count] = seconds < 60 ? [waits.seconds, seconds] : [waits.minutes, Math.ceil(seconds / 60)];
    return this.#app.core.getText(text, [count]);
  }

  // Time passes -------------------------------------------------------------------------------------------------------

  #pass(): void {
    const now = performance.now();
    const passed = now - this.#at;
    this.#at = now;
    const counts = Object.entries(this.#counts).map(([of, { left, since, wrong }]) => {
      const forgotten = Math.floor((since + passed) / FORGOTTEN);
      const count = { left: Math.max(0, left - passed), since: (since + passed) % FORGOTTEN };
      return [of, { ...count, wrong: wrong - forgotten }] as const;
    });
    this.#counts = Object.fromEntries(counts.filter(([, { wrong }]) => wrong > 0));
  }

  async #keep(of: string, count: Count): Promise<void> {
    this.#pass();
    this.#counts = { ...this.#counts, [of]: count };
    await this.#app.data.transaction((tx) => tx.setSetting(SETTING, JSON.stringify(this.#counts)));
    this.#keepOn();
  }

  #keepOn(): void {
    clearTimeout(this.#timer);
    const counts = Object.values(this.#counts);
    if (counts.length === 0) return;
    const again = (): void => {
      this.#pass();
      this.#app.data.settings.setSetting(SETTING, JSON.stringify(this.#counts));
      this.#keepOn();
    };
    this.#timer = setTimeout(again, counts.some(({ left }) => left > 0) ? KEPT.waiting : KEPT.else);
  }
}
