/**
 * What the salesmen ask over the network, as their supervisor needs it to decide: who, where, what, and the figures of the
 * matter. These come in numbered fields, whose meaning the operation decides, and in a JSON text.
 */
import type { App } from '../../app.ts';
import { readObject } from '../../base/encodings.ts';
import type { Transaction } from '../../data/database/Transaction.ts';
import { asRows } from '../../data/sync/asRows.ts';
import { dateTime, inLanguages, int, type Row, type Table, text } from '../../data/tables/table.ts';
import type { ApprovalDetails } from '../../ui/access-card/Approvals.ts';
import { isRequestSettled } from '../../ui/access-card/OnlineRequest.ts';
import { getItems, getOperations, getPlaces, type Place } from './queries.ts';

type NumberedField = `ACCustomField${3 | 4 | 5 | 6 | 7 | 8 | 9}`;

const columns = {
  ACRequestID: int,
  ACKeyCode: text,
  /** "N" while it waits, "A" approved, "R" and "D" refused, "C" taken back. */
  ACRequestStatusID: text,
  ACRequestDate: dateTime.null,
  ApproveTime: text.null,
  ACTransID: int,
  ...inLanguages('ACTransDesc'),
  ...inLanguages('OwnerDesc'),
  ACCustomField3: text.null,
  ACCustomField4: text.null,
  ACCustomField5: text.null,
  ACCustomField6: text.null,
  ACCustomField7: text.null,
  ACCustomField8: text.null,
  ACCustomField9: text.null,
};
/** A request as the company sends it. */
export type SentRequest = Row<Table<typeof columns>>;

export const sentRequests = (data: unknown): SentRequest[] =>
  asRows({ columns }, data, ['ACRequestID', 'ACKeyCode', 'ACRequestStatusID']);

/** Values by the names that `requestFields.ts` knows. */
export type Values = Record<string, unknown>;

export interface AccessCardRequest extends SentRequest {
  /** The customer at whom the salesman is. */
  place: Place | undefined;
  /** The figures that concern the whole matter. */
  facts: Values;
  /** The lists that came with the request, such as the lines of an invoice. */
  lists: Readonly<Record<string, readonly Values[]>>;
}

const line = { ACCustomField4: 'ItemID' } as const;
const quantity = { ACCustomField4: 'ItemID', ACCustomField8: 'ItemQty' } as const;

/** What the numbered fields hold, where that is more than a document or a time. */
const meanings: Record<string, Partial<Record<NumberedField, string>>> = {
  EXDCUSTCREDIT: { ACCustomField8: 'NeededValue' },
  EXDSALESMANCRD: { ACCustomField4: 'LimitValue' },
  EXDSALESMANCCRD: { ACCustomField4: 'LimitValue' },
  CHNCRNCYRAT: { ACCustomField6: 'NewRate' },
  BRKITMTOL: { ACCustomField4: 'ItemID', ACCustomField6: 'ItemCWTolerance', ACCustomField8: 'AllowedRange' },
  EXDRETVADTIM: { ACCustomField6: 'InvoiceNumber', ACCustomField8: 'InvoiceTotalVal' },

  BONUSQTY: quantity,
  EXDWHQTY: quantity,
  EXDQUOTAQTY: quantity,
  EXDMINQTY: quantity,
  EXDMAXQTY: quantity,

  CHNGITMPRICE: line,
  EXDITMPRCMINMAX: line,
  CHNGITMDISCOUNT: line,
  CHNGCSHDISCOUNT: line,
  CHNITMTAX: line,
  CHNITMCHARGE: line,
  DELETEFIXITEM: { ...line, ACCustomField5: 'serialID', ACCustomField9: 'ItemQty' },
};

/** The operations for which it matters what the customer owes. The supervisor's own device knows it. */
const onCredit = new Set([
  'EXDCUSTCREDIT',
  'EXDOUTSTANDINV',
  'LISTCUSTOVERDUE',
  'ALLOWDELCSHINV',
  'ALLOWEXDMAXPAY',
  'ALLOWSALES',
  'ALLOWORDER',
]);

/** Reads what the company has sent. What is known of a request already does not change but for its state. */
export async function readRequests(
  app: App,
  sent: readonly SentRequest[],
  known: readonly AccessCardRequest[],
): Promise<AccessCardRequest[]> {
  const read = new Map(known.map((request) => [request.ACRequestID, request]));
  const fresh = sent.filter(({ ACRequestID }) => !read.has(ACRequestID));
  if (fresh.length > 0) {
    for (const request of await app.data.transaction((tx) => describe(tx, fresh)))
      read.set(request.ACRequestID, request);
  }
  return sent.map((request) => ({ ...read.get(request.ACRequestID)!, ...request }));
}

async function describe(tx: Transaction, sent: readonly SentRequest[]): Promise<AccessCardRequest[]> {
  const operations = new Map((await getOperations(tx)).map((one) => [one.ACTransID, one.ACTransCode]));
  const requests = sent.map((request) => {
    const operation = operations.get(request.ACTransID) ?? '';
    const { facts, lists } = readDetails(request.ACCustomField9);
    const named = namedFields(request, meanings[operation]);
    // What concerns a whole invoice names the user in the place of an item.
    if (facts.isConfirmInvoiceClassDisc) delete named.ItemID;
    return { request, operation, facts: { ...named, ...facts } as Values, lists };
  });

  const customers = requests.map(({ request }) => Number(request.ACCustomField3));
  const places = new Map((await getPlaces(tx, customers)).map((place) => [place.CustomerID, place]));
  const lines = requests.flatMap(({ lists }) => Object.values(lists).flat());
  const items = await getItems(
    tx,
    requests.map(({ facts }) => Number(facts.ItemID)),
    [...requests.map(({ facts }) => facts), ...lines].map(({ ItemNumber }) => String(ItemNumber)),
  );
  const byId = new Map(items.map((item) => [item.ItemID, item]));
  const byNumber = new Map(items.map((item) => [item.ItemNumber, item]));
  // Some devices send the name in one language only, and no units.
  const named = (line: Values): Values => ({ ...byNumber.get(String(line.ItemNumber)), ...line });

  return requests.map(({ facts, lists, operation, request }) => {
    const known = places.get(Number(request.ACCustomField3));
    const { CustomerBalance, CustomerCreditLimit } = known ?? {};
    const namedLists = Object.fromEntries(
      Object.entries(lists).map(([name, list]) => [name, list.map(named)]),
    );
    return {
      ...request,
      // Whom her device does not know, his has named.
      place: known ?? (facts.CustomerDescLan1 ? (facts as Values & Place) : undefined),
      facts: {
        ...byId.get(Number(facts.ItemID)),
        ...(onCredit.has(operation) && { CustomerBalance, CustomerCreditLimit }),
        ...named(facts),
        lines: Object.values(namedLists).flat(),
      },
      lists: namedLists,
    };
  });
}

function namedFields(request: SentRequest, names: Partial<Record<NumberedField, string>> = {}): Values {
  const entries = Object.entries(names) as [NumberedField, string][];
  return Object.fromEntries(entries.map(([field, name]) => [name, withoutTime(request[field])]));
}

/** Whether nobody has decided about a request, and the salesman still waits. */
export const isWaiting = (request: SentRequest): boolean => !isRequestSettled(request);

/** The amount in a numbered field; one without holds the time of the request. */
const withoutTime = (value: string | null | undefined): string | null =>
  value && !/^\d{17}$/.test(value) ? value : null;

/** The matter as the salesman's device knew it, to find what he needs to be allowed at least. */
export const approvalDetails = (request: SentRequest): ApprovalDetails => ({
  ACCustomField6: withoutTime(request.ACCustomField6),
  ACCustomField8: withoutTime(request.ACCustomField8),
  ACCustomField9: request.ACCustomField9 ?? null,
});

const isObject = (value: unknown): value is Values =>
  typeof value === 'object' && value !== null && !Array.isArray(value);

/**
 * Reads the JSON text of a request, whose form is that of its operation. Nothing is relied on: it comes from other devices,
 * maybe of another version.
 */
export function readDetails(text: string | null | undefined): Pick<AccessCardRequest, 'facts' | 'lists'> {
  // A text that says something is no figure.
  const details = readObject(text);
  const lists: Record<string, readonly Values[]> = {};
  const facts: Values = {};
  for (const [name, value] of Object.entries(details)) {
    if (Array.isArray(value)) lists[name] = value.filter(isObject);
    else if (isObject(value)) Object.assign(facts, value);
    else facts[name] = value;
  }
  return { facts, lists };
}
