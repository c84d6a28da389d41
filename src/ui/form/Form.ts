/**
 * What dialogs share that ask for a few values: a table of fields over a copy of the values, so that leaving the dialog
 * changes nothing. The dialog hands on the taps and the typing of its label, and draws the fields with `formFields`:
 *
 *   form = new Form(this, [{ name: 'PODate', type: 'date', label: texts.date }], { PODate: order.PODate });
 */
import { type Moment, toTolkaDate, toTolkaString } from '../../base/dates.ts';
import type { Text } from '../../base/translations.ts';
import type { MenuListConfig } from '../../core/messages/Messages.ts';
import type { ScreenController } from '../../core/screens/ScreenController.ts';
import type { IconName } from '../../kit/icon.ts';
import type { KeyTap, LabelChange } from '../../kit/label.ts';

interface FieldBase<Values> {
  name: keyof Values & string;
  /** The key of its taps and its typing, where that is not its name. */
  key?: string;
  label: Text | string;
  /** May be left empty, and then has no value. */
  isNullable?: boolean;
  /** Two of these stand side by side. */
  isShort?: boolean;
  /** Marked as one that has to be filled in. */
  isNeeded?: boolean;
  /** Shown, but not to be changed. */
  isLocked?: boolean;
  /** In a long form: its place, counted from 1. Enter goes on to the next text. */
  place?: number;
}

/** A note has room for several lines. */
export interface TextField<Values> extends FieldBase<Values> {
  type: 'text' | 'note' | 'password' | 'number';
  maxLength?: number | undefined;
  /** The keyboard that a phone offers for a text. */
  inputMode?: 'numeric' | 'decimal' | 'tel' | 'email' | 'url' | undefined;
  /** The largest number that it takes. */
  max?: number | undefined;
  /** A key beside it asks for a scan, which comes to the `readBarcode` of the dialog. */
  isScanned?: boolean | undefined;
  /** Another key beside it. The dialog answers it. */
  tool?: { key: string; icon: IconName; label: Text };
}

/** Kept as a 17-digit text. */
interface DateField<Values> extends FieldBase<Values> {
  type: 'date';
}

/** 1 or 0. */
interface CheckField<Values> extends FieldBase<Values> {
  type: 'check';
}

/** One of several records, of which the value is kept. */
export interface ListField<Values>
  extends FieldBase<Values>,
    Pick<MenuListConfig, 'rows' | 'valueField' | 'displayField' | 'more'> {
  type: 'list';
}

/** Chosen on a page of the screen, which answers its tap. */
interface PageField<Values> extends FieldBase<Values> {
  type: 'page';
  /** How what was chosen reads. */
  text: (values: Values) => string;
}

export type FormField<Values> =
  TextField<Values> | DateField<Values> | CheckField<Values> | ListField<Values> | PageField<Values>;

export const keyOf = <Values>({ key, name }: FormField<Values>): string => key ?? name;

export class Form<Values extends object> {
  readonly screen: ScreenController;
  readonly fields: readonly FormField<Values>[];
  readonly values: Values;
  readonly before: Readonly<Values>;

  /** `typed` is what has outlived a killed app. */
  constructor(
    screen: ScreenController,
    fields: readonly FormField<Values>[],
    before: Values,
    typed = before,
  ) {
    this.screen = screen;
    this.fields = fields;
    this.before = { ...before };
    this.values = { ...typed };
  }

  get isChanged(): boolean {
    return JSON.stringify(this.values) !== JSON.stringify(this.before);
  }

  /** Whether it asks for one text alone: then the title says what that is. */
  get isOneText(): boolean {
    const [only, ...others] = this.fields;
    const isText = only?.type === 'text' || only?.type === 'note' || only?.type === 'number';
    return isText && others.length === 0 && this.screen.titlebar?.title !== undefined;
  }

  /** The record whose value is chosen. */
  chosen({ name, rows, valueField }: ListField<Values>): object | undefined {
    return rows.find((row) => (row as Record<string, unknown>)[valueField] === this.values[name]);
  }

  /** A tap on a key that is none of a field does nothing here. */
  readonly onTap = async ({ key, element }: KeyTap): Promise<void> => {
    for (const field of this.fields) {
      if (key === `${keyOf(field)}Clear`) this.#set(field, null);
      if (key !== keyOf(field)) continue;
      const value = await this.#ask(field, element);
      if (value !== undefined) this.#set(field, value);
    }
  };

  readonly onChange = ({ key, value }: Pick<LabelChange, 'key' | 'value'>): void => {
    const field = this.fields.find((one) => keyOf(one) === key);
    if (field) this.#set(field, field.isNullable && !value.trim() ? null : value);
  };

  #set({ name }: FormField<Values>, value: unknown): void {
    Object.assign(this.values, { [name]: value });
  }

  /** Has the value chosen, on a wide screen beside the element. Nothing when the user keeps what there is. */
  async #ask(field: FormField<Values>, beside: Element | undefined): Promise<unknown> {
    const { core, tolka } = this.screen;
    const value = this.values[field.name];
    const title = this.screen.text(field.label);
    if (field.type === 'check') return value ? 0 : 1;
    if (field.type === 'date') {
      const date = await tolka.showDatePicker({
        dateValue: toTolkaDate(value as Moment),
        title,
        dom: beside,
      });
      return date && toTolkaString(date);
    }
    if (field.type !== 'list') return undefined;
    const { rows, valueField, displayField, more } = field;
    const list = { rows, valueField, displayField, ...(more && { more }), value, title };
    const row = await core.addPanelModal('core-menulist', { ...list, dom: beside, hideOnTap: true });
    return (row as Record<string, unknown> | undefined)?.[valueField];
  }
}

/** What lists show of a record: a field of it, or its text in the user's language. */
export function shownName(screen: ScreenController, row: object, displayField: string): string {
  const value = (row as Record<string, unknown>)[displayField];
  return displayField in row ? String(value ?? '') : screen.lan(row, displayField);
}
