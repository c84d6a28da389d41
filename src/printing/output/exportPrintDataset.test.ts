/*
 * Checks the XML export at three depths: the schema alone, the whole text as a parser reads it
 * back, and the file that reaches the company, with what the user is told. The first and the last
 * share one set of rows, while the middle one has awkward field names.
 */
import { DOMParser } from '@xmldom/xmldom';
import { expect, test } from 'vitest';
import { startTestApp } from '../../../tests/app.ts';
import { convertElements, exportPrintDataset, jsonToXmlWithNamespaces } from './exportPrintDataset.ts';

/**
 * Months count from 0, so this date is 2 March. The two detail rows differ in their fields, and
 * each is declared by itself.
 */
const printData = {
  InvoiceHeader: [
    {
      InvoiceNumber: 'INV-7',
      InvoiceDate: new Date(2026, 2, 2, 14, 5, 9),
      InvoiceTotalVal: 12.5,
      Note: null,
    },
  ],
  InvoiceDetail: [
    { ItemNameLan1: 'Water <600> & "more"\u0007', IsFree: true, InvoiceFiscDate: '20260302000000000' },
    { ItemNameLan1: 'مياه' },
  ],
};

test('a schema has a declaration for each row, typed as the database is', () => {
  // `InvoiceFiscDate` holds a string, so its dateTime can only come from a table column of that
  // name. `Note` is declared although it is null.
  expect(convertElements(printData, '')).toBe(`  <xs:element name="InvoiceHeader">
    <xs:complexType>
      <xs:sequence>
    <xs:element name="InvoiceNumber" type="xs:string" minOccurs="0" />
    <xs:element name="InvoiceDate" type="xs:dateTime" minOccurs="0" />
    <xs:element name="InvoiceTotalVal" type="xs:decimal" minOccurs="0" />
    <xs:element name="Note" type="xs:string" minOccurs="0" />
    </xs:sequence>
    </xs:complexType>
  </xs:element>
  <xs:element name="InvoiceDetail">
    <xs:complexType>
      <xs:sequence>
    <xs:element name="ItemNameLan1" type="xs:string" minOccurs="0" />
    <xs:element name="IsFree" type="xs:boolean" minOccurs="0" />
    <xs:element name="InvoiceFiscDate" type="xs:dateTime" minOccurs="0" />
    </xs:sequence>
    </xs:complexType>
  </xs:element>
  <xs:element name="InvoiceDetail">
    <xs:complexType>
      <xs:sequence>
    <xs:element name="ItemNameLan1" type="xs:string" minOccurs="0" />
    </xs:sequence>
    </xs:complexType>
  </xs:element>
`);
});

test('what a terminal has answered stays readable, whatever its fields are called', () => {
  // `3ds` becomes `_x0033_ds`, as no XML name begins with a digit. `<now>` stands in a date field
  // but is not 17 digits, so it is only escaped.
  const reply = { 'card no.': '**1', '3ds': true, InvoiceDate: '<now>', '<x>': { list: [1, 2], none: null } };
  const text = jsonToXmlWithNamespaces({ ReceiptDetail: [{ MomknPaymentInfo: reply }] });
  const onError = (_: string, message: string) => expect.fail(message);
  const xml = new DOMParser({ onError }).parseFromString(text, 'text/xml');
  const [info] = Array.from(xml.getElementsByTagName('MomknPaymentInfo'));
  // Line breaks between elements count as text too, hence the split.
  expect(info!.textContent!.split(/\s+/).filter(Boolean)).toEqual(['**1', 'true', '<now>', '1', '2']);
  expect(xml.getElementsByTagName('card_x0020_no.')).toHaveLength(1);
});

test('the company gets what it prints for itself, and the user hears what it says to that', async () => {
  const t = await startTestApp({ user: 'sami' });
  const send = () => t.run(() => exportPrintDataset(t.app, { printData }));
  await send();
  expect(t.app.core.messages.told?.text).toContain('The company has got it');
  const records = await t.company.records;
  const [name] = records.files().filter((file) => file.startsWith('Invoice_INV-7'));
  const xml = new DOMParser().parseFromString(new TextDecoder().decode(records.file(name!)), 'text/xml');
  // The schema has field names in attributes, so a search by tag finds data alone, and the null
  // `Note` gives an empty list.
  const texts = (field: string) => Array.from(xml.getElementsByTagName(field), (one) => one.textContent);
  expect([texts('InvoiceDate'), texts('InvoiceFiscDate'), texts('Note'), texts('ItemNameLan1')]).toEqual([
    ['2026-03-02T14:05:09'],
    ['2026-03-02T00:00:00'],
    [],
    ['Water <600> & "more"', 'مياه'],
  ]);

  // Each failure ends in a message, which is closed before the next try. Being offline comes last,
  // as nothing undoes it.
  t.company.fail('ExportPrintDatasetFile', 'refuse:InvalidData');
  await send();
  expect(t.message()).toBe('InvalidData');
  await t.tap('ok');
  t.company.fail('ExportPrintDatasetFile', 'drop');
  await send();
  expect(t.message()).toBe('ServerNotAvailable');
  await t.tap('ok');
  t.isOnline = false;
  await send();
  expect(t.message()).toBe('InvalidConnection');
});
