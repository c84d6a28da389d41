/** Notices and questions: a sentence, where wanted a second one, and the keys that may answer it. */
import { html, nothing, type TemplateResult } from 'lit';
import { icon } from '../../kit/icon.ts';
import { type LabelTap, label } from '../../kit/label.ts';
import { ScreenController } from '../screens/ScreenController.ts';
import { screen } from '../screens/screen.ts';
import type { MessageAnswer, MessageBoxConfig } from './Messages.ts';

/** The main one comes last. */
const KEYS = ['no', 'dataSync', 'getServerTime', 'yes', 'ok'] as const satisfies MessageAnswer[];

export class MessageBoxController extends ScreenController<MessageBoxConfig, MessageAnswer> {
  get keys(): MessageAnswer[] {
    return KEYS.filter((key) => this.config[key]);
  }

  /** The message may bring words of its own for its keys: "Leave the customer" says more than "Yes". */
  caption(key: MessageAnswer): string {
    const given = { yes: this.config.yesText, no: this.config.noText }[key as 'yes' | 'no'];
    if (given) return this.text(given);
    const own = this.core.locale.findText(`${this.config.key}.${key}`);
    return (
      own ??
      this.text({ yes: 'Yes', no: 'No', ok: 'OK', getServerTime: 'getServerTime', dataSync: 'dataSync' }[key])
    );
  }

  onMessageLabelTap({ key }: LabelTap): void {
    if (this.keys.includes(key as MessageAnswer)) this.close(key as MessageAnswer);
  }
}

function messageBoxView(box: MessageBoxController): TemplateResult {
  const { key, params, isError } = box.config;
  const more = box.core.locale.findText(`${key}.more`);
  return html`${isError ? html`<p class="state bad">${icon('stop')}${box.text('notPossible')}</p>` : nothing}
    <h2>${box.text(key, ...params)}</h2>
    ${more ? html`<p>${box.text(`${key}.more`, ...params)}</p>` : nothing}
    <div class="acts" ${label({ tap: box.onMessageLabelTap })}>
      ${box.keys.map(
        (answer, index) =>
          html`<button class="btn ${index === box.keys.length - 1 ? 'main' : ''}" key=${answer}>${box.caption(answer)}</button>`,
      )}
    </div>`;
}

export default screen({ type: 'messagebox', controller: MessageBoxController, view: messageBoxView });
