/** One request, to be decided at a glance: who, where and what, the number that counts with its limits, and two keys. */
import { html, nothing, type TemplateResult } from 'lit';
import { icon } from '../../kit/icon.ts';
import { label } from '../../kit/label.ts';
import { code, inGroups } from '../../kit/number.ts';
import { decisionKeys, parameterFields } from '../answer/answerParts.ts';
import type { AccessCardRequestController } from './AccessCardRequestController.ts';
import { lineRow } from './DetailsView.ts';
import { detailsOf } from './details.ts';
import { caption, type FieldName, fieldNames, isEmpty, isFigure, isWanted, shown } from './fields.ts';
import { type AccessCardRequest, isOpen } from './requests.ts';
import texts from './texts.ts';

type Screen = AccessCardRequestController;

export interface Fact {
  field: FieldName;
  value: unknown;
}

/** These stand above, in words of their own. */
const SUBJECT: readonly FieldName[] = ['ItemName', 'ItemNumber', 'CustomerDesc', 'CustomerNumber'];

/** These tell something also when they are 0. */
const CREDIT: readonly FieldName[] = ['CustomerCreditLimit', 'CustomerBalance'];

/** All that is known of the matter, the most important first. */
const factsOf = (screen: Screen, { facts }: AccessCardRequest): Fact[] =>
  fieldNames
    .filter((field) => !SUBJECT.includes(field) && (Number(facts[field]) !== 0 || CREDIT.includes(field)))
    .map((field) => ({ field, value: shown(screen, facts, field) }))
    .filter(({ value }) => value !== nothing);

export const mainFigure = (screen: Screen, request: AccessCardRequest): Fact | undefined =>
  factsOf(screen, request).find(({ field }) => isWanted(field) && isFigure(field));

/** What is read. */
export function requestMatter(screen: Screen, request: AccessCardRequest): TemplateResult {
  const { ACRequestDate, place } = request;
  const item = screen.lan(request.facts, 'ItemName');
  const main = mainFigure(screen, request);
  const facts = factsOf(screen, request).filter(({ field }) => field !== main?.field);
  // Next to the number that counts stands its limit.
  const others = [
    ...facts.filter(({ field }) => !isWanted(field)),
    ...facts.filter(({ field }) => isWanted(field)),
  ];
  return html`<div class="asks">
      <b>${screen.lan(request, 'OwnerDesc')}</b>
      ${place ? html`<span class="state">${icon('store')}${screen.lan(place, 'CustomerDesc')}</span>` : nothing}
      <span class="state">${icon('clock')}${screen.utils.getTimeStamp(ACRequestDate)}</span>
      <h2>${screen.lan(request, 'ACTransDesc')}</h2>
      ${item ? html`<p>${item}</p>` : nothing}
    </div>
    ${main ? html`<div class="figure hero"><span>${caption(screen, main.field)}</span>${main.value}</div>` : nothing}
    ${
      others.length > 0
        ? html`<dl class="facts">${others.map(
            ({ field, value }) => html`<div><dt>${caption(screen, field)}</dt><dd>${value}</dd></div>`,
          )}</dl>`
        : nothing
    }
    ${reasons(screen, request)}
    ${isOpen(request) ? parameterFields(screen, screen.generator) : nothing}
    ${firstLines(screen, request)}
    ${isOpen(request) ? answer(screen) : nothing}`;
}

/** Of a short list nothing more need be opened. */
const FIRST_LINES = 3;

function firstLines(screen: Screen, request: AccessCardRequest): TemplateResult[] {
  const { columns, lines } = detailsOf(request);
  return lines.slice(0, FIRST_LINES).map((line) => lineRow(screen, line, columns));
}

/** What is pressed. */
export function requestKeys(screen: Screen, request: AccessCardRequest): TemplateResult {
  const { lines } = detailsOf(request);
  return html`${
    lines.length > 0
      ? html`<button class="btn" key="more">${icon('list')}${screen.text(texts.lines, lines.length)}</button>`
      : nothing
  }${isOpen(request) ? decisionKeys(screen) : html`<button class="btn main" disabled>${settled(screen, request)}</button>`}`;
}

export const requestPage = (screen: Screen, request: AccessCardRequest): TemplateResult =>
  html`<div class="body"><div class="pack">${requestMatter(screen, request)}</div></div>
    <footer class="foot" ${label({ tap: screen.onRejectButtonTap })}>${requestKeys(screen, request)}</footer>`;

/** In his own words, or in those that he has chosen. */
function reasons(screen: Screen, { ACCustomField7 }: AccessCardRequest): TemplateResult | typeof nothing {
  if (isEmpty(ACCustomField7)) return nothing;
  return html`<div class="figure"><span>${screen.text(texts.why)}</span>
    <p class="lines"><bdi>${ACCustomField7}</bdi></p></div>`;
}

/** He gets it over the network. It is here for the moment when that fails. */
function answer(screen: Screen): TemplateResult | typeof nothing {
  const { answer } = screen.generator;
  if (!answer) return nothing;
  return html`<div class="figure"><span>${screen.text(texts.orByPhone)}</span>${code(inGroups(answer))}</div>`;
}

/** How it ended; nothing while he waits. */
const states = {
  A: ['check', 'stateA'],
  C: ['undo', 'stateC'],
  D: ['close', 'stateR'],
  R: ['close', 'stateR'],
} as const;

const settled = (screen: Screen, { ACRequestStatusID }: AccessCardRequest): unknown => {
  const [picture, text] = states[ACRequestStatusID as keyof typeof states] ?? [];
  return picture ? html`${icon(picture)}${screen.text(texts[text])}` : nothing;
};

export const stateOf = (screen: Screen, request: AccessCardRequest): TemplateResult | typeof nothing =>
  isOpen(request) ? nothing : html`<span class="state">${settled(screen, request)}</span>`;
