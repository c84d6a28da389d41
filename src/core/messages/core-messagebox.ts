/**
 * Notices and questions: what it is about, where wanted a few words more, and the keys that may answer it.
 *
 * A message can bring these words along, as texts beside its own: `LeaveInvoice.more` explains, without a network
 * `LeaveInvoice.offline`; `LeaveInvoice.yes` and `LeaveInvoice.no` say what the keys do, which tells more than "Yes" and "No".
 */
import { html, nothing, type TemplateResult } from 'lit';
import { icon } from '../../kit/icon.ts';
import { type LabelTap, label } from '../../kit/label.ts';
import { tick } from '../../kit/parts.ts';
import { ScreenController } from '../screens/ScreenController.ts';
import { screen } from '../screens/screen.ts';
import type { Choice, MessageAnswer, MessageBoxConfig } from './Messages.ts';

/** The keys with their usual captions. The main one comes last. */
const CAPTIONS: Record<MessageAnswer, string> = {
  no: 'No',
  dataSync: 'dataSync',
  getServerTime: 'getServerTime',
  yes: 'Yes',
  ok: 'OK',
};
/** Longer headings, as the company service sends them, are read rather than seen at a glance. */
const HEADING = 90;

export class MessageBoxController extends ScreenController<MessageBoxConfig, MessageAnswer> {
  get keys(): MessageAnswer[] {
    return (Object.keys(CAPTIONS) as MessageAnswer[]).filter((key) => this.config[key]);
  }

  caption(key: MessageAnswer): string {
    const { key: message, yesText, noText } = this.config;
    const given = { yes: yesText, no: noText }[key as 'yes' | 'no'];
    if (given) return this.text(given);
    // Alone, "Yes" answers no question.
    const usual = key === 'yes' && this.keys.length === 1 ? 'OK' : CAPTIONS[key];
    return this.core.locale.findText(`${message}.${key}`) ?? this.text(usual);
  }

  onMessageLabelTap({ key }: Pick<LabelTap, 'key'>): void {
    turn(this.config.choice, key);
    if (this.keys.includes(key as MessageAnswer)) this.close(key as MessageAnswer);
  }

  /** Escape declines, or closes what asks nothing. Of several ways out it takes none. */
  onBackButtonTap(): true {
    const [first, ...others] = this.keys;
    if (first === 'no' || others.length === 0) this.close(first);
    return true;
  }
}

/** The row that shows such a choice, and what a tap on it does. */
export const choiceRow = (dialog: ScreenController, { isOn, text }: Choice): TemplateResult =>
  html`<button type="button" class="row check" role="checkbox" aria-checked=${isOn} key="choice">
    ${tick(isOn)}<span class="name">${dialog.text(text)}</span>
  </button>`;

export function turn(choice: Choice | undefined, key: string): void {
  if (choice && key === 'choice') choice.isOn = !choice.isOn;
}

/** Enter closes a notice. A question is answered on purpose, never by the Enter at the end of a scan. */
function messageBoxView(box: MessageBoxController): TemplateResult {
  const { because, choice, key, params, isError } = box.config;
  const { locale } = box.core;
  const [title = '', ...lines] = box.text(key, ...params).split('\n');
  const more = [...lines, locale.getReason(because, params) ?? locale.getMore(key, params)]
    .filter(Boolean)
    .join('\n');
  return html`<h2 class=${title.length > HEADING ? 'long' : ''}>${title}</h2>
    ${more ? html`<p class="lines">${more}</p>` : nothing}
    ${isError ? html`<div class="state bad">${icon('stop')}${box.text('notPossible')}</div>` : nothing}
    ${choice ? html`<div ${label({ tap: box.onMessageLabelTap })}>${choiceRow(box, choice)}</div>` : nothing}
    <div class="acts" ${label({ tap: box.onMessageLabelTap })}>
      ${box.keys.map(
        (answer, index) =>
          html`<button class="btn ${index === box.keys.length - 1 ? 'main' : ''}" key=${answer}
            ?autofocus=${box.keys.length === 1}>${box.caption(answer)}</button>`,
      )}
    </div>`;
}

declare global {
  interface Screens {
    'core-messagebox': MessageBoxController;
  }
}

export default screen({
  type: 'messagebox',
  controller: MessageBoxController,
  view: messageBoxView,
  stacks: true,
});
