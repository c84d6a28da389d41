/** What a voucher has earned, and what the salesman has chosen of it. */
import type { OutputChoice, PromotionOutput } from '../../promotions/engine/EarnedPromotion.ts';
import { choicesOf, type KeptChoices, switchAsBefore, takeUp } from './choices.ts';
import type { Promotions } from './promoted.ts';

export class Earned {
  #promotions: Promotions | undefined;
  /** What was chosen before a restart. */
  #choices: KeptChoices | undefined;

  get promotions(): Promotions | undefined {
    return this.#promotions;
  }

  /** Answers whether the customer gets what he had chosen before. What is switched off leaves room for others. */
  take(promotions: Promotions | undefined, fitIn: () => void): boolean {
    this.#promotions = promotions;
    if (!this.#choices || !promotions) return this.#choices !== undefined;
    switchAsBefore(promotions, this.#choices);
    fitIn();
    return takeUp(promotions, this.#choices);
  }
  /** As if nothing were earned. */
  setAside(work: (promotions: Promotions) => void): void {
    const promotions = this.#promotions;
    if (!promotions) return;
    this.#promotions = undefined;
    work(promotions);
    this.#promotions = promotions;
  }
  choose(output: PromotionOutput, choice: Partial<OutputChoice>): void {
    Object.assign(output, choice);
    this.#choices = undefined;
  }

  /** It has to be calculated anew. */
  outdate(): void {
    this.#promotions = undefined;
  }
  /** The customer buys something else: what was chosen is void as well. */
  forget(): void {
    this.restore(undefined);
  }

  get kept(): KeptChoices | undefined {
    return this.#promotions ? choicesOf(this.#promotions) : this.#choices;
  }
  restore(choices: KeptChoices | undefined): void {
    this.#promotions = undefined;
    this.#choices = choices;
  }
}
