/**
 * Draws one request, to be decided at a glance: who, where and what, the number that counts with its limits, and two keys. The
 * whole list that came with it has a page of its own.
 */
import { html, nothing, type TemplateResult } from 'lit';
import { icon } from '../../kit/icon.ts';
import { label } from '../../kit/label.ts';
import { list } from '../../kit/list.ts';
import { code, inGroups } from '../../kit/number.ts';
import { blank, cells, fact } from '../../kit/parts.ts';
import { decisionKeys, parameterFields } from '../answer/answerParts.ts';
import type { AccessCardRequestController } from './AccessCardRequestController.ts';
import { linesOf } from './RequestDetails.ts';
import { type AccessCardRequest, isWaiting, type Values } from './readRequests.ts';
import {
  caption,
  type FieldName,
  fieldNames,
  isFigure,
  isMissing,
  isWanted,
  shown,
} from './requestFields.ts';
import texts from './texts.ts';

type Screen = AccessCardRequestController;

interface Fact {
  field: FieldName;
  value: unknown;
}

/** Fields that stand above the facts, in words of their own. */
const SUBJECT: readonly FieldName[] = ['ItemName', 'ItemNumber', 'CustomerDesc', 'CustomerNumber'];

/** Fields that tell something also when they are 0. */
const CREDIT: readonly FieldName[] = ['CustomerCreditLimit', 'CustomerBalance'];

/** All that is known of the matter, the most important first. */
const factsOf = (screen: Screen, { facts }: AccessCardRequest): Fact[] =>
  fieldNames
    .filter((field) => !SUBJECT.includes(field) && (Number(facts[field]) !== 0 || CREDIT.includes(field)))
    .map((field) => ({ field, value: shown(screen, facts, field) }))
    .filter(({ value }) => value !== nothing);

export const mainFigure = (screen: Screen, request: AccessCardRequest): Fact | undefined =>
  factsOf(screen, request).find(({ field }) => isWanted(field) && isFigure(field));

/** What there is to read about a request. */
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
        ? html`<dl class="facts">${others.map(({ field, value }) =>
            fact(caption(screen, field), value),
          )}</dl>`
        : nothing
    }
    ${reasons(screen, request)}
    ${isWaiting(request) ? parameterFields(screen, screen.generator) : nothing}
    ${firstLines(screen, request)}
    ${isWaiting(request) ? answer(screen) : nothing}`;
}

/** The lines that are seen at once: of a short list nothing more need be opened. */
const FIRST_LINES = 3;

function firstLines(screen: Screen, request: AccessCardRequest): TemplateResult[] {
  const { columns, lines } = linesOf(request);
  return lines.slice(0, FIRST_LINES).map((line) => lineRow(screen, line, columns));
}

/** What there is to press. */
export function requestKeys(screen: Screen, request: AccessCardRequest): TemplateResult {
  const { lines } = linesOf(request);
  return html`${
    lines.length > 0
      ? html`<button class="btn" key="more">${icon('list')}${screen.text(texts.lines, lines.length)}</button>`
      : nothing
  }${isWaiting(request) ? decisionKeys(screen) : html`<button class="btn main" disabled>${settled(screen, request)}</button>`}`;
}

export const requestPage = (screen: Screen, request: AccessCardRequest): TemplateResult =>
  html`<div class="body"><div class="pack">${requestMatter(screen, request)}</div></div>
    <footer class="foot" ${label({ tap: screen.onRejectButtonTap })}>${requestKeys(screen, request)}</footer>`;

/** Why the salesman asks, in his own words or in those that he has chosen. */
function reasons(screen: Screen, { ACCustomField7 }: AccessCardRequest): TemplateResult | typeof nothing {
  if (isMissing(ACCustomField7)) return nothing;
  return html`<div class="figure"><span>${screen.text(texts.why)}</span>
    <p class="lines"><bdi>${ACCustomField7}</bdi></p></div>`;
}

/** The code that allows it. The salesman gets it over the network; it is here for the moment when that fails. */
function answer(screen: Screen): TemplateResult | typeof nothing {
  const { answer } = screen.generator;
  if (!answer) return nothing;
  return html`<div class="figure"><span>${screen.text(texts.orByPhone)}</span>${code(inGroups(answer))}</div>`;
}

/** How requests ended. Those that wait have no state. */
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
  isWaiting(request) ? nothing : html`<span class="state">${settled(screen, request)}</span>`;

// The list that came with it ------------------------------------------------------------------------------------------

export function detailsView(screen: Screen): TemplateResult {
  const { columns, OrderID, orderOptions, store, totals } = screen.details;
  const order = orderOptions.find((option) => option.OrderID === OrderID)?.OrderDesc;
  const sums = cellsOf(screen, screen.acRecord?.facts ?? {}, totals);
  return html`<div class="chips" ${label({ tap: screen.onAccessCardDetailsLabelTap })}>
      <button class="chip" key="OrderBy" aria-label=${`${screen.text(texts.sortBy)}: ${order}`}>${icon('sort')}${order}</button>
    </div>
    <div class="body">${list({
      store,
      row: (line) => lineRow(screen, line, columns),
      blank: blank('list', screen.text(screen.core.searchIsActive ? texts.noLineFound : texts.noLines)),
    })}</div>
    <footer class="foot" ${label({ tap: screen.onAccessCardDetailsLabelTap })}>
      ${sums.length > 0 ? cells(sums) : nothing}
      <button class="btn main" key="ok">${screen.text(texts.done)}</button>
    </footer>`;
}

/** A line is named after its item or customer, an invoice after its number. */
function lineRow(screen: Screen, line: Values, columns: readonly FieldName[]): TemplateResult {
  const item = screen.lan(line, 'ItemName');
  const number = line.ItemNumber ?? (item ? undefined : line.InvoiceNumber);
  const customer = screen.lan(line, 'CustomerDesc');
  return html`<div class="row">
    <span class="name">${item || customer || code(String(number ?? ''))}</span>
    ${item || customer ? html`<span class="end quiet">${code(String(number ?? ''))}</span>` : nothing}
    ${cells(cellsOf(screen, line, columns))}
  </div>`;
}

const cellsOf = (screen: Screen, values: Values, fields: readonly FieldName[]): [string, unknown][] =>
  fields
    .map((field): [string, unknown] => [caption(screen, field), shown(screen, values, field)])
    .filter(([, value]) => value !== nothing);
