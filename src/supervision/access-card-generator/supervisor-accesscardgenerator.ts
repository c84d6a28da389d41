/**
 * Answers the code that a salesman reads to his supervisor over the phone. Opened for an online request, it tells the company
 * her decision as well.
 */
import { html, type TemplateResult } from 'lit';
import { ScreenController } from '../../core/screens/ScreenController.ts';
import { screen } from '../../core/screens/screen.ts';
import { type KeyTap, label } from '../../kit/label.ts';
import { AnswerGenerator, decide, type RequestToDecide } from '../answer/AnswerGenerator.ts';
import {
  answerCode,
  askedView,
  decisionKeys,
  parameterFields,
  requestCodeField,
  typedCode,
} from '../answer/answerParts.ts';
import { limitsByPhone } from '../answer/readCode.ts';

/**
 * Works in two ways, by the config it is opened with: without an ACRequestID it waits for a typed
 * code, with one it checks the code of that request and takes a decision on it.
 */
export class AccessCardGeneratorController extends ScreenController<Partial<RequestToDecide>> {
  readonly generator = new AnswerGenerator(this, limitsByPhone);

  /**
   * Only an online request is checked on opening. Its code is put into the entry first, and a
   * check that fails ends in refuse() instead of a decision.
   */
  async initPanel({ ACKeyCode = '' }: Partial<RequestToDecide>) {
    if (!this.request) return undefined;
    this.generator.entry.take(ACKeyCode);
    return (await this.generator.check(ACKeyCode)) ? undefined : this.refuse();
  }

  /** The online request; none for a code that is typed. */
  get request(): RequestToDecide | undefined {
    // Only undefined means that there is no online request, so an ACRequestID of 0 still counts as
    // one.
    const { ACKeyCode = '', ACRequestID } = this.config;
    return ACRequestID === undefined ? undefined : { ACRequestID, ACKeyCode };
  }

  async onDecisionLabelTap({ key }: KeyTap): Promise<void> {
    if (!this.request) return;
    // Each key but 'reject' counts as approval. Without a status nothing was decided, and the
    // panel stays open.
    const status = await decide(this, this.generator, this.request, key === 'reject' ? 'R' : 'A');
    if (status) this.core.removePanel(this);
  }

  accessNumpadByKeyboard(keyCode: number): void {
    // Once a code has been read, the keyboard may no longer change the entry that the answer
    // belongs to.
    if (!this.generator.asked) this.generator.entry.press(keyCode, this.core.LangDir);
  }
}

function accessCardGeneratorView(screen: AccessCardGeneratorController): TemplateResult {
  const { generator, request } = screen;
  if (!request) return typedCode(screen, generator);
  return html`<div class="body"><div class="pack">
      ${askedView(screen, generator)} ${parameterFields(screen, generator)}
      ${requestCodeField(screen, generator, true)} ${answerCode(screen, generator)}
    </div></div>
    <footer class="foot" ${label({ tap: screen.onDecisionLabelTap })}>${decisionKeys(screen)}</footer>`;
}

/**
 * Adds the name of this screen to the shared Screens interface, so that its controller type is
 * known by that name.
 */
declare global {
  interface Screens {
    'supervisor-accesscardgenerator': AccessCardGeneratorController;
  }
}

export default screen({
  type: 'accesscardgenerator',
  controller: AccessCardGeneratorController,
  view: accessCardGeneratorView,
  titlebar: { title: 'accessCardGeneration' },
});
