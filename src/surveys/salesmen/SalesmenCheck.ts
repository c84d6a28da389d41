/**
 * What a supervisor says of each of her salesmen, or of his van: yes or no, one of the answers where the check has any, and a note. It
 * knows no screen:
 *
 *   const check = new SalesmenCheck(salesmen, { answerCount: 3, canCorrect: true, now });
 *   check.tick(sami); // yes; the next time no
 *   check.answer(omar, 2); // yes, with the second answer
 */
import type { SupervisorOwner } from '../../data/tables/accessCards.ts';
import type { FoundToday } from '../checks/results.ts';

/** What is known of a salesman. */
export const Said = { nothing: 0, yes: 1, no: 2 } as const;

export interface CheckedSalesman extends SupervisorOwner {
  checked: (typeof Said)[keyof typeof Said];
  /** From 1; 0 where the check has none. */
  answer: number;
  note: string;
  /** Today's answer stays as it was saved. */
  isLocked: boolean;
  /** When it was last changed here. */
  changedAt?: string | undefined;
}

/** What outlives a killed app. */
export type KeptSalesman = Pick<CheckedSalesman, 'checked' | 'answer' | 'note' | 'changedAt'> & {
  id: number;
};

interface CheckOptions {
  /** How many answers there are to choose from. */
  answerCount: number;
  canCorrect: boolean;
  now: () => string;
}

export class SalesmenCheck {
  readonly salesmen: readonly CheckedSalesman[];
  readonly #options: CheckOptions;

  constructor(
    salesmen: readonly SupervisorOwner[],
    options: CheckOptions,
    saved: readonly FoundToday[] = [],
    kept: readonly KeptSalesman[] = [],
  ) {
    this.#options = options;
    const { answerCount, canCorrect } = options;
    const savedOf = new Map(saved.map((result) => [result.MainEntityValue, result]));
    const keptOf = new Map(kept.map(({ id, ...entered }) => [id, entered]));
    this.salesmen = salesmen.map((salesman) => {
      const result = savedOf.get(salesman.SupervisorOwnerID);
      const first = Math.min(1, answerCount);
      const known = result && (result.CustomInt1 ?? 0) <= answerCount ? result.CustomInt1 : first;
      return {
        ...salesman,
        checked: !result ? Said.nothing : result.CustomBit1 === 0 ? Said.no : Said.yes,
        answer: known || first,
        note: result?.CustomText1 ?? '',
        isLocked: result !== undefined && !canCorrect,
        ...keptOf.get(salesman.SupervisorOwnerID),
      };
    });
  }

  tick(salesman: CheckedSalesman): void {
    this.#change(salesman, { checked: salesman.checked === Said.yes ? Said.no : Said.yes });
  }

  /** Whoever gives an answer has looked. */
  answer(salesman: CheckedSalesman, answer: number): void {
    this.#change(salesman, { answer, checked: Said.yes });
  }

  /** After the last one comes the first. Where there is none to choose, he is ticked. */
  nextAnswer(salesman: CheckedSalesman): void {
    const { answerCount } = this.#options;
    if (answerCount > 0) this.answer(salesman, (salesman.answer % answerCount) + 1);
    else this.tick(salesman);
  }

  /** Whoever writes about a van has looked at it. In a check without answers to choose from, a note explains a no. */
  write(salesman: CheckedSalesman, note: string): void {
    const meant = this.#options.answerCount > 0 ? Said.yes : Said.no;
    this.#change(salesman, { note, checked: salesman.checked || meant });
  }

  #change(salesman: CheckedSalesman, change: Partial<CheckedSalesman>): void {
    if (!salesman.isLocked) Object.assign(salesman, change, { changedAt: this.#options.now() });
  }

  get checked(): readonly CheckedSalesman[] {
    return this.salesmen.filter(({ checked }) => checked !== Said.nothing);
  }
  get changed(): readonly CheckedSalesman[] {
    return this.salesmen.filter(({ changedAt }) => changedAt);
  }
  get isComplete(): boolean {
    return this.checked.length === this.salesmen.length;
  }
  /** Nobody is left whose answer could be changed. */
  get isClosed(): boolean {
    return this.salesmen.every(({ isLocked }) => isLocked);
  }

  get kept(): readonly KeptSalesman[] {
    return this.changed.map(({ answer, changedAt, checked, note, SupervisorOwnerID: id }) => ({
      id,
      answer,
      changedAt,
      checked,
      note,
    }));
  }
}
