/**
 * What a question of the general message box can ask besides its answer, to stand between its heading and its keys:
 *
 *   question(box, ['cancel', 'ok'], [], [noteEntry(box), printEntry(box)])
 */
import { html, nothing, type TemplateResult } from 'lit';
import { icon } from '../../kit/icon.ts';
import { tick } from '../../kit/parts.ts';
import type { NewMessageBoxController as Box } from './core-newmessagebox.ts';

/** A text that a dialog of its own asks for. */
const asked = (box: Box, key: 'Notes' | 'ReferenceNumber', name: string): TemplateResult =>
  html`<div class="field">
    <span id=${`box-${key}`}>${box.text(name)}</span>
    <button type="button" class="entry" key=${key} aria-labelledby=${`box-${key} box-${key}-value`} aria-haspopup="dialog">
      <span id=${`box-${key}-value`} dir="auto">${box.LabelData[key]}</span>
    </button>
  </div>`;

export const noteEntry = (box: Box): TemplateResult => asked(box, 'Notes', 'boxNote');
export const referenceEntry = (box: Box): TemplateResult => asked(box, 'ReferenceNumber', 'boxReference');

export const pictureEntry = (box: Box): TemplateResult => {
  const { ImagesCount } = box.LabelData;
  return html`<button type="button" class="btn" key="TakePicture">
    ${icon('camera')} ${box.text(ImagesCount > 0 ? 'boxPictures' : 'boxPicture', ImagesCount)}
  </button>`;
};

export function printEntry(box: Box<{ disableAutoPrint?: boolean }>): TemplateResult {
  const isOn = box.LabelData.PrintChecked === 1;
  return html`<button type="button" class="row check" role="checkbox" aria-checked=${isOn} key="CheckPrint"
    ?disabled=${box.LabelData.disableAutoPrint}>
    ${tick(isOn)}<span class="name">${box.text('boxPrint')}</span>
  </button>`;
}

/** The odometer reading, or with another key any value. */
export const typedEntry = (box: Box, key: string, name: string, value: unknown): TemplateResult =>
  html`<label class="field">
    ${box.text(name)}<span class="entry"><input key=${key} inputmode="numeric" .value=${String(value ?? '')} /></span>
  </label>`;

/** What is wrong with an e-invoice, and a key that copies it. */
export const complaintsEntry = (
  box: Box,
  copyKey: string,
  complaints: readonly Complaint[] = [],
): TemplateResult | typeof nothing =>
  complaints.length === 0
    ? nothing
    : html`<ul class="fields">${complaintRows(complaints)}</ul>${copyEntry(box, copyKey)}`;

/** In the words of the tax authority, which stay in their own direction. The codes are for the office. */
export const complaintRows = (complaints: readonly Complaint[]): TemplateResult[] =>
  complaints.map(
    ({ code, message }) =>
      html`<li dir="auto">${message || code}${
        message && code ? html`<br /><small class="quiet">${code}</small>` : nothing
      }</li>`,
  );

export function copyEntry(box: Box, copyKey: string): TemplateResult {
  const isCopied = box.copiedBy === copyKey;
  return html`<button type="button" class="btn" key=${copyKey}>
    ${icon(isCopied ? 'check' : 'copy')} ${box.text(isCopied ? 'boxCopied' : 'boxCopy')}
  </button>`;
}

// What the tax authority has found in e-invoices, and its text for the clipboard, with which the office can help ---------

export interface Complaint {
  code: string;
  message: string;
}

interface Complaints {
  errorMessages?: readonly Complaint[];
  warningMessages?: readonly Complaint[];
}

/** The complaints about one e-invoice, or about several. */
export interface ReportedComplaints extends Complaints {
  data?: readonly { zatca: { validationResults: Complaints } }[];
}

/** The complaints that a copy key stands for, such as "warningCopy", or "MultiErrorCopy_1" for the second e-invoice. */
export function complaintsOf(key: string, reported: ReportedComplaints): readonly Complaint[] | undefined {
  const [name = '', index] = key.split('_');
  const list = { errorcopy: 'errorMessages', warningcopy: 'warningMessages' } as const;
  const of = list[name.replace('Multi', '').toLowerCase() as keyof typeof list];
  if (!of) return undefined;
  const source = index === undefined ? reported : reported.data?.[Number(index)]?.zatca.validationResults;
  return source?.[of] ?? [];
}

export const complaintsText = (complaints: readonly Complaint[]): string =>
  complaints.map(({ code, message }) => ` code: ${code} \n Error: ${message} \n`).join('');
