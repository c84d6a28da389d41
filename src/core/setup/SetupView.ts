/** Draws the first run: a face that says where things stand, and below it what to do. */
import { html, type TemplateResult } from 'lit';
import { icon } from '../../kit/icon.ts';
import { label } from '../../kit/label.ts';
import { code } from '../../kit/number.ts';
import { scale } from '../../kit/parts.ts';
import { companyLogo, languageTabs, scenesBehind } from '../login/face.ts';
import { percentDone } from '../messages/Messages.ts';
import type { SetupController } from './core-setup.ts';
import texts from './texts.ts';

/**
 * Title and explanation by the name of the step. The lookup has no fallback, so a step added to
 * the controller needs a pair here as well as a case in foot.
 */
const FACES = {
  welcome: [texts.welcome, texts.intro],
  inTab: [texts.toHomeScreen, texts.forgetsSoon],
  working: [texts.working, texts.keepOpen],
  failed: [texts.failed, texts.nothingLost],
  notAssigned: [texts.notAssigned, texts.tellNumber],
} as const;

/** How the app comes there. */
const HOME_SCREEN = [
  ['shareSheet', texts.tapShare],
  ['plus', texts.addToHomeScreen],
  ['home', texts.startThere],
] as const;

/**
 * Everything drawn here follows from the controller's step. The form carries the one tap handler,
 * so the buttons and language tabs in the foot are told apart by their keys alone.
 */
export function setupView(setup: SetupController): TemplateResult {
  const { step } = setup;
  const [title, more] = FACES[step.name];
  // What went wrong often says what to do about it.
  const advice = step.name === 'failed' && setup.core.locale.getMore(step.message);
  // Outside the failed step advice is false, and a failure may have none; both fall back to the
  // general sentence of the face.
  return html`
    <div class="body face">
      ${scenesBehind(2)} ${companyLogo()}
      <div aria-live="polite">
        <h1>${setup.text(title)}</h1>
        <p>${advice || setup.text(more)}</p>
      </div>
    </div>
    <form class="foot" ${label({ tap: setup.onSetupLabelTap })}>${foot(setup)}</form>`;
}

function foot(setup: SetupController): TemplateResult {
  const { step } = setup;
  // The key is the same under each text: beginning, trying again and going on after an assignment
  // all run start(), which decides by the step.
  const button = (text: typeof texts.start): TemplateResult =>
    html`<button class="btn main" key="start" submitButton>${setup.text(text)}</button>`;
  switch (step.name) {
    case 'welcome':
      return html`${languageTabs(setup)}
        <p>${setup.text(texts.introMore)}</p>
        ${button(texts.start)}`;
    case 'inTab':
      // This button has the key start too. As the step is no longer welcome, the second tap passes
      // the warning and fetches.
      return html`<ol class="card">${HOME_SCREEN.map(
        ([name, text]) =>
          html`<li class="row">${icon(name, 'lead')}<span class="name">${setup.text(text)}</span></li>`,
      )}</ol>
        <button class="btn" key="start" submitButton>${setup.text(texts.stayInTab)}</button>`;
    case 'working':
      // No button is offered during the fetch, and start() would ignore one.
      return progress(setup);
    case 'failed':
      // The message is a text key. Here it says what went wrong, while the face above gives the
      // advice.
      return html`<p class="state bad">${icon('stop')}<span>${setup.text(step.message)}</span></p>
        ${button(texts.tryAgain)}`;
    case 'notAssigned':
      // The copy button has the type button, so that it does not submit the form. Its words change
      // only when copyText has answered that it worked.
      return html`<div class="figure">
          <span>${setup.text(texts.deviceNumber)}</span>
          ${code(step.deviceId)}
        </div>
        <button type="button" class="btn" key="copy">${setup.text(step.isCopied ? texts.copied : texts.copyNumber)}</button>
        ${button(texts.goOn)}`;
  }
}

/** What the synchronisation says of itself, with its percentage where it knows one. */
function progress(setup: SetupController): TemplateResult {
  const { mask } = setup.core.messages;
  // Before the synchronisation has set a mask, the general words stand in, and the scale gets no
  // percentage.
  const text = mask ? setup.text(mask.key, ...mask.params) : setup.text(texts.working);
  return html`<p role="status">${text}</p>
    ${scale(text, mask && percentDone(mask))}`;
}
