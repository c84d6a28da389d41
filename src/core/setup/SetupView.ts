/** Draws the first run: a face that says where things stand, and below it what to do. */
import { html, nothing, type TemplateResult } from 'lit';
import { icon } from '../../kit/icon.ts';
import { label } from '../../kit/label.ts';
import { companyLogo } from '../login/companyLogo.ts';
import { languageTabs } from '../login/languageTabs.ts';
import { pictures } from '../login/pictures.ts';
import type { SetupController } from './core-setup.ts';
import texts from './texts.ts';

export function setupView(setup: SetupController): TemplateResult {
  const { step } = setup;
  const face = {
    welcome: [texts.welcome, texts.intro],
    working: [texts.working, texts.keepOpen],
    failed: [texts.failed, texts.nothingLost],
    notAssigned: [texts.notAssigned, texts.tellNumber],
  }[step.name] as [typeof texts.welcome, typeof texts.intro];
  return html`
    <div class="body face" style="position: relative; isolation: isolate">
      ${pictures(2)} ${companyLogo()}
      <div aria-live="polite">
        <h1>${setup.text(face[0])}</h1>
        <p>${setup.text(face[1])}</p>
      </div>
    </div>
    <form class="foot" ${label({ tap: setup.onSetupLabelTap })}>${foot(setup)}</form>`;
}

function foot(setup: SetupController): TemplateResult {
  const { step } = setup;
  const button = (text: typeof texts.start): TemplateResult =>
    html`<button class="btn main" key="start" submitButton>${setup.text(text)}</button>`;
  switch (step.name) {
    case 'welcome':
      return html`${languageTabs(setup)}
        <p>${setup.text(texts.introMore)}</p>
        ${button(texts.start)}`;
    case 'working':
      return progress(setup);
    case 'failed':
      return html`<p class="state bad">${icon('stop')}<span>${setup.text(step.message)}</span></p>
        ${button(texts.tryAgain)}`;
    case 'notAssigned':
      return html`<div class="figure">
          <span>${setup.text(texts.deviceNumber)}</span>
          <bdi dir="ltr" style="font: 700 var(--t-title); overflow-wrap: anywhere; user-select: all"
            >${step.deviceId}</bdi
          >
        </div>
        <button type="button" class="btn" key="copy">${setup.text(step.isCopied ? texts.copied : texts.copyNumber)}</button>
        ${button(texts.goOn)}`;
  }
}

/** What the synchronisation says of itself, with its percentage where it knows one. */
function progress(setup: SetupController): TemplateResult {
  const { mask } = setup.core.messages;
  const text = mask ? setup.text(mask.key, ...mask.params) : setup.text(texts.working);
  const percent = typeof mask?.params[0] === 'number' ? Math.min(100, mask.params[0]) : undefined;
  return html`<p role="status">${text}</p>
    <div class="scale ${percent === undefined ? 'wait' : ''}" role="progressbar" aria-label=${text}
      aria-valuenow=${percent ?? nothing} aria-valuemin="0" aria-valuemax="100" style=${`--at: ${percent ?? 0}%`}></div>`;
}
