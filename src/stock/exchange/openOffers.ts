/** What the giver's phone remembers of offers that a colleague has not answered yet, and what follows his answer. */
import type { App } from '../../app.ts';
import { getEndOfDayDate, toToday, toTolkaDate, toTolkaString } from '../../base/dates.ts';
import type { Transaction } from '../../data/database/Transaction.ts';
import { ExchangeStatus, type ItemExchange } from '../../data/tables/itemExchanges.ts';
import { expectStock } from '../../ui/synchronization/stockRefresh.ts';
import { type Recast, writeRecast } from './adjustExchange.ts';
import type { Shortage } from './exchange.ts';
import { OPEN_OFFERS } from './followOffers.ts';
import { type KeptExchange, readExchanges } from './keptExchanges.ts';
import texts from './texts.ts';

type Name = Pick<ItemExchange, 'ItemExchangeType' | 'ItemExchangeNumber'>;

interface OpenOffer extends Name {
  /** Whose it is: the phone may go to somebody else. */
  ownerId: number;
  StoreID: number | null;
  offeredAt: string;
  /** Goods that are given in another state than the van holds them in. */
  recast: readonly Recast[];
}

type Settings = Pick<Transaction, 'getSetting' | 'setSetting'>;
const offersIn = (settings: Pick<Settings, 'getSetting'>): readonly OpenOffer[] =>
  JSON.parse(settings.getSetting(OPEN_OFFERS) ?? '[]');
const isSame = (one: Name, other: Name): boolean =>
  one.ItemExchangeNumber === other.ItemExchangeNumber && one.ItemExchangeType === other.ItemExchangeType;

function replace(settings: Settings, offer: Name, by: readonly OpenOffer[] = []): void {
  const offers = [...offersIn(settings).filter((one) => !isSame(one, offer)), ...by];
  settings.setSetting(OPEN_OFFERS, offers.length > 0 ? JSON.stringify(offers) : null);
}

/** Called before it is sent: nobody knows whether it arrives. */
export function noteOffer(
  { core }: App,
  tx: Transaction,
  offer: Name & Pick<OpenOffer, 'StoreID'>,
  shortages: readonly Shortage[],
): void {
  const recast = shortages.map(({ lack, line, place }) => ({
    ItemID: line.ItemID,
    ItemUnitListID: line.ItemUnitListID,
    ItemStatusID: place.ItemStatusID,
    ItemQty: lack,
  }));
  const offeredAt = toTolkaString(core.getDate());
  replace(tx, offer, [{ ...offer, ownerId: core.getIntSetting('ownerId', 0), offeredAt, recast }]);
}

// The answer ------------------------------------------------------------------------------------------------------------

const ownOffers = ({ core }: App): readonly OpenOffer[] =>
  offersIn(core).filter(({ ownerId }) => ownerId === core.getIntSetting('ownerId', 0));

/** Where the company does not answer, it is asked again with the next upload. */
export async function askAfterOffers(app: App): Promise<void> {
  const { core, data } = app;
  const [first] = ownOffers(app)
    .map(({ offeredAt }) => offeredAt)
    .sort();
  if (!first) return;
  const range = {
    fromDate: toTolkaString(toToday(toTolkaDate(first)!)),
    toDate: toTolkaString(getEndOfDayDate(core.getDate())),
  };
  const read = await readExchanges(app, { ...range, isDefaultDate: 1 });
  if (!read.ok) return;
  await settleOffers(app, read.value);
  // What has not arrived by the next day does not come any more.
  const today = toTolkaString(toToday(core.getDate()));
  const isLost = (offer: OpenOffer) =>
    offer.offeredAt < today && !read.value.some((one) => isSame(one, offer));
  for (const offer of ownOffers(app).filter(isLost)) await data.transaction(async (tx) => replace(tx, offer));
}

const ENDED: readonly string[] = [ExchangeStatus.cancelled, ExchangeStatus.rejected];

/**
 * Takes over what the company has told of them. An accepted one has moved the van's stock there: the phone has to take it anew. Answers whether
 * there was one.
 */
export async function settleOffers(app: App, told: readonly KeptExchange[]): Promise<boolean> {
  const { core, data, tolka } = app;
  let isAccepted = false;
  for (const offer of ownOffers(app)) {
    const exchange = told.find((one) => one.isSender === 1 && isSame(one, offer));
    if (!exchange) continue;
    if (ENDED.includes(exchange.ItemExchangeStatusID))
      await data.transaction(async (tx) => replace(tx, offer));
    if (exchange.ItemExchangeStatusID !== ExchangeStatus.accepted) continue;
    const settled = await tolka.saveDocument(async (tx, save) => {
      // The list may have been read twice.
      if (!offersIn(tx).some((one) => isSame(one, offer))) return 'before';
      if (offer.recast.length > 0) await writeRecast(app, tx, save, offer, offer.recast);
      replace(tx, offer);
      expectStock(app, tx);
      return 'now';
    });
    if (settled !== 'now') continue;
    isAccepted = true;
    core.tell('exchangeChanged', [offer.ItemExchangeNumber, core.getText(texts.isAccepted)]);
  }
  return isAccepted;
}
