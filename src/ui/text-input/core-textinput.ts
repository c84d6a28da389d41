/**
 * Asks for one value, typed or scanned, and holds on to it until it keeps to the limits of who asked. Screens open it
 * with `core.showInput`.
 */
import './texts.ts';
import { html, type TemplateResult } from 'lit';
import { plainDigits } from '../../base/fold.ts';
import type { InputOptions } from '../../core/messages/Messages.ts';
import { ScreenController } from '../../core/screens/ScreenController.ts';
import { screen } from '../../core/screens/screen.ts';
import { type KeyTap, label } from '../../kit/label.ts';
import { Form, type TextField } from '../form/Form.ts';
import { formActs, formFields } from '../form/formFields.ts';

/** The largest number that fits into the tables of the company. */
const LARGEST = 2_147_483_647;
/** How long a text may be where nobody says more. */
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

/** How the value is typed: what the keyboard offers, and how much fits in. */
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

// What was typed -------------------------------------------------------------------------------------------------------

/** The text that is handed on. Numbers are as they are stored, whichever sign the keyboard has for their decimals. */
export const readInput = (typed: string, { inputType }: InputOptions): string =>
  inputType === 'Integer' || inputType === 'Decimal' ? plainDigits(typed).trim().replace(/[,٫]/, '.') : typed;

/** The first limit of the asker that the text does not keep to. A text that is no number has no size. */
export function checkInput(
  text: string,
  limits: InputOptions,
): { message: string; params: readonly unknown[] } | undefined {
  const { inputType, inputMinVal, inputMaxVal, inputMinLength, inputMaxLength } = limits;
  const number = Number.parseFloat(text);
  const refused = (
    [
      ['NotInteger', inputType === 'Integer' && !/^[-+]?\d+$/.test(text)],
      ['Notstring', inputType === 'Decimal' && !/^\d*\.?\d*$/.test(text)],
      ['ExceedMinmumVal', inputMinVal !== undefined && number < inputMinVal, inputMinVal],
      ['ExceedMaximumVal', inputMaxVal !== undefined && number > inputMaxVal, inputMaxVal],
      ['ExceedMinmumLen', inputMinLength !== undefined && text.length < inputMinLength, inputMinLength],
      ['ExceedMaximumLen', inputMaxLength !== undefined && text.length > inputMaxLength, inputMaxLength],
    ] as const
  ).find(([, isRefused]) => isRefused);
  return refused && { message: refused[0], params: [refused[2]] };
}

declare global {
  interface Screens {
    'core-textinput': TextInputController;
  }
}

export default screen({ type: 'textinput', controller: TextInputController, view: textInputView });
