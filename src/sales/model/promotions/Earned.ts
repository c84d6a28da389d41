/** What a voucher has earned, and what the salesman has chosen of it. */
import type { OutputChoice, PromotionOutput } from '../../promotions/engine/earned.ts';
import { choicesOf, type KeptChoices, takeUp } from './choices.ts';
import type { Promotions } from './promoted.ts';

export class Earned {
  #promotions: Promotions | undefined;
  /** What was chosen before a restart. */
  #choices: KeptChoices | undefined;

  get promotions(): Promotions | undefined {
    return this.#promotions;
  }

  /** Answers whether the customer gets what he had chosen before. */
  take(promotions: Promotions | undefined): boolean {
    this.#promotions = promotions;
    return this.#choices !== undefined && (!promotions || takeUp(promotions, this.#choices));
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
