/**
 * Who tries codes or passwords until one fits has to wait after a few wrong ones, longer after each further one, and the company hears of it:
 *
 *   const checked = await core.tries.test('approval', () => checkCode(app, typed, asked));
 *   if (!checked.ok) return core.showMessage(checked.message, checked.params);
 *
 * The wait passes while the app runs, whatever the clock of the device says, since anybody can set that. What is left of it outlives a
 * restart. A right answer ends the count.
 */
import type { App } from '../../app.ts';
import { messages, texts } from '../../base/texts.ts';

const waits = texts({
  seconds: ['{0|1 second|# seconds}', '{0|ثانية واحدة|ثانيتين|# ثوانٍ|# ثانية}', '{0|# seconde|# secondes}'],
  minutes: ['{0|1 minute|# minutes}', '{0|دقيقة واحدة|دقيقتين|# دقائق|# دقيقة}', '{0|# minute|# minutes}'],
});

messages({
  WaitAfterCodes: ['Please try again in {0}', 'حاول مرة أخرى بعد {0}', 'Réessayez dans {0}'],
  'WaitAfterCodes.more': [
    'Several codes did not fit. The code that you see here now is a new one: read it to your supervisor.',
    'لم تصح عدة رموز. الرمز الظاهر هنا الآن جديد، فاقرأه على مشرفك.',
    "Plusieurs codes n'ont pas convenu. Le code affiché ici est maintenant un nouveau : dictez-le à votre superviseur.",
  ],
  WaitAfterPasswords: ['Please try again in {0}', 'حاول مرة أخرى بعد {0}', 'Réessayez dans {0}'],
  'WaitAfterPasswords.more': [
    'The password was not right several times. If you have forgotten it, your company can give you a new one.',
    'لم تكن كلمة المرور صحيحة عدة مرات. إذا نسيتها فيمكن لشركتك أن تعطيك كلمة جديدة.',
    "Le mot de passe était incorrect plusieurs fois. Si vous l'avez oublié, votre entreprise peut vous en donner un nouveau.",
  ],
});

const MINUTE = 60_000;
/** The first wrong ones are slips. */
const FREE = 2;
const FIRST_WAIT = MINUTE / 2;

/** What is tried, and the longest wait. Nobody is kept from his work for long because a colleague has mistaken his name. */
const KINDS = {
  approval: { longest: 60 * MINUTE, message: 'WaitAfterCodes' },
  password: { longest: 5 * MINUTE, message: 'WaitAfterPasswords' },
} as const;

interface Refusal {
  ok: false;
  message: string;
  params?: readonly unknown[];
}

/** What came of a try where nothing but that matters. */
export type Tried = { ok: true } | Refusal;

interface Count {
  wrong: number;
  /** How long he has to wait yet, in milliseconds. */
  left: number;
}

/** `isNew`: the wait begins with this answer. */
interface Wait extends Refusal {
  isNew: boolean;
}

const SETTING = 'WrongTries';
/** So often it is kept how much is left. */
const KEPT = 10_000;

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
    const { longest, message } = KINDS[kind];
    const of = userId === undefined ? kind : `${kind} ${userId}`;
    this.#pass();
    const { left = 0, wrong: before = 0 } = this.#counts[of] ?? {};
    const refusal = (isNew: boolean, time: number): Wait => ({
      ok: false,
      message,
      params: [this.#text(time)],
      isNew,
    });
    if (left > 0) return refusal(false, left);

    // It counts before anybody knows the answer: who kills the app then has tried all the same.
    const wrong = before + 1;
    const wait = wrong > FREE ? Math.min(FIRST_WAIT * 2 ** (wrong - FREE - 1), longest) : 0;
    await this.#keep(of, { wrong, left: wait });
    const answer = await check();
    if (answer.ok) {
      await this.#keep(of, undefined);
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

  // The time that is left ---------------------------------------------------------------------------------------------

  #pass(): void {
    const now = performance.now();
    const passed = now - this.#at;
    this.#at = now;
    for (const count of Object.values(this.#counts)) count.left = Math.max(0, count.left - passed);
  }

  async #keep(of: string, count: Count | undefined): Promise<void> {
    this.#pass();
    const { [of]: _, ...others } = this.#counts;
    this.#counts = count ? { ...others, [of]: count } : others;
    await this.#app.data.transaction((tx) => tx.setSetting(SETTING, JSON.stringify(this.#counts)));
    this.#keepOn();
  }

  #keepOn(): void {
    clearTimeout(this.#timer);
    if (Object.values(this.#counts).every(({ left }) => left === 0)) return;
    this.#timer = setTimeout(() => {
      this.#pass();
      this.#app.data.settings.setSetting(SETTING, JSON.stringify(this.#counts));
      this.#keepOn();
    }, KEPT);
  }
}
