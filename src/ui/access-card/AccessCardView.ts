/** Above, what is asked and the ways to an answer; below, under the thumb, the answer itself. */
import { html, nothing, type TemplateResult } from 'lit';
import { icon } from '../../kit/icon.ts';
import { label } from '../../kit/label.ts';
import { inGroups, spelled } from '../../kit/number.ts';
import { scale } from '../../kit/parts.ts';
import { codeKeys } from '../pad/PadView.ts';
import type { AccessCardController } from './AccessCardController.ts';
import { reasonFields, whatFor } from './ReasonChoice.ts';
import texts from './texts.ts';

/**
 * Draws the dialog from the state of its controller. Taps and changes in the whole form arrive at
 * two handlers, which tell the fields and buttons apart by their `key`; a key renamed here has to
 * be renamed there.
 */
export function accessCardView(dialog: AccessCardController): TemplateResult {
  // Without a message code of its own, the question is worded by the code of the operation.
  const { ACTransCode, messageCode = ACTransCode, messageParams = [] } = dialog.config;
  const more = dialog.core.locale.getMore(messageCode, messageParams);
  const listen = { input: dialog.onAccessCardLabelChange, change: dialog.onAccessCardLabelChange };
  return html`<form ${label({ tap: dialog.onAccessCardLabelTap, ...listen })}>
    <h2>${whatFor(dialog, messageCode, messageParams)}</h2>
    <div class="fields">
      ${more ? html`<p class="lines">${more}</p>` : nothing}
      ${codeToRead(dialog)} ${onlineRequest(dialog)} ${reasonFields(dialog, dialog.reasons)}
    </div>
    ${answer(dialog)}
    <div class="acts">
      <button type="button" class="btn" key="cancel">${dialog.text('back')}</button>
      <button class="btn main" key="ok" submitButton>${dialog.text('confirm')}</button>
    </div>
  </form>`;
}

/**
 * Code is worked out anew at each reading, so it is read once and then tested and shown. Without
 * one, only the way by card is offered.
 */
function codeToRead(dialog: AccessCardController): TemplateResult {
  const { Code } = dialog;
  return Code
    ? html`<div class="figure"><span>${dialog.text(texts.readOut, dialog.supervisor)}</span>${spelled(Code)}</div>`
    : html`<p class="state">${icon('card')}${dialog.text(texts.cardsOnly)}</p>`;
}

/**
 * Shows how the online request stands, and the button that fits. The mode is also 0 where there is
 * no code to send, whatever the company's setting.
 */
function onlineRequest(dialog: AccessCardController): TemplateResult | typeof nothing {
  const { onlineMode, request } = dialog;
  if (onlineMode === 0) return nothing;
  // One key for asking, asking again and taking back: the controller decides by the state of the
  // request what a tap does.
  const key = (text: string) => html`<button type="button" class="btn" key="request">${text}</button>`;
  if (request.state === 'waiting') {
    const state = dialog.text(request.isOffline ? texts.waitsOffline : texts.waits);
    return html`<div class="strip" role="status">
      <span>${state}${scale(state)}</span>${key(dialog.text(texts.takeBack))}
    </div>`;
  }
  // No button while it is being sent, so that a second tap cannot start another request or take
  // back one that is still on its way.
  if (request.state === 'sending') {
    const state = dialog.text('requestOnlineAc');
    return html`<div class="strip" role="status"><span>${state}${scale(state)}</span></div>`;
  }
  // Neither waiting nor sending: offline here means that there is no connection to ask over, and
  // the button offers another try.
  if (!request.isOffline) return key(dialog.text(texts.askOnline));
  return html`<div class="strip warn" role="status">
    ${icon('offline')}<span>${dialog.text(texts.offline)}</span>${key(dialog.text(texts.again))}
  </div>`;
}

/** The keypad leaves the code in sight, which the keyboard of a phone would cover. */
function answer(dialog: AccessCardController): TemplateResult {
  const { code, core, hasLetters, isSpelling } = dialog;
  // Three conditions: a device without a keyboard of its own, an entry that has been turned to,
  // and no spelling. With reasons to choose from, the keypad is missing until the field is tapped;
  // `inputmode` calls the device's keyboard only for spelling.
  const hasKeypad = core.deviceType !== 'Desktop' && dialog.isTyping && !isSpelling;
  return html`<label class="field">${dialog.text(texts.answer)}
      <span class="entry code">
        <input key="AcCodeValue" autocomplete="off" autocapitalize="off" spellcheck="false" autofocus
          inputmode=${isSpelling ? 'text' : 'none'} .value=${inGroups(code.text)} />
        ${
          hasLetters && core.deviceType !== 'Desktop'
            ? html`<button type="button" class="tool" key="letters" aria-pressed=${isSpelling}
                aria-label=${dialog.text(texts.letters)}>ABC</button>`
            : nothing
        }
        <button type="button" class="tool" key="barcode" aria-label=${dialog.text(texts.scanCard)}>
          ${icon('scan')}
        </button>
      </span>
    </label>
    ${hasKeypad ? codeKeys(dialog, code) : nothing}`;
}
