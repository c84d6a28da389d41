/**
 * Answers for the user in a run over many lines. He is asked for nothing but approvals, and told in the end, in one message, what was
 * left out and why:
 *
 *   const asker = new BulkAsker(screen);
 *   for (const line of lines) await enterReturnedQuantity({ … }, asker);
 *   if (await asker.tell()) …              // everything was taken
 */
import { messages } from '../../../base/translations.ts';
import type { Objection } from '../../../ui/asking/agree.ts';
import type { Line } from '../../model/lines.ts';
import type { VoucherScreen } from '../VoucherScreen.ts';

messages({
  LinesLeftOut: [
    'Not everything could be entered\n{0}',
    'تعذّر إدخال كل شيء\n{0}',
    "Tout n'a pas pu être saisi\n{0}",
  ],
});

export class BulkAsker {
  #screen: VoucherScreen;
  /** The reasons by item. The first of each is enough. */
  #refused = new Map<Line, string>();

  constructor(screen: VoucherScreen) {
    this.#screen = screen;
  }

  settle = async (objection: Objection, facts: { line: Line }): Promise<boolean> => {
    const { approval, fetch, isNotice, message, params = [] } = objection;
    if (approval || fetch) return this.#screen.asker.settle(objection, facts);
    if (isNotice) return true;
    if (!this.#refused.has(facts.line)) this.#refused.set(facts.line, this.#screen.text(message, ...params));
    return false;
  };

  why(line: Line): string | undefined {
    return this.#refused.get(line);
  }

  /** Whether all was taken. */
  async tell(): Promise<boolean> {
    if (this.#refused.size === 0) return true;
    const lines = [...this.#refused].map(([line, why]) => `${this.#screen.lan(line, 'ItemName')}: ${why}`);
    await this.#screen.core.showMessage('LinesLeftOut', [lines.join('\n')]);
    return false;
  }
}
