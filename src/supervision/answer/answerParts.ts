/** Parts of screens that answer a request code: what is typed, what may be set, and the answer. */
import { html, nothing, type TemplateResult } from 'lit';
import type { ScreenController } from '../../core/screens/ScreenController.ts';
import { icon } from '../../kit/icon.ts';
import { type LabelChange, label } from '../../kit/label.ts';
import { inGroups, num, spelled } from '../../kit/number.ts';
import { blank, tip } from '../../kit/parts.ts';
import { codesHaveLetters } from '../../ui/access-card/approvalCodes.ts';
import { allow } from '../../ui/access-card/approvalLimits.ts';
import { codeKeys } from '../../ui/pad/PadView.ts';
import type { AnswerGenerator } from './AnswerGenerator.ts';
import { type Parameter, rangeText } from './readCode.ts';
import texts from './texts.ts';

/**
 * The field for the code that the salesman reads to her. A keypad is in the foot, where the device has no keyboard and the
 * code no letters.
 */
export const requestCodeField = (
  screen: ScreenController,
  { entry }: AnswerGenerator,
  isFixed = false,
): TemplateResult => html`<label class="field" ${label({ input: typeInto(entry), change: typeInto(entry) })}>
  ${screen.text(texts.code)}
  <span class="entry code">
    <input key="acKey" inputmode=${codesHaveLetters(screen.app) ? 'text' : 'none'} autocomplete="off" autocapitalize="off" spellcheck="false" ?autofocus=${!isFixed}
      ?readonly=${isFixed} .value=${inGroups(entry.text)} />
  </span>
</label>`;

const typeInto =
  (entry: AnswerGenerator['entry']) =>
  ({ value }: LabelChange): void =>
    entry.take(value);

const codeKeypad = (screen: ScreenController, { entry }: AnswerGenerator): TemplateResult | typeof nothing =>
  screen.core.deviceType === 'Desktop' || codesHaveLetters(screen.app) ? nothing : codeKeys(screen, entry);

/** Who asks for what, as the code says it. */
export function askedView(
  screen: ScreenController,
  { asked }: AnswerGenerator,
): TemplateResult | typeof nothing {
  if (!asked) return nothing;
  return html`<div class="asks">
    <b>${screen.lan(asked.salesman, 'SupervisorOwnerDesc')}</b>
    <h2>${screen.lan(asked.operation, 'ACTransDesc')}</h2>
  </div>`;
}

/** The values up to which she allows it. Each opens the keypad. */
export const parameterFields = (
  screen: ScreenController,
  generator: AnswerGenerator,
): TemplateResult | typeof nothing =>
  generator.parameters.length === 0
    ? nothing
    : html`<div role="group" aria-label=${screen.text('Ac Parameters')} ${label({ tap: generator.onParameterTap })}>
        ${generator.parameters.map((parameter) => parameterField(screen, parameter))}
      </div>`;

function parameterField(screen: ScreenController, parameter: Parameter): TemplateResult {
  const { limits, record, value } = parameter;
  const isBad = !allow(value ?? undefined, limits);
  const written = limits.isDecimal ? screen.utils.money(value ?? 0) : num(value ?? 0);
  const range = rangeText(screen, limits);
  const key = `ACParam${record.ACParamID}`;
  return html`<div class="field">
    <span id=${key}>${parameterName(screen, parameter)}</span>
    <button class="entry ${isBad ? 'bad' : ''}" key=${key} id=${`${key}-value`}
      aria-labelledby=${`${key} ${key}-value`} aria-haspopup="dialog">${value === null ? '–' : written}</button>
    ${isBad ? tip(range) : range}
  </div>`;
}

/** The name of a value. Some companies have a text of their own for limits of the request at hand. */
function parameterName(screen: ScreenController, { limits, record }: Parameter): string {
  const own = `onlineAC${record.ACParameterCode}Tpl`;
  const hasOwn = record.ACParameterOnline && screen.core.locale.findText(own);
  return hasOwn ? screen.text(own, limits.min, limits.max) : screen.lan(record, 'ACParameterDesc');
}

/** The answer code, to be read out to the salesman. */
export function answerCode(
  screen: ScreenController,
  generator: AnswerGenerator,
): TemplateResult | typeof nothing {
  const { answer, asked } = generator;
  if (!answer || !asked) return nothing;
  const name = screen.lan(asked.salesman, 'SupervisorOwnerDesc');
  return html`<div class="figure"><span>${screen.text(texts.readOut, name)}</span>${spelled(answer)}</div>`;
}

/** The two keys that refuse and allow. */
export const decisionKeys = (screen: ScreenController): TemplateResult => html`<div class="acts even">
  <button class="btn" key="reject">${icon('close')}${screen.text(texts.reject)}</button>
  <button class="btn main" key="confirm">${icon('check')}${screen.text(texts.confirm)}</button>
</div>`;

/** A whole screen for codes that are read out to her: first the code is typed, then its answer is read out. */
export function typedCode(screen: ScreenController, generator: AnswerGenerator): TemplateResult {
  const { asked } = generator;
  return html`<div class="body">${
    asked
      ? html`<div class="pack">
          ${askedView(screen, generator)} ${parameterFields(screen, generator)} ${answerCode(screen, generator)}
        </div>`
      : blank('phone', screen.text(texts.byPhone), screen.text(texts.byPhoneHint))
  }</div>
  <footer class="foot" ${label({ tap: generator.onGenerateLabelTap })}>${
    asked
      ? html`<button class="btn main" key="next">${screen.text(texts.next)}</button>`
      : html`${requestCodeField(screen, generator)} ${codeKeypad(screen, generator)}
          <button class="btn main" key="generate" submitButton>${screen.text(texts.check)}</button>`
  }</footer>`;
}
