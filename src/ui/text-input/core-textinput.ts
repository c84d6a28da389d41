/**
 * Asks for one value, typed or scanned, and holds on to it until it keeps to the limits of who asked. Screens open it
 * with `core.showInput`.
 */
import { html, type TemplateResult } from 'lit';
import type { InputOptions } from '../../core/messages/Messages.ts';
import { ScreenController } from '../../core/screens/ScreenController.ts';
import { screen } from '../../core/screens/screen.ts';
import { type KeyTap, label } from '../../kit/label.ts';
import { Form, type TextField } from '../form/Form.ts';
import { formActs, formFields } from '../form/formFields.ts';
import { checkInput, readInput } from './checkInput.ts';

/** What fits into the tables of the company. */
const LARGEST = 2_147_483_647;
const SHORT_TEXT = 10;

interface Input {
  inputValue: string;
}

type TextInputConfig = InputOptions & { key: string };

const titleOf = ({ inputLabelText, key }: TextInputConfig): string => inputLabelText ?? key;

export class TextInputController extends ScreenController<TextInputConfig, string> {
  form!: Form<Input>;

  initPanel(config: TextInputConfig): void {
    this.titlebar = { title: titleOf(config) };
    this.form = new Form(this, [fieldFor(config)], { inputValue: String(config.value ?? '') });
  }

  readBarcode(text: string): void {
    this.form.values.inputValue = text;
  }

  async onTextinputLabelTap({ key }: Pick<KeyTap, 'key'>): Promise<void> {
    if (key === 'inputValueBarcode') this.device.showBarcodeScanner();
    if (key === 'Cancel') this.close();
    if (key === 'OK') await this.#confirm();
  }

  async #confirm(): Promise<void> {
    const text = readInput(this.form.values.inputValue, this.config);
    const refusal = checkInput(text, this.config);
    if (refusal) await this.core.showMessage(refusal.message, refusal.params);
    else this.close(text);
  }
}

const textInputView = (dialog: TextInputController): TemplateResult => {
  const { form } = dialog;
  return html`<form ${label({ tap: dialog.onTextinputLabelTap, input: form.onChange, change: form.onChange })}>
    ${formFields(form)} ${formActs(dialog, dialog.text('OK'), { ok: 'OK', cancel: 'Cancel' })}
  </form>`;
};

declare global {
  interface Screens {
    'core-textinput': TextInputController;
  }
}

export default screen({ type: 'textinput', controller: TextInputController, view: textInputView });

function fieldFor(config: TextInputConfig): TextField<Input> {
  const { inputMaxLength, inputMaxVal, inputType = 'text' } = config;
  const field = { name: 'inputValue', label: titleOf(config), isScanned: config.inputIsBarcodeFill } as const;
  switch (inputType) {
    case 'number':
      return { ...field, type: 'number', inputMode: 'numeric', max: inputMaxVal ?? LARGEST };
    case 'Integer':
      return { ...field, type: 'text', inputMode: 'numeric' };
    case 'Decimal':
      return { ...field, type: 'text', inputMode: 'decimal' };
    case 'text':
      return { ...field, type: 'text', maxLength: inputMaxLength ?? SHORT_TEXT };
    default:
      return { ...field, type: 'text' };
  }
}
