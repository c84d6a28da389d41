/**
 * Answers the code that a salesman reads to his supervisor over the phone. Opened for an online request, it tells the company
 * her decision as well.
 */
import { ScreenController } from '../../core/screens/ScreenController.ts';
import type { KeyTap } from '../../kit/label.ts';
import { decide, type RequestToDecide } from '../answer/decide.ts';
import { Generator } from '../answer/Generator.ts';
import { fixed } from '../answer/limits.ts';

export class AccessCardGeneratorController extends ScreenController<Partial<RequestToDecide>> {
  readonly generator = new Generator(this, fixed);

  async initPanel({ ACKeyCode = '' }: Partial<RequestToDecide>) {
    if (!this.request) return undefined;
    this.generator.entry.take(ACKeyCode);
    return (await this.generator.check(ACKeyCode)) ? undefined : this.refuse();
  }

  /** None for a code that is typed. */
  get request(): RequestToDecide | undefined {
    const { ACKeyCode = '', ACRequestID } = this.config;
    return ACRequestID === undefined ? undefined : { ACRequestID, ACKeyCode };
  }

  async onDecisionLabelTap({ key }: KeyTap): Promise<void> {
    if (!this.request) return;
    const status = await decide(this, this.generator, this.request, key === 'reject' ? 'R' : 'A');
    if (status) this.core.removePanel(this);
  }

  accessNumpadByKeyboard(keyCode: number): void {
    if (!this.generator.asked) this.generator.entry.press(keyCode, this.core.LangDir);
  }
}
