/** Companies that print for themselves get what a paper says as XML, with a schema before it. */
import type { App } from '../../app.ts';
import { toTolkaString } from '../../base/dates.ts';
import { messages } from '../../base/translations.ts';
import { tables } from '../../data/tables/index.ts';
import type { ColumnType } from '../../data/tables/table.ts';
import { headerOf, type PrintData, type PrintRequest } from '../printData.ts';

export async function exportPrintDataset(
  { core, sync }: App,
  { printData, vouTypeCode }: Pick<PrintRequest, 'printData' | 'vouTypeCode'>,
): Promise<void> {
  const outcome = await sync.request(
    'ExportPrintDatasetFile',
    {
      vouTypeName: vouTypeCode || generateFileName(printData),
      fileData: jsonToXmlWithNamespaces(printData),
    },
    { standard: ['companyId', 'ownerId'], takesAnyAnswer: true },
  );
  if (outcome.ok) core.tell('DatasetExportedSuccessfully');
  else if (outcome.reason !== 'diverted') await core.showMessage(outcome.message, outcome.params);
}

/** What it is, and its number: no document may take the place of another one. */
export function generateFileName(printData: PrintData): string {
  const { row, word } = headerOf(printData);
  return [word || Object.keys(printData)[0], row[`${word}Number`]].filter(Boolean).join('_');
}

const ROOT = 'PrintData';

export function jsonToXmlWithNamespaces(printData: PrintData): string {
  return `<?xml version="1.0" encoding="utf-8"?>
<${ROOT} xmlns:xs="http://www.w3.org/2001/XMLSchema">
<xs:schema>
${convertElements({ [ROOT]: printData }, '')}</xs:schema>
${elementsOf(printData)}</${ROOT}>
`;
}

/** The fields of an object, each with what lies within. One without a value is left out, and a list has an element for each row. */
const elementsOf = (object: object): string =>
  Object.entries(object)
    .flatMap(([name, value]) => (Array.isArray(value) ? value : [value]).map((one) => [name, one] as const))
    .filter(([, value]) => value !== null && value !== undefined)
    .map(([name, value]) => {
      const content = isRecord(value) ? `\n${elementsOf(value)}` : contentOf(name, value);
      return `<${nameOf(name)}>${content}</${nameOf(name)}>\n`;
    })
    .join('');

const isRecord = (value: unknown): value is object =>
  typeof value === 'object' && value !== null && !(value instanceof Date);

/** Those who take cards name the fields of their receipts as they like. What no name may have in XML stands there by its code. */
const nameOf = (name: string): string =>
  name.replace(
    /^[^\p{L}_]|[^\p{L}\p{N}_.-]/gu,
    (letter) => `_x${letter.codePointAt(0)!.toString(16).toUpperCase().padStart(4, '0')}_`,
  );

function contentOf(field: string, value: unknown): string {
  const text = escaped(value instanceof Date ? toTolkaString(value) : String(value));
  // The device keeps moments as 17 digits.
  return typeOf(field, value) === 'dateTime'
    ? text.replace(/^(\d{4})(\d\d)(\d\d)(\d\d)(\d\d)(\d\d)\d{3}$/, '$1-$2-$3T$4:$5:$6')
    : text;
}

/** XML has no place for most control characters, which may come in with a scan. */
const escaped = (text: string): string =>
  text
    // biome-ignore lint/suspicious/noControlCharactersInRegex: it is they that are meant
    .replace(/[\0-\x08\v\f\x0e-\x1f\ufffe\uffff]/g, '')
    .replace(/&/g, '&amp;')
    .replace(/</g, '&lt;')
    .replace(/>/g, '&gt;');

/** What a schema says of an object: a line for each field, and for each row of a list what it has. */
export function convertElements(object: object, indentation: string): string {
  return Object.entries(object)
    .flatMap(([name, value]) =>
      (Array.isArray(value) ? value : [value]).map((one) => elementFor(name, one, indentation)),
    )
    .join('');
}

function elementFor(field: string, value: unknown, indentation: string): string {
  const name = nameOf(field);
  if (!isRecord(value))
    return `${indentation}  <xs:element name="${name}" type="xs:${typeOf(field, value)}" minOccurs="0" />\n`;
  return [
    `${indentation}  <xs:element name="${name}">\n`,
    `${indentation}    <xs:complexType>\n`,
    `${indentation}      <xs:sequence>\n`,
    convertElements(value, `${indentation}  `),
    `${indentation}    </xs:sequence>\n`,
    `${indentation}    </xs:complexType>\n`,
    `${indentation}  </xs:element>\n`,
  ].join('');
}

const typeOf = (name: string, value: unknown): string =>
  value instanceof Date ? 'dateTime' : getColumnType(name, value);

/** As schemas call them; all others are texts there. */
const TYPES: Partial<Record<ColumnType, string>> = {
  image: 'base64Binary',
  tinyint: 'unsignedByte',
  int: 'int',
  numeric: 'decimal',
  decimal: 'decimal',
  bit: 'boolean',
  datetime: 'dateTime',
};

/** The type of a field: that of the first table which has such a column, else what its value looks like. */
export function getColumnType(name: string, value: unknown): string {
  const table = tables.find(({ columns }) => Object.hasOwn(columns, name));
  if (table) return TYPES[table.columns[name]!.ColumnType] ?? 'string';
  if (typeof value === 'number') return 'decimal';
  return typeof value === 'boolean' ? 'boolean' : 'string';
}

messages({
  DatasetExportedSuccessfully: [
    'The company has got it, and prints it',
    'وصل إلى الشركة، وستتولى طباعته',
    "L'entreprise l'a reçu et l'imprime",
  ],
});
