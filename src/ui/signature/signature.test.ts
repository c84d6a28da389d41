/*
 * Takes the signature panel through clearing, a refused 'ok', a new signature with a note, and
 * opening again with that answer. The stroke is handed straight to onSignatureDrawn, so the canvas
 * itself is not put to the test.
 */
import { expect, test } from 'vitest';
import { startTestApp } from '../../../tests/app.ts';
import type { SignatureController } from './core-signature.ts';

test('nobody confirms without a signature; an earlier one counts until it is cleared', async () => {
  const t = await startTestApp();
  const signed = await t.run(() => t.app.core.addPanelModal('core-signature', { signatureData: 'earlier' }));
  await t.tap('Clear');
  await t.tap('ok');
  expect(t.message()).toBe('addSignature');
  // Answers the message, which lies over the panel; only then is the panel the active modal again.
  await t.tap('ok');

  const pad = t.app.core.getActiveModal() as SignatureController;
  pad.run(() => pad.onSignatureDrawn({ strokes: [] }, 'new'));
  await t.tap('Notes');
  await t.type('signatureNote', 'Two boxes were damaged');
  await t.tap('ok');
  expect(signed.answer).toEqual({ signatureData: 'new', signatureNote: 'Two boxes were damaged' });

  const again = await t.run(() => t.app.core.addPanelModal('core-signature', signed.answer));
  await t.tap('ok');
  expect(again.answer).toEqual(signed.answer);
});
