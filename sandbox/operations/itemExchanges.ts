/** Exchanges of goods between two vans that do not meet: the company keeps them until they are agreed on. */
import { toTolkaString } from '../../src/base/dates.ts';
import {
  ExchangeStatus,
  type ItemExchange,
  type ItemExchangeLine,
} from '../../src/data/tables/itemExchanges.ts';
import type { Item } from '../../src/data/tables/items.ts';
import type { ItemStatus } from '../../src/data/tables/stock.ts';
import { tableOf } from '../data.ts';
import { roleOfOwner } from '../demo/owners.ts';
import { voucherKinds } from '../demo/vouchers.ts';
import { HEADERS, isKept, LINES, linesOf, maySet, movesIn, movesOut } from '../itemExchanges.ts';
import { type Owner, operations } from '../operation.ts';
import type { Uploaded } from '../records.ts';

/**
 * Carries an exchange from offer to answer: the sender's header and lines are stored under his
 * number, either party can read them, and an allowed change of status is noted there. Accepting
 * also books the goods out of the sender's van and into the recipient's. Every lookup by id goes
 * through exchangesOf, so somebody who is no party to an exchange cannot find it. Both writing
 * operations call changed once their records are in.
 */
interface Sent {
  ItemExchangeHeader: ItemExchange;
  ItemExchangeDetail: ItemExchangeLine[];
}

/** Each salesman counts his own. */
const idOf = ({ ItemExchangeSerial, TransferorOwnerID }: ItemExchange) =>
  TransferorOwnerID * 1_000_000 + ItemExchangeSerial;
/** What a line tells of its item. */
const TOLD = [
  'ItemNumber',
  'ItemNameLan1',
  'ItemNameLan2',
  'ItemNameLan3',
  'ItemNameLan4',
  'NumberOfUnits',
  'ItemPackSize12',
  'ItemPackSize23',
  'ItemPackSize34',
] as const;

/**
 * Gives undefined for a number without a role, which callers must handle.
 */
const personOf = (id: number): Owner | undefined => {
  const role = roleOfOwner(id);
  return role && { id, role };
};
/**
 * Turns rows into the form that take is given: column names once, then the values in that order.
 * The first row decides the columns, and a later row that lacks one gets null: {A: 1, B: 2} and
 * {A: 3} become f [A, B] and d [[1, 2], [3, null]]. No rows give two empty lists.
 */
const batch = (rows: object[]) => {
  const f = Object.keys(rows[0] ?? {});
  return { f, d: rows.map((row) => f.map((name) => (row as Uploaded)[name] ?? null)) };
};
const KIND = voucherKinds.find(({ VouTypeCode }) => VouTypeCode === 'ITEMEXCHANGE')!;

export default operations(({ changed, masterData, now, records }) => {
  /** Those that he has sent or gets, the newest first. */
  const exchangesOf = async (ownerId: number) =>
    ((await records).rows(HEADERS) as unknown as ItemExchange[])
      .filter(isKept)
      .filter(({ RecipientOwnerID, TransferorOwnerID }) =>
        [RecipientOwnerID, TransferorOwnerID].includes(ownerId),
      )
      .toReversed();
  const isSender = ({ TransferorOwnerID }: ItemExchange, { id }: Owner) => Number(TransferorOwnerID === id);

  return {
    GetItemExchange: async ({ fromdate = '', isdefaultdate, todate = '' }, owner) => {
      const all = await exchangesOf(owner.id);
      // What waits for an answer is there, however old it is.
      const isOpen = ({ ItemExchangeStatusID }: ItemExchange) => 'NSD'.includes(ItemExchangeStatusID);
      // Dates are compared as text, so the bounds must have the form of the stored date. With the
      // empty defaults no dated exchange is in the period, and only the open ones can appear, if
      // isdefaultdate is 1.
      const shown = all.filter(
        (one) =>
          (one.ItemExchangeDate >= fromdate && one.ItemExchangeDate <= todate) ||
          (isdefaultdate === '1' && isOpen(one)),
      );
      return {
        success: true,
        data: shown.map((exchange) => ({
          ...exchange,
          ItemExchangeID: idOf(exchange),
          isSender: isSender(exchange, owner),
          VouTypeNameLan1: KIND.VouTypeNameLan1,
          VouTypeNameLan2: KIND.VouTypeNameLan2,
          VouTypeNameLan3: KIND.VouTypeNameLan3,
        })),
      };
    },

    GetItemExchangeDetail: async ({ itemexchangeid }, owner) => {
      const exchange = (await exchangesOf(owner.id)).find((one) => String(idOf(one)) === itemexchangeid);
      if (!exchange) return { success: false, messageCode: 'InvalidData' };
      const data = await masterData(owner);
      const items = new Map(tableOf<Item>(data, 'bfrdItem').map((item) => [item.ItemID, item]));
      const states = tableOf<ItemStatus>(data, 'bfrdItemStatus');
      // The line is spread after the item and the status, so its own columns win where names are
      // the same.
      return {
        success: true,
        data: linesOf(await records, exchange.TransferorOwnerID, exchange).map((line) => ({
          ...Object.fromEntries(TOLD.map((name) => [name, items.get(line.ItemID)?.[name]])),
          ...states.find(({ ItemStatusID }) => ItemStatusID === line.ItemStatusID),
          ...line,
          ItemExchangeID: idOf(exchange),
          ItemExchangeStatusID: exchange.ItemExchangeStatusID,
          isSender: isSender(exchange, owner),
        })),
      };
    },

    /** What a colleague carries. Coupons go to nobody who has no customers for them. */
    GetOwnerItem: async ({ ownerid }) => {
      // An unknown number is answered too, with the items of a salesman numbered 0, less those of
      // type 8.
      const person = personOf(Number(ownerid));
      const items = tableOf<Item>(await masterData(person ?? { id: 0, role: 'salesman' }), 'bfrdItem');
      return {
        success: true,
        data: items.filter(({ ItemTypeID }) => person || ItemTypeID !== 8).map(({ ItemID }) => ({ ItemID })),
      };
    },

    /** One that comes twice is the same: the number tells. */
    InsertItemExchange: async ({ itemexchangedatajson = '' }, owner) => {
      const { ItemExchangeDetail, ItemExchangeHeader } = JSON.parse(itemexchangedatajson) as Sent;
      const { ItemExchangeNumber, TransferorOwnerID } = ItemExchangeHeader;
      // Goods can be offered only in one's own name and with at least one line. Whatever status
      // was sent, the exchange is stored as offered.
      if (TransferorOwnerID !== owner.id || ItemExchangeDetail.length === 0)
        return { success: false, messageCode: 'InvalidData' };
      await (await records).take(owner.id, `exchange ${ItemExchangeNumber}`, {
        [HEADERS]: batch([{ ...ItemExchangeHeader, ItemExchangeStatusID: ExchangeStatus.offered }]),
        [LINES]: batch(ItemExchangeDetail),
      });
      changed();
      return { success: true };
    },

    UpdateItemExchange: async ({ exchangeid, itemexchangedatajson, statusid = '' }, owner) => {
      const exchange = (await exchangesOf(owner.id)).find((one) => String(idOf(one)) === exchangeid);
      if (!exchange) return { success: false, messageCode: 'InvalidData' };
      // Its answer was lost.
      if (exchange.ItemExchangeStatusID === statusid) return { success: true };
      if (!maySet(exchange, statusid, owner.id)) return { success: false, messageCode: 'updateStatus' };
      const taken = await records;
      const giver = exchange.TransferorOwnerID;
      const sent = itemexchangedatajson ? (JSON.parse(itemexchangedatajson) as Sent) : undefined;
      // The same item in another status or batch is a line of its own.
      const keyOf = (line: ItemExchangeLine) => [
        line.ItemExchangeType,
        line.ItemExchangeNumber,
        line.ItemID,
        line.ItemStatusID,
        line.ItemBatch,
      ];
      if (sent) {
        // The old lines are noted with quantity 0 before the sent ones are noted. If A and B were
        // kept and only A comes back, the last note on B is 0; in the other order the new
        // quantities would be wiped out.
        for (const line of linesOf(taken, giver, exchange))
          await taken.note(LINES, keyOf(line), { ...line, ItemQty: 0 }, giver);
        for (const line of sent.ItemExchangeDetail) await taken.note(LINES, keyOf(line), { ...line }, giver);
      }
      if (statusid === ExchangeStatus.accepted) {
        // The lines are read again here because the notes above may have changed them. The goods
        // leave first: if movesOut yields nothing, the answer is a refusal, nothing is booked in
        // and the header keeps its status.
        const lines = linesOf(taken, giver, exchange);
        const data = await masterData(personOf(giver)!);
        const out = movesOut(data, lines);
        if (!out) return { success: false, messageCode: 'exchangedGoodsGone' };
        const at = toTolkaString(now());
        await taken.take(giver, `${exchangeid} out ${at}`, { bfruVanStockMove: batch(out) });
        const into = movesIn(data, lines);
        await taken.take(exchange.RecipientOwnerID, `${exchangeid} in ${at}`, {
          bfruVanStockMove: batch(into),
        });
      }
      // Only the note and the reference are taken from what was sent; the other columns stay as
      // they were kept. The header is noted after the stock moves and under the giver, also when
      // the recipient is the one who answers.
      const { ItemExchangeNote, ItemExchangeRefNo } = sent?.ItemExchangeHeader ?? exchange;
      const header = { ...exchange, ItemExchangeNote, ItemExchangeRefNo, ItemExchangeStatusID: statusid };
      await taken.note(HEADERS, [exchange.ItemExchangeType, exchange.ItemExchangeNumber], header, giver);
      changed();
      return { success: true };
    },
  };
});
