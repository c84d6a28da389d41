/**
 * The company names its records in up to four languages: an item has `ItemNameLan1` to `ItemNameLan4`. Screens show the one of their user with
 * `lan(item, 'ItemName')`.
 */

export const LANGUAGES = [1, 2, 3, 4] as const;

/** The fields of such a name: `interface Colleague extends InLanguages<'OwnerDesc'>`. */
export type InLanguages<Field extends string> = {
  [Name in `${Field}Lan${(typeof LANGUAGES)[number]}`]: string | null;
};

type Named<Field extends string> = Partial<InLanguages<Field>> | undefined;

/** For searches: people know it by any of them. */
export const namesOf = <Field extends string>(
  record: Named<Field>,
  field: Field,
): (string | null | undefined)[] => LANGUAGES.map((n) => record?.[`${field}Lan${n}`]);

/** Where it must not be empty and one is enough: the first that there is. */
export const anyNameOf = <Field extends string>(record: Named<Field>, field: Field): string | null =>
  namesOf(record, field).find(Boolean) ?? null;

/** For another record, which may call it otherwise: `{ ToOwnerID, ...namesFrom(owner, 'OwnerDesc', 'ToOwnerDesc') }`. */
export const namesFrom = <Field extends string, As extends string = Field>(
  record: Named<Field>,
  field: Field,
  as: Field | As = field,
): InLanguages<As> =>
  Object.fromEntries(
    LANGUAGES.map((n) => [`${as}Lan${n}`, record?.[`${field}Lan${n}`] ?? null]),
  ) as InLanguages<As>;
