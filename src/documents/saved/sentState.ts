/** Whether a saved document was cancelled, and whether the company has it: for its viewer. */
import { html, type TemplateResult } from 'lit';
import { texts } from '../../base/translations.ts';
import type { ScreenController } from '../../core/screens/ScreenController.ts';
import { icon } from '../../kit/icon.ts';
import { CANCELLED, type SavedDocument, UPLOADED } from './savedKind.ts';

/**
 * English, Arabic and French, in that order.
 */
const names = texts({
  sent: ['The company has it', 'وصل إلى الشركة', "L'entreprise l'a reçu"],
  notSent: ['Not sent yet', 'لم يُرسل بعد', 'Pas encore envoyé'],
  cancelled: ['Cancelled', 'ملغى', 'Annulé'],
});

/**
 * It always draws one state, never none, and cancelled goes before the upload.
 */
export function sentState(
  screen: ScreenController,
  { _IsUploaded, StatusID }: Pick<SavedDocument, '_IsUploaded' | 'StatusID'>,
): TemplateResult {
  // Asked first: a cancelled document says so whether or not it was uploaded.
  if (StatusID === CANCELLED)
    return html`<span class="state">${icon('ban')}${screen.text(names.cancelled)}</span>`;
  // Whatever is not exactly `UPLOADED`, a missing value included, counts as not sent.
  return _IsUploaded === UPLOADED
    ? html`<span class="state">${icon('check')}${screen.text(names.sent)}</span>`
    : html`<span class="state">${icon('clock')}${screen.text(names.notSent)}</span>`;
}
