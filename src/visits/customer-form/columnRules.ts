/** How the company wants the form: which fields are there, which are locked, and which must be filled in. */
import type { Translations } from '../../base/translations.ts';

export interface ColumnRule {
  isVisible: boolean;
  isEditable: boolean;
  isMust: boolean;
  /** What the company calls the field. */
  caption: Translations | undefined;
}

export type ColumnRules = ReadonlyMap<string, ColumnRule>;

/** Values of `editMode`. */
const LOCKED = 1;
const MUST = 2;
const HIDDEN = 4;

interface SentRule {
  fieldName: string;
  editMode: number | string;
  caption1?: string;
  caption2?: string;
  caption3?: string;
}

/** Nothing where the company has no rules, or none that can be read. */
export function columnRules(ParamJson: string | null | undefined): ColumnRules | undefined {
  const columns = readColumns(ParamJson);
  if (!columns) return undefined;
  return new Map(
    columns.map(({ fieldName, editMode, caption1 = '', caption2 = '', caption3 = '' }) => [
      fieldName,
      {
        isVisible: Number(editMode) !== HIDDEN,
        isEditable: Number(editMode) !== LOCKED,
        isMust: Number(editMode) === MUST,
        caption: caption1 ? [caption1, caption2 || caption1, caption3 || caption1] : undefined,
      },
    ]),
  );
}

function readColumns(ParamJson: string | null | undefined): readonly SentRule[] | undefined {
  try {
    const parameters = JSON.parse(ParamJson || '{}') as { CustomerColumns?: readonly SentRule[] } | null;
    return parameters && Object.keys(parameters).length > 0 ? (parameters.CustomerColumns ?? []) : undefined;
  } catch {
    return undefined;
  }
}
