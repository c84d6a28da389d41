/**
 * Somebody signs for what he reads above, and may leave a note. Nothing is answered without a signature.
 *
 *   const signed = await core.addPanelModal('core-signature', { confirmMessage: 'ConfirmPayment', confirmValue: [total] });
 *   if (signed) payment.DigitalSignature = signed.signatureData;
 */
import { html, nothing, type TemplateResult } from 'lit';
import { choiceRow, turn } from '../../core/messages/core-messagebox.ts';
import type { Choice } from '../../core/messages/Messages.ts';
import { ScreenController } from '../../core/screens/ScreenController.ts';
import { screen } from '../../core/screens/screen.ts';
import { icon } from '../../kit/icon.ts';
import { type KeyTap, label } from '../../kit/label.ts';
import { tabs } from '../../kit/parts.ts';
import { type Drawing, signatureCanvas } from './signatureCanvas.ts';
import texts from './texts.ts';

export interface Signature {
  /** A PNG picture as Base64, without the head of a data address. */
  signatureData: string;
  signatureNote: string;
}

interface SignatureConfig {
  /** An earlier answer, to go on with. */
  signatureData?: string | null;
  signatureNote?: string | null;
  /** What is signed for, and the values in that text. */
  confirmMessage?: string;
  confirmValue?: unknown;
  /** What else is chosen with it. */
  choice?: Choice | undefined;
}

/**
 * Answers through close: with a Signature on 'ok', with nothing on 'cancel'. The signature is held
 * twice, as signatureData for the answer and as drawing for the canvas, so whatever changes one
 * has to change the other too.
 */
export class SignatureController extends ScreenController<SignatureConfig, Signature> {
  /**
   * Selects what fills the body, 1 for the square and 0 for the note. The canvas is gone while the
   * note is shown, which is why the strokes are kept in this class.
   */
  isSignature: 0 | 1 = 1;
  signatureData: string | null = null;
  signatureNote = '';
  drawing: Drawing = { strokes: [] };

  initPanel({ signatureData, signatureNote }: SignatureConfig): void {
    this.signatureData = signatureData ?? null;
    this.signatureNote = signatureNote ?? '';
    // The earlier picture has no strokes that could be recovered, so it is laid beneath the new
    // ones as a whole. It already counts as a signature: 'ok' closes with it even if nothing is
    // added.
    this.drawing = { earlier: signatureData ?? undefined, strokes: [] };
  }

  get #values(): readonly unknown[] {
    const { confirmValue } = this.config;
    // A single value is wrapped, so 5 and [5] fill the text alike. A value that was left out gives
    // [undefined], not an empty list.
    return Array.isArray(confirmValue) ? confirmValue : [confirmValue];
  }
  get confirmMessage(): string {
    const { confirmMessage } = this.config;
    return confirmMessage ? this.text(confirmMessage, ...this.#values) : '';
  }
  /** What that message says to explain itself. */
  get more(): string | undefined {
    // A text of nothing but blanks trims to an empty string, which the view leaves out just as it
    // does undefined.
    return this.core.locale.getMore(this.config.confirmMessage ?? '', this.#values)?.trim();
  }

  /**
   * Comes after each stroke that the finger has finished, with all strokes so far and not just the
   * last. The canvas already holds this same drawing object, so keeping it as it is spares a
   * needless redraw at the next update.
   */
  onSignatureDrawn(drawing: Drawing, picture: string): void {
    this.drawing = drawing;
    this.signatureData = picture;
  }

  async onSignatureLabelTap({ key }: KeyTap): Promise<void> {
    const { signatureData, signatureNote } = this;
    // Sees each key first, also those of this panel, which the chain below then handles.
    turn(this.config.choice, key);
    if (key === 'Signature') this.isSignature = 1;
    else if (key === 'Notes') this.isSignature = 0;
    else if (key === 'Clear') {
      // It has to be a new object: the canvas compares drawings by identity, and emptying the old
      // one in place would leave the strokes on the screen. Leaving out the earlier picture
      // removes that as well. The note stays.
      this.drawing = { strokes: [] };
      this.signatureData = null;
    } else if (key === 'cancel') this.close();
    else if (key === 'ok' && !signatureData) await this.core.showMessage('addSignature');
    else if (key === 'ok' && signatureData) this.close({ signatureData, signatureNote });
  }
}

/**
 * Clear is disabled without a signature and also while the note is shown, so nobody wipes a
 * signature that is out of sight.
 */
function signatureView(dialog: SignatureController): TemplateResult {
  const { confirmMessage, isSignature, more, signatureData } = dialog;
  const choices = [
    { key: 'Signature', text: dialog.text(texts.signature) },
    { key: 'Notes', text: dialog.text(texts.noteMessage) },
  ];
  return html`<div class="body signing">
      ${confirmMessage ? html`<h2>${confirmMessage}</h2>` : nothing}
      ${more ? html`<p class="lines">${more}</p>` : nothing}
      ${isSignature ? signatureSquare(dialog) : noteField(dialog)}
    </div>
    <div class="foot" ${label({ tap: dialog.onSignatureLabelTap })}>
      ${dialog.config.choice ? choiceRow(dialog, dialog.config.choice) : nothing}
      ${tabs(dialog.text(texts.show), isSignature ? 'Signature' : 'Notes', choices)}
      <div class="acts">
        <button class="btn" key="Clear" aria-label=${dialog.text('clear')} ?disabled=${!signatureData || !isSignature}>
          ${icon('eraser')}
        </button>
        <button class="btn" key="cancel">${dialog.text('cancel')}</button>
        <button class="btn main" key="ok">${dialog.text('confirm')}</button>
      </div>
    </div>`;
}

const signatureSquare = (dialog: SignatureController): TemplateResult => {
  // The canvas calls this when a stroke ends, not through a tap that the label hears, so the
  // change is wrapped in run.
  const drawn = (drawing: Drawing, picture: string): void =>
    dialog.run(() => dialog.onSignatureDrawn(drawing, picture));
  return html`<div class="square">
    <canvas role="img" aria-label=${dialog.text(texts.signHere)} ${signatureCanvas(dialog.drawing, drawn)}></canvas>
    ${dialog.signatureData ? nothing : html`<span class="quiet">${dialog.text(texts.signHere)}</span>`}
  </div>`;
};

/** Phones leave the field where it is when a button is tapped, so each letter counts at once. */
const noteField = (dialog: SignatureController): TemplateResult => {
  // Goes without run, since the field already shows the letter; 'ok' later reads the note from the
  // controller.
  const type = (event: Event): void => {
    dialog.signatureNote = (event.target as HTMLTextAreaElement).value;
  };
  return html`<label class="field">${dialog.text(texts.noteMessage)}
    <span class="entry"><textarea key="signatureNote" dir="auto" rows="6" autofocus .value=${dialog.signatureNote}
      @input=${type}></textarea></span>
  </label>`;
};

declare global {
  interface Screens {
    'core-signature': SignatureController;
  }
}

export default screen({
  type: 'signature',
  controller: SignatureController,
  view: signatureView,
  titlebar: { title: texts.signature },
  coversApp: true,
});
