/** The fields of a customer's record, page by page. The company's rules hide, lock, demand and rename them. */
import { toDMYString } from '../../base/dates.ts';
import type { Translations } from '../../base/translations.ts';
import type { PreparedCustomer } from '../../data/tables/customerChanges.ts';
import type { FormField, ListField, TextField } from '../../ui/form/Form.ts';
import workTexts from '../customer-notes/texts.ts';
import type { Choices, NextRoute } from './queries.ts';
import { fieldTexts } from './texts.ts';

/** The record as the form holds it: what is typed is a text until it is saved. */
export interface CustomerValues extends PreparedCustomer {
  /** The route on which a new customer will be visited. */
  RouteID: number | null;
}
/**
 * Tied to CustomerValues, so a field can only name a value that the record has.
 */
export type CustomerField = FormField<CustomerValues>;
type Name = keyof typeof fieldTexts;

/**
 * The order here is the order of the chips, and also that in which missing fields are listed at
 * the save key. Each name is a key of texts as well.
 */
export const FORM_PAGES = ['General', 'Financial', 'Extra', 'Restraction'] as const;
export type FormPage = (typeof FORM_PAGES)[number];

/**
 * The options are spread after the type and isNullable, which they may replace, but before the
 * name and label, which they may not.
 */
const typed = (name: Name, options: Partial<TextField<CustomerValues>> = {}): CustomerField => ({
  type: 'text',
  isNullable: true,
  ...options,
  name,
  label: fieldTexts[name],
});
const phone = (name: Name): CustomerField => typed(name, { inputMode: 'tel', isShort: true });
const short = (name: Name): CustomerField => typed(name, { isShort: true });
/**
 * Shares typed with the text fields; only the type and the keyboard differ. The value stays a text
 * in the form and becomes a number when the record is saved.
 */
const amount = (name: Name): CustomerField =>
  typed(name, { type: 'number', inputMode: 'decimal', isShort: true });
const check = (name: Name): CustomerField => ({ type: 'check', name, label: fieldTexts[name] });

/** A field for one of several records, or none of them. */
const choice = <Row extends object>(
  name: Name,
  rows: readonly Row[],
  valueField: keyof Row & string,
  displayField: string,
  options: Partial<ListField<CustomerValues>> = {},
): CustomerField => ({
  type: 'list',
  isNullable: true,
  ...options,
  name,
  label: fieldTexts[name],
  rows,
  valueField,
  displayField,
});

/**
 * Leads from the column of the record to the key of its label among the texts of the work. The
 * satisfies clause lets the compiler refuse a column or a text that does not exist, while the
 * exact names are kept for the types below.
 */
const RESTRICTIONS = {
  RestrictionsSales: 'Sales',
  RestrictionsReturns: 'Returns',
  RestrictionCollection: 'Collection',
  RestrictionOrderTaking: 'OrderTaking',
  RestrictionOrderDelivery: 'OrderDelivery',
  RestrictionDistribution: 'Distribution',
  RestrictionShelving: 'Shelving',
  RestrictionPricing: 'Pricing',
  RestrictionFixtureCheck: 'FixtureCheck',
  RestrictionReport: 'SpotReports',
} as const satisfies Partial<Record<keyof CustomerValues, keyof typeof workTexts>>;

/**
 * Object.keys gives these names in the order written above, so that order is also the one in which
 * the restrictions appear on their page.
 */
export const RESTRICTED_WORK = Object.keys(RESTRICTIONS) as (keyof typeof RESTRICTIONS)[];

/** All fields that there are, in their order. */
const formPlan = (
  choices: Choices,
  areaOf: (values: CustomerValues) => string,
): Record<FormPage, CustomerField[]> => {
  // One table holds the categories of all six lists; the type number, 0 to 5, tells them apart. A
  // type without records gives a list without rows, which customerFields then drops.
  const category = (name: Name, type: number) =>
    choice(
      name,
      choices.categories.filter(({ CustomerCategoryTypeID }) => CustomerCategoryTypeID === type),
      'CustomerCategoryID',
      'CustomerCategoryDesc',
      { isShort: true },
    );
  // Built anew on each call, because the rows come from the choices and the area's text from
  // areaOf. Rules are not looked at here: customerFields applies them to the result.
  return {
    General: [
      choice('ClassID', choices.classes, 'ClassID', 'ClassDesc', { isNullable: false }),
      typed('CustomerDescLan1'),
      typed('CustomerDescLan2'),
      typed('CustomerDescLan3'),
      typed('CustomerDescLan4'),
      phone('CustomerMobile1'),
      phone('CustomerTel1'),
      short('CustomerContactPerson1'),
      { type: 'page', name: 'GeoID', label: fieldTexts.GeoID, text: areaOf },
      choice('RouteID', choices.routes, 'RouteID', 'RouteDesc', {
        // The day is stored as a number, and toDMYString is handed a text, hence the String. The
        // cast is needed because the options do not know which kind of row this list has.
        more: (route) => toDMYString(String((route as NextRoute).RouteDate)),
      }),
      typed('CustomerBarcode', { isScanned: true }),
      typed('CustomerAddress'),
      short('BuildingNumber'),
      short('Street'),
      typed('Street2'),
      short('District'),
      short('City'),
      short('PostalCode'),
      short('AdditionalNumber'),
      short('State'),
      choice('CountryID', choices.countries, 'CountryID', 'Country', { isShort: true }),
      typed('CustomerVatNumber', { inputMode: 'numeric' }),
      typed('CommercialRegistrationNumber', { inputMode: 'numeric' }),
      typed('OtherRegistrationNumber'),
      choice(
        'IdentificationSchemaID',
        choices.identifications,
        'IdentificationSchemaID',
        'IdentificationSchema',
      ),
      typed('IdentificationValue'),
    ],
    Financial: [
      choice('PaymentMethodID', choices.paymentMethods, 'PaymentMethodID', 'PaymentMethod', {
        isNullable: false,
        isShort: true,
      }),
      choice('PaymentTermID', choices.paymentTerms, 'PaymentTermID', 'PaymentTermDesc', {
        isNullable: false,
        isShort: true,
      }),
      amount('CustomerCreditLimit'),
      amount('CustomerCheckLimit'),
      amount('CustomerMinCheck'),
      amount('CustomerMaxCheck'),
      typed('CustomerCheckPeriod', { type: 'number', inputMode: 'numeric' }),
      check('Tax1Applicable'),
      check('Tax2Applicable'),
      check('Tax3Applicable'),
    ],
    Extra: [
      category('HCategoryID', 0),
      category('Category1ID', 1),
      category('Category2ID', 2),
      category('Category3ID', 3),
      category('Category4ID', 4),
      category('Category5ID', 5),
      typed('CustomerContactPerson2'),
      phone('CustomerMobile2'),
      phone('CustomerTel2'),
      phone('CustomerFax'),
      short('CustomerPOBox'),
      typed('CustomerEmail', { inputMode: 'email' }),
      typed('CustomerWebSite', { inputMode: 'url' }),
      typed('CustomerCustomField1'),
      {
        type: 'date',
        name: 'CustomerImportanDate',
        label: fieldTexts.CustomerImportanDate,
        isNullable: true,
      },
      typed('CustomerNote', { type: 'note' }),
    ],
    Restraction: RESTRICTED_WORK.map((name) => ({
      type: 'list',
      name,
      label: workTexts[RESTRICTIONS[name]],
      rows: choices.restrictions,
      valueField: 'RestrictionID',
      displayField: 'Restriction',
      isShort: true,
    })),
  };
};

interface FormOptions {
  choices: Choices;
  /** The company's rules; none where it leaves the form to the salesman. */
  rules: ColumnRules | undefined;
  isNewCustomer: boolean;
  /** Numbers that the company's settings demand, besides its rules. */
  demanded: readonly (keyof CustomerValues)[];
  /** How the area of the customer reads. */
  areaOf: (values: CustomerValues) => string;
}

/** The fields that are seen, those that must be filled in first. A page without any visible field is left out. */
export function customerFields(options: FormOptions): Partial<Record<FormPage, readonly CustomerField[]>> {
  // The work goes in steps that build on each other: drop what is not seen, apply the rules, put
  // the needed fields first, pair the short ones, then number them. Pairing looks at neighbours,
  // so it has to come after the sorting.
  const { choices, rules, isNewCustomer, demanded, areaOf } = options;
  // Only an explicit false hides a field. Without rules, or without a rule for this name, it is
  // visible.
  const isVisible = ({ name }: CustomerField): boolean => rules?.get(name)?.isVisible !== false;
  // Who is known already gets no new place on a route; and what has nothing to choose from asks nothing.
  const isUseful = (field: CustomerField): boolean =>
    (isNewCustomer || field.name !== 'RouteID') && (field.type !== 'list' || field.rows.length > 0);

  const pages = Object.entries(formPlan(choices, areaOf)).filter(([, fields]) => fields.some(isVisible));
  return Object.fromEntries(
    pages.map(([page, fields]) => {
      // A hidden field is gone before its needs are worked out, so one that the settings demand is
      // still not asked for when a rule hides it.
      const seen = fields
        .filter((field) => isVisible(field) && isUseful(field))
        .map((field) => {
          // A field without a rule keeps its own label, can be edited and is not a must. Locked
          // wins over demanded: with editMode 1 isEditable is false, so isNeeded is false even for
          // a name in demanded, since nobody could fill it in.
          const { caption, isEditable = true, isMust = false } = rules?.get(field.name) ?? {};
          return {
            ...field,
            label: caption ?? field.label,
            isLocked: !isEditable,
            isNeeded: isEditable && (isMust || demanded.includes(field.name)),
          };
        });
      // Both filters keep the order of the plan within their group. Needed fields lose isShort and
      // take a whole line each, so a pair can never reach across from the needed group to the
      // others.
      const inOrder = [
        ...seen.filter(({ isNeeded }) => isNeeded).map((field) => ({ ...field, isShort: false })),
        ...seen.filter(({ isNeeded }) => !isNeeded),
      ];
      // The place counts from 1 in the final order, through both groups, not in the order of the
      // plan.
      return [page, inPairs(inOrder).map((field, index) => ({ ...field, place: index + 1 }))];
    }),
  );
}

/** Gives a short field the whole line where its neighbour is not there. */
function inPairs(fields: readonly CustomerField[]): CustomerField[] {
  // True while the previous short field is the left half of a pair. Take three short fields and
  // then a long one: the first sees a short neighbour and opens a pair, the second closes it, and
  // the third finds a long neighbour, so it loses isShort and fills its line. An open pair is
  // always closed by a short field, because it was opened only after looking ahead.
  let isOpen = false;
  return fields.map((field, index) => {
    const isPaired = isOpen || (field.isShort === true && fields[index + 1]?.isShort === true);
    isOpen = field.isShort === true && isPaired && !isOpen;
    return { ...field, isShort: field.isShort === true && isPaired };
  });
}

/**
 * Null, undefined and mere spaces are empty. The number 0 is not, as its text is "0"; nor is
 * false.
 */
export const isEmpty = (value: unknown): boolean => String(value ?? '').trim() === '';

// The company's rules -------------------------------------------------------------------------------------------------

interface ColumnRule {
  isVisible: boolean;
  isEditable: boolean;
  isMust: boolean;
  /** What the company calls the field. */
  caption: Translations | undefined;
}

/**
 * Keyed by fieldName, which must be spelled exactly like the name of a field to have an effect.
 */
export type ColumnRules = ReadonlyMap<string, ColumnRule>;

/** Values of `editMode`. */
const LOCKED = 1;
/**
 * The modes are compared as whole values, not as bits: 3 would be neither locked nor a must, just
 * visible and editable.
 */
const MUST = 2;
const HIDDEN = 4;

interface SentRule {
  /**
   * Becomes the key of the Map; where a name is sent twice, the later rule holds.
   */
  fieldName: string;
  /**
   * May come as 2 or as "2"; columnRules turns both into a number before comparing.
   */
  editMode: number | string;
  /**
   * Decides whether the field is renamed at all. When it is empty the other two are ignored; when
   * only this one is filled, it serves for all three languages.
   */
  caption1?: string;
  caption2?: string;
  caption3?: string;
}

/** Reads the company's rules; nothing where it has none, or none that can be read. */
export function columnRules(ParamJson: string | null | undefined): ColumnRules | undefined {
  // Undefined and an empty list mean different things here: the first gives no rules at all, the
  // second an empty Map. customerFields treats both alike, as neither has a rule for any field.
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

/**
 * An empty text is read as "{}", which has no keys and so counts as no rules. Parameters that have
 * other keys but no CustomerColumns give an empty list.
 */
function readColumns(ParamJson: string | null | undefined): readonly SentRule[] | undefined {
  try {
    // The text "null" is valid JSON and parses to null, so the next line has to check for it
    // before it asks for the keys.
    const parameters = JSON.parse(ParamJson || '{}') as { CustomerColumns?: readonly SentRule[] } | null;
    return parameters && Object.keys(parameters).length > 0 ? (parameters.CustomerColumns ?? []) : undefined;
  } catch {
    // Text that is not JSON ends here instead of breaking the form: it is then built as if there
    // were no rules.
    return undefined;
  }
}
