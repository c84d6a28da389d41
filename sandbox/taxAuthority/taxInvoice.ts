/** A document as the tax authority reads it, and what has to hold of each one whoever has signed it. */
import { all, elementsIn, readXml, textAt, textOf, type XmlElement } from './xml.ts';

/** What is wrong, as the gateway tells it. */
export interface Remark {
  /**
   * Not unique in a list: several remarks can share a code and differ in their message.
   */
  code: string;
  message: string;
}

/**
 * A party as the document names it. The rules take an empty text to mean that a value is missing.
 */
export interface Party {
  name: string;
  vatNumber: string;
  identification: string;
  street: string;
  city: string;
  country: string;
}

/**
 * Amounts stay texts, because the QR code is compared with them byte by byte: 13.5 and 13.50 are
 * the same amount but not the same text. Rules that calculate turn them into numbers themselves.
 */
export interface TaxInvoice {
  root: XmlElement;
  guid: string;
  number: string;
  /** `2026-03-02T08:00:00` */
  issued: string;
  /** 388 an invoice, 381 what gives money back. */
  typeCode: string;
  /** Seven digits, of which the first two tell a tax invoice (01) from a simplified one (02); three in Jordan. */
  kind: string;
  /**
   * The place in the terminal's chain. It is 0, not NaN, when the document has no ICV reference,
   * since `Number('')` is 0.
   */
  counter: number;
  /**
   * Links the invoice to the one before it in the chain; empty when there is no PIH reference.
   */
  previousHash: string;
  /**
   * Still in Base64. When it is empty, `checkQrCode` finds no values in it and remarks on each one
   * that it expects.
   */
  qrCode: string;
  seller: Party;
  buyer: Party;
  total: string;
  tax: string;
}

/**
 * 0100000 is a tax invoice; 0200000, Jordan's 022 and an empty kind are not. The rules about
 * buyers depend on this, and so does whether the QR code has to hold the certificate's signature.
 */
export const isTaxInvoice = ({ kind }: Pick<TaxInvoice, 'kind'>): boolean => kind.startsWith('01');

/** Throws a SyntaxError when it is no invoice. */
export function readInvoice(document: string): TaxInvoice {
  const root = readXml(document);
  // The name of the root is all that is demanded here. What else is missing is left to the rules,
  // so that the sender gets a remark with a code instead of an exception.
  if (root.name !== 'Invoice') throw new SyntaxError(`<${root.name}> is no invoice`);
  // The element itself is needed, not just its text, because the kind is in its `name` attribute.
  const [typeCode] = all(root, 'cbc:InvoiceTypeCode');
  const at = (path: string) => textAt(root, path);
  // The previous hash and the QR code are both embedded in references of the same shape, which
  // differ by their id.
  const attached = (id: string) =>
    textIn(referenceOf(root, id), 'cac:Attachment/cbc:EmbeddedDocumentBinaryObject');
  return {
    root,
    guid: at('cbc:UUID'),
    number: at('cbc:ID'),
    issued: `${at('cbc:IssueDate')}T${at('cbc:IssueTime')}`,
    typeCode: at('cbc:InvoiceTypeCode'),
    kind: typeCode?.attributes.get('name') ?? '',
    counter: Number(textIn(referenceOf(root, 'ICV'), 'cbc:UUID')),
    previousHash: attached('PIH'),
    qrCode: attached('QR'),
    seller: partyOf(root, 'cac:AccountingSupplierParty'),
    buyer: partyOf(root, 'cac:AccountingCustomerParty'),
    total: at('cac:LegalMonetaryTotal/cbc:TaxInclusiveAmount'),
    tax: at('cac:TaxTotal/cbc:TaxAmount'),
  };
}

/**
 * Lets a reference that is not there read as empty text, so callers need not ask whether it was
 * found.
 */
const textIn = (element: XmlElement | undefined, path: string): string =>
  element ? textAt(element, path) : '';

/**
 * Also used by `hashOf`, which leaves out the reference with the id QR. The hash would change if
 * this name did.
 */
export const REFERENCE = 'cac:AdditionalDocumentReference';
/**
 * The references all have the same element name, so the id inside decides. The first one counts
 * when several have it.
 */
export const referenceOf = (root: XmlElement, id: string): XmlElement | undefined =>
  all(root, REFERENCE).find((reference) => textAt(reference, 'cbc:ID') === id);

/**
 * Seller and buyer are built alike and differ only in the element around them, which is `role`.
 */
function partyOf(root: XmlElement, role: string): Party {
  const at = (path: string) => textAt(root, `${role}/cac:Party/${path}`);
  return {
    name: at('cac:PartyLegalEntity/cbc:RegistrationName'),
    vatNumber: at('cac:PartyTaxScheme/cbc:CompanyID'),
    identification: at('cac:PartyIdentification/cbc:ID'),
    street: at('cac:PostalAddress/cbc:StreetName'),
    city: at('cac:PostalAddress/cbc:CityName'),
    country: at('cac:PostalAddress/cac:Country/cbc:IdentificationCode'),
  };
}

// What has to hold -----------------------------------------------------------------------------------------------------

const GUID = /^[\da-f]{8}-[\da-f]{4}-[\da-f]{4}-[\da-f]{4}-[\da-f]{12}$/i;
/**
 * A 3, thirteen digits and a 3, fifteen in all, such as 300000000200003.
 */
const VAT_NUMBER = /^3\d{13}3$/;
/**
 * A document with neither date nor time gives just `T`, which fails here. A fraction of a second
 * or a time zone at the end fails too.
 */
const MOMENT = /^\d{4}-\d\d-\d\dT\d\d:\d\d:\d\d$/;

/** Sums of amounts with two decimals are as exact as these. */
const isSame = (a: number, b: number): boolean => Math.abs(a - b) < 0.001;
const amount = (element: XmlElement, path: string): number => numberOf(textAt(element, path));
/**
 * `Number('')` would be 0 and let a missing amount pass as nothing. NaN makes every comparison
 * false, so the rule that needs the amount is broken.
 */
const numberOf = (text: string): number => Number(text || Number.NaN);
/**
 * An empty list comes to 0, so a line without discounts needs no special case. One missing amount
 * turns the whole sum into NaN.
 */
const sumAt = (element: XmlElement, list: string, path: string): number =>
  all(element, list).reduce((sum, one) => sum + amount(one, path), 0);
/** Money may have cents or less. */
const isRounded = (a: number, exact: number): boolean => Math.abs(a - exact) < 0.00501;

/**
 * `holds` is true when the rule is kept, and also when it does not concern the invoice, as with
 * rules on credit notes for type 388.
 */
type Rule = readonly [code: string, sentence: string, holds: (invoice: TaxInvoice) => boolean];

/** What is cleared all the same, with a remark: goods may come back that nobody knows the invoice of. */
const WARNINGS = ['BR-KSA-56'];

/**
 * One entry for each tax rate: BR-CO-14 adds them up, BR-CO-17 checks each by itself.
 */
const SUBTOTALS = 'cac:TaxTotal/cac:TaxSubtotal';
const linesIn = (root: XmlElement): XmlElement[] => all(root, 'cac:InvoiceLine');
/**
 * This path and the two after it start from a line, not from the root.
 */
const LINE_NET = 'cbc:LineExtensionAmount';
const LINE_TAX = 'cac:TaxTotal/cbc:TaxAmount';
/**
 * Despite its name, this element holds the line's amount including tax, as BR-KSA-51 reads it.
 */
const LINE_TOTAL = 'cac:TaxTotal/cbc:RoundingAmount';
/**
 * The price is for `BaseQuantity` pieces, not for one: 12.00 for 6, with 3 sold, gives 6.00. This
 * is before any discount, so the rule adds the discounts back to the net amount before it
 * compares. A missing quantity gives NaN and breaks the rule.
 */
const priceOf = (line: XmlElement): number =>
  (amount(line, 'cac:Price/cbc:PriceAmount') / amount(line, 'cac:Price/cbc:BaseQuantity')) *
  amount(line, 'cbc:InvoicedQuantity');
/**
 * The total before tax, to which BR-CO-15 adds the tax.
 */
const NET = 'cac:LegalMonetaryTotal/cbc:TaxExclusiveAmount';

// biome-ignore format: to be read as a table
const everywhere: readonly Rule[] = [
  ['BR-02', 'An invoice has a number', ({ number }) => number !== ''],
  ['BR-KSA-03', 'An invoice has an identifier of its own', ({ guid }) => GUID.test(guid)],
  ['BR-KSA-05', 'An invoice is of type 388 or 381', ({ typeCode }) => ['388', '381'].includes(typeCode)],
  ['BR-KSA-70', 'An invoice says when it was issued', ({ issued }) => MOMENT.test(issued)],
  ['BR-06', 'The seller has a name', ({ seller }) => seller.name !== ''],
  ['BR-16', 'An invoice has lines', ({ root }) => linesIn(root).length > 0],
  ['BR-KSA-56', 'A credit note names the invoice that it belongs to', ({ root, typeCode }) =>
    typeCode !== '381' || textAt(root, 'cac:BillingReference/cac:InvoiceDocumentReference/cbc:ID') !== ''],
  ['BR-KSA-17', 'A credit note gives its reason', ({ root, typeCode }) =>
    typeCode !== '381' || textAt(root, 'cac:PaymentMeans/cbc:InstructionNote') !== ''],
  ['BR-CO-10', 'The lines come to the total before tax', ({ root }) =>
    isSame(sumAt(root, 'cac:InvoiceLine', 'cbc:LineExtensionAmount'), amount(root, 'cac:LegalMonetaryTotal/cbc:LineExtensionAmount'))],
  ['BR-CO-14', 'The taxes by their rates come to the tax', ({ root, tax }) =>
    isSame(sumAt(root, SUBTOTALS, 'cbc:TaxAmount'), Number(tax))],
  ['BR-CO-15', 'The total is what it is before tax, and the tax', ({ root, tax, total }) =>
    isSame(amount(root, NET) + Number(tax), Number(total))],
  ['BR-CO-17', 'Each tax is its rate of the amount that it is on', ({ root }) =>
    all(root, SUBTOTALS).every((one) =>
      isRounded(amount(one, 'cbc:TaxAmount'), (amount(one, 'cbc:TaxableAmount') * amount(one, 'cac:TaxCategory/cbc:Percent')) / 100))],
  ['BR-KSA-51', 'A line comes to its amount before tax, and its tax', ({ root }) =>
    linesIn(root).every((line) => isSame(amount(line, LINE_NET) + amount(line, LINE_TAX), amount(line, LINE_TOTAL)))],
  ['BR-KSA-EN16931-11', 'The price and the quantity of a line come to its amount and its discount', ({ root }) =>
    linesIn(root).every((line) => isRounded(amount(line, LINE_NET) + sumAt(line, 'cac:AllowanceCharge', 'cbc:Amount'), priceOf(line)))],
  ['BR-S-05', 'What is taxed at the standard rate has a rate', ({ root }) =>
    all(root, 'cac:InvoiceLine/cac:Item/cac:ClassifiedTaxCategory').every((tax) =>
      textAt(tax, 'cbc:ID') !== 'S' || amount(tax, 'cbc:Percent') > 0)],
  ['BR-E-05', 'What is exempt, zero-rated or not subject to tax has none', ({ root }) =>
    all(root, 'cac:InvoiceLine/cac:Item/cac:ClassifiedTaxCategory').every((tax) =>
      textAt(tax, 'cbc:ID') === 'S' || amount(tax, 'cbc:Percent') === 0)],
  ['BR-KSA-F-04', 'No amount is below nothing, or no number', ({ root }) =>
    [...elementsIn(root)].every((one) => !one.name.endsWith('Amount') || numberOf(textOf(one)) >= 0)],
];

// biome-ignore format: to be read as a table
const ofSaudiArabia: readonly Rule[] = [
  ['BR-KSA-06', 'An invoice is a tax invoice or a simplified one', ({ kind }) => /^0[12]00[01]00$/.test(kind)],
  ['BR-KSA-40', 'The seller has a tax number of 15 digits, the first and the last of which are 3', ({ seller }) =>
    VAT_NUMBER.test(seller.vatNumber)],
  ['BR-KSA-09', 'The seller has an address', ({ seller }) => Boolean(seller.street && seller.city && seller.country)],
  ['BR-KSA-44', 'The tax number of a buyer has 15 digits, the first and the last of which are 3', ({ buyer }) =>
    !buyer.vatNumber || VAT_NUMBER.test(buyer.vatNumber)],
  ['BR-KSA-42', 'The buyer on a tax invoice has a name', (invoice) => !isTaxInvoice(invoice) || invoice.buyer.name !== ''],
  ['BR-KSA-10', 'The buyer on a tax invoice has an address', (invoice) =>
    !isTaxInvoice(invoice) || Boolean(invoice.buyer.street && invoice.buyer.city)],
  ['BR-KSA-31', 'Who has a tax number gets a tax invoice', (invoice) => isTaxInvoice(invoice) || !invoice.buyer.vatNumber],
];

/**
 * Compared as numbers, so 16 and 16.00 are the same rate. There is no 0, since only lines of
 * category S are looked up here.
 */
const JORDANIAN_RATES = [1, 2, 3, 4, 5, 7, 8, 10, 16];

// biome-ignore format: to be read as a table
const ofJordan: readonly Rule[] = [
  ['JO-01', 'An invoice is paid in cash (012) or on credit (022)', ({ kind }) => ['012', '022'].includes(kind)],
  ['JO-02', 'The seller has a tax number', ({ seller }) => seller.vatNumber !== ''],
  ['JO-03', 'Taxes are at one of the known rates', ({ root }) =>
    all(root, 'cac:InvoiceLine/cac:Item/cac:ClassifiedTaxCategory').every((tax) =>
      textAt(tax, 'cbc:ID') !== 'S' || JORDANIAN_RATES.includes(amount(tax, 'cbc:Percent')))],
];

/**
 * The order is that of the remarks: what holds everywhere comes before what a country adds.
 */
export const RULES = { saudi: [...everywhere, ...ofSaudiArabia], jordan: [...everywhere, ...ofJordan] };

/**
 * Sorts broken rules by whether they stand in the way of clearance. A credit note that names no
 * invoice gets the warning BR-KSA-56; one without a reason gets the error BR-KSA-17.
 */
export function brokenRules(
  rules: readonly Rule[],
  invoice: TaxInvoice,
): Record<'errors' | 'warnings', Remark[]> {
  // Every rule is tried, even after one has failed, so the sender learns of all faults at once.
  const broken = rules.filter(([, , holds]) => !holds(invoice)).map(([code, message]) => ({ code, message }));
  const isWarning = ({ code }: Remark): boolean => WARNINGS.includes(code);
  return { errors: broken.filter((one) => !isWarning(one)), warnings: broken.filter(isWarning) };
}
