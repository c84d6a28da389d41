/**
 * The rewards at some customers, without a screen: read from the loyalty service again and again, since its other side acts as well. Without the
 * service there is what this device has noted.
 */
import type { App } from '../../app.ts';
import { sumOf } from '../../base/arrays.ts';
import { notedPayouts, type Payout, rewardFunds } from '../../core/product/notedPayouts.ts';
import { loyaltyTime } from '../../data/sync/loyaltyService.ts';
import { findNoted, follow, RequestState } from './payRewards.ts';
import { customersOf, giftsOf, type NamedCustomer, type NamedGift, paidHere } from './queries.ts';
import { NOWHERE, readRequests, type ToldRequest } from './readRequests.ts';

/** What has become of one, as far as anybody here knows. `unnumbered`: the technician has it, but it has yet to become a document. */
export type Standing =
  'open' | 'unheard' | 'paid' | 'back' | 'nowhere' | 'unnumbered' | 'ofAnother' | 'redeemed' | 'rejected';

export interface RewardsAsked {
  customers: readonly number[];
  /** Only those that were asked for today. */
  isToday?: boolean;
  /** Whose requests count; those of everybody unless said otherwise. */
  technicians?: readonly string[];
}

export class Rewards {
  requests: readonly ToldRequest[] = [];
  cash = 0;
  gifts = 0;
  /** The service has not answered the last time. */
  isOffline = false;

  readonly #app: App;
  #customers = new Map<number, NamedCustomer>();
  #giftNames = new Map<number, NamedGift>();
  #paidHere = new Set<string>();
  /** As they were with these requests: they change before the next answer is here. */
  #noted: readonly Payout[] = [];

  constructor(app: App) {
    this.#app = app;
  }

  /** Also those that wait to be confirmed at other customers: nobody goes on before they are. */
  async read({ customers, isToday = false, technicians }: RewardsAsked): Promise<void> {
    const app = this.#app;
    const shown = new Set(this.requests.map(({ RequestID }) => RequestID));
    const others = notedPayouts(app.core).map(({ ReferenceCustomerID }) => ReferenceCustomerID);
    const all = new Set([...customers, ...others]);
    let isOffline = false;
    const told = await follow(app, async () => {
      const requests: ToldRequest[] = [];
      for (const customer of all) {
        const read = await readRequests(app, customer, isToday && !others.includes(customer));
        if (!read) isOffline = true;
        requests.push(...(read ?? []));
      }
      return requests;
    });
    const today = loyaltyTime(app.core.getDate()).slice(0, 10);
    const ids = technicians?.map((id) => id.toLowerCase());
    const isWanted = (request: ToldRequest): boolean => {
      if (findNoted(app.core, request)) return true;
      const isHere = customers.includes(request.ReferenceCustomerID);
      if (!isHere) return shown.has(request.RequestID);
      const isLate =
        request.RequestStatusID > RequestState.inProcess && !request.ModifiedOn.startsWith(today);
      return !isLate && (ids?.includes(request.SystemUserID.toLowerCase()) ?? true);
    };
    // What could not be read stands as it was.
    const known = isOffline ? [...notedPayouts(app.core), ...this.requests] : [];
    const latest = new Map([...known, ...told].map((request) => [request.RequestID, request]));
    this.requests = inOrder([...latest.values()].filter((request) => isOffline || isWanted(request)));
    this.isOffline = isOffline;
    await this.readHere();
  }

  /** What the device knows by itself: it has changed as soon as he has paid. */
  async readHere(): Promise<void> {
    const items = this.requests.map(({ GiveawayReferenceItemID: item }) => item ?? 0);
    const ids = this.requests.map(({ ReferenceCustomerID }) => ReferenceCustomerID);
    await this.#app.data.transaction(async (tx) => {
      const { cash, gifts } = await rewardFunds(tx);
      this.cash = cash;
      this.gifts = sumOf([...gifts.values()], (quantity) => quantity);
      this.#customers = new Map((await customersOf(tx, ids)).map((one) => [one.CustomerID, one]));
      this.#noted = notedPayouts(tx);
      this.#paidHere = new Set(await paidHere(tx));
      this.#giftNames = new Map((await giftsOf(tx, items)).map((one) => [one.ItemID, one]));
    });
  }

  standingOf(request: ToldRequest): Standing {
    const noted = this.#noted.find(({ RequestID }) => RequestID === request.RequestID);
    if (noted?.isBack) return 'back';
    if (noted && request.RequestStatusID === NOWHERE) return 'nowhere';
    if (noted && request.RequestStatusID === RequestState.redeemed) return 'unnumbered';
    if (noted) return noted.isHeard ? 'paid' : 'unheard';
    if (request.RequestStatusID === RequestState.inProcess) return 'ofAnother';
    if (request.RequestStatusID === RequestState.redeemed) return 'redeemed';
    return request.RequestStatusID === RequestState.open ? 'open' : 'rejected';
  }

  /** Others that technicians have got were paid by colleagues, or with another phone. */
  isPaidHere({ RequestID }: ToldRequest): boolean {
    return this.#paidHere.has(RequestID);
  }

  /** Where he works, for those at other customers. */
  customerOf({ ReferenceCustomerID }: ToldRequest): string {
    const customer = this.#customers.get(ReferenceCustomerID);
    return customer ? this.#app.core.lan(customer, 'CustomerDesc') : '';
  }

  technicianOf({ SystemUserName, SystemUserNameLocael }: ToldRequest): string {
    const isLocal = this.#app.core.LangTag === 'Lan2';
    return (isLocal && SystemUserNameLocael) || SystemUserName || '';
  }

  /** "75.00 SAR", or "2 × Coffee mug". */
  nameOf({ GiveawayReferenceItemID: item, IsGiveaway, RequestValue }: ToldRequest): string {
    const { core, utils } = this.#app;
    if (!IsGiveaway) return utils.amountText(RequestValue);
    const gift = this.#giftNames.get(item ?? 0);
    return `${RequestValue} × ${gift ? core.lan(gift, 'ItemName') : item}`;
  }
}

/** By technicians, in the order in which they have asked first; what is to be done comes before what is done. */
function inOrder(requests: readonly ToldRequest[]): ToldRequest[] {
  const sinceWhen = new Map<string, string>();
  for (const { RequestDateTime: time, SystemUserID: id } of requests)
    if (time < (sinceWhen.get(id) ?? '~')) sinceWhen.set(id, time);
  const place = ({ RequestDateTime, RequestStatusID, SystemUserID }: ToldRequest) =>
    [sinceWhen.get(SystemUserID), SystemUserID, RequestStatusID, RequestDateTime].join(' ');
  return [...requests].sort((one, other) => (place(one) < place(other) ? -1 : 1));
}
