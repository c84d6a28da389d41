/**
 * What dialogs share that ask for a few values: a table of fields over a copy of the values, so that leaving the dialog
 * changes nothing. The dialog hands on the taps and the typing of its label, and draws the fields with `formFields`:
 *
 *   form = new Form(this, [{ name: 'PODate', type: 'date', label: texts.date }], { PODate: order.PODate });
 */
import { type Moment, toTolkaDate, toTolkaString } from '../../base/dates.ts';
import type { Text } from '../../base/texts.ts';
import type { ScreenController } from '../../core/screens/ScreenController.ts';
import type { KeyTap, LabelChange } from '../../kit/label.ts';

interface FieldBase<Values> {
  name: keyof Values & string;
  /** Of its taps and its typing, where that is not its name. */
  key?: string;
  label: Text | string;
}

/** A note has room for several lines. */
export interface TextField<Values> extends FieldBase<Values> {
  type: 'text' | 'note' | 'password' | 'number';
  maxLength?: number | undefined;
  /** The keyboard that a phone offers for a text. */
  inputMode?: 'numeric' | 'decimal' | undefined;
  /** Of a number. */
  max?: number | undefined;
  /** A key beside it asks for a scan, which comes to the `readBarcode` of the dialog. */
  isScanned?: boolean | undefined;
  /** What is left empty has no value. */
  isNullable?: boolean;
}

/** Kept as a 17-digit text. */
export interface DateField<Values> extends FieldBase<Values> {
  type: 'date';
}

/** 1 or 0. */
export interface CheckField<Values> extends FieldBase<Values> {
  type: 'check';
}

export interface ChoiceField<Values> extends FieldBase<Values> {
  type: 'choice';
  /** How the value is called. */
  shown(values: Values): string;
  /** Asks the user, on a wide screen beside the element, and answers what his choice changes. */
  choose(values: Values, beside: Element | undefined): Promise<Partial<Values> | undefined>;
}

export type Field<Values> = TextField<Values> | DateField<Values> | CheckField<Values> | ChoiceField<Values>;

export const keyOf = <Values>({ key, name }: FieldBase<Values>): string => key ?? name;

export class Form<Values extends object> {
  readonly screen: ScreenController;
  readonly fields: readonly Field<Values>[];
  readonly values: Values;

  constructor(screen: ScreenController, fields: readonly Field<Values>[], values: Values) {
    this.screen = screen;
    this.fields = fields;
    this.values = { ...values };
  }

  /** Of one text the title says what it is. */
  get isOneText(): boolean {
    const [only, ...others] = this.fields;
    const isText = only?.type === 'text' || only?.type === 'note' || only?.type === 'number';
    return isText && others.length === 0 && this.screen.titlebar?.title !== undefined;
  }

  /** A tap on a key that is none of a field does nothing here. */
  readonly onTap = async ({ key, element }: KeyTap): Promise<void> => {
    const field = this.fields.find((one) => keyOf(one) === key);
    if (field) Object.assign(this.values, await this.#changes(field, element));
  };

  async #changes(field: Field<Values>, beside: Element | undefined): Promise<object | undefined> {
    const { name, type } = field;
    const value = this.values[name];
    if (type === 'check') return { [name]: value ? 0 : 1 };
    if (type === 'choice') return field.choose(this.values, beside);
    if (type !== 'date') return undefined;
    const date = await this.screen.tolka.showDatePicker({
      dateValue: toTolkaDate(value as Moment),
      title: this.screen.text(field.label),
      dom: beside,
    });
    return date && { [name]: toTolkaString(date) };
  }

  readonly onChange = ({ key, value }: Pick<LabelChange, 'key' | 'value'>): void => {
    const field = this.fields.find((one) => keyOf(one) === key);
    if (!field) return;
    const isEmpty = 'isNullable' in field && field.isNullable && !value.trim();
    Object.assign(this.values, { [field.name]: isEmpty ? null : value });
  };
}
