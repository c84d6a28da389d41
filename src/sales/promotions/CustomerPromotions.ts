/**
 * What one customer can earn. It is read once for a voucher, and anew after a voucher is saved or a download has come.
 *
 *   const promotions = await this.promotion.initPromotion(CustomerID);
 *   const earned = await promotions.execPromotion({ VouType: 'INVOICE', InvoiceType: 'cashInvoice', ItemList });
 *   if (earned.ok) earned.promotions[0]?.ProOutputList …
 */
import type { App } from '../../app.ts';
import { toTolkaString } from '../../base/dates.ts';
import { readPrices } from '../../core/product/customerPrices.ts';
import type { Transaction } from '../../data/database/Transaction.ts';
import { failedBy } from '../../data/sync/failures.ts';
import type { PromotionGroupRow } from '../../data/tables/promotions.ts';
import type { ItemBatch } from '../../data/tables/stock.ts';
import { type EarnedPromotion, earnedBy } from './engine/EarnedPromotion.ts';
import {
  askConcerns,
  concernOf,
  concernsOf,
  evaluate,
  type OutputEntry,
  type Question,
  type Result,
} from './engine/evaluate.ts';
import { type Programs, TOO_SLOW } from './engine/Programs.ts';
import { type Basket, isOnOffer, type Promotion } from './engine/promotion.ts';
import { type Picks, selectPromotions, withinLimits } from './engine/selectPromotions.ts';
import { BATCHES, type Membership, PRICED_CUSTOMER, START_COUNT } from './queries.ts';
import type { KnownPromotions } from './readPromotions.ts';
import './messages.ts';

/** What is asked of the engine. The promotions are the customer's own unless others are given. */
export interface PromotionConfig extends Omit<Question, 'CustomerID' | 'now' | 'promotionList'>, Picks {
  promotionList?: readonly Promotion[];
  /** Neither groups nor limits take anything away. */
  ignoredSkipPromotion?: boolean;
}

export type Earned =
  { ok: true; promotions: EarnedPromotion[] } | { ok: false; message: string; params: readonly unknown[] };

export class CustomerPromotions {
  readonly CustomerID: number;
  readonly promotionList: readonly Promotion[];
  readonly promotionGroupData: readonly PromotionGroupRow[];
  /** The loyalty programmes that he is or was a member of. */
  readonly programmes: ReadonlyMap<number, Membership>;

  #app: App;
  #programs: Programs;
  #known: KnownPromotions;
  #concerns: ReturnType<typeof concernsOf> | undefined;

  constructor(app: App, programs: Programs, customerId: number, known: KnownPromotions) {
    this.#app = app;
    this.#programs = programs;
    this.CustomerID = customerId;
    this.#known = known;
    this.promotionList = known.promotionList;
    this.promotionGroupData = known.groups;
    this.programmes = known.programmes;
  }

  /** Calculates what a basket earns, changes nothing of it, and says so when a promotion cannot be calculated. */
  async execPromotion(config: PromotionConfig): Promise<Earned> {
    const { core, data, utils } = this.#app;
    const { groups, issued } = this.#known;
    const now = toTolkaString(core.getDate());
    await this.#programs.renew();
    const knowledge = { ...this.#known, programs: this.#programs };
    const { CustomerID, promotionList } = this;
    const evaluated = await evaluate({ promotionList, ...config, CustomerID, now }, knowledge);
    if (!evaluated.ok) {
      const { failed, reason } = evaluated;
      const why = new Error(`Promotion ${failed.ProID}: ${reason}`);
      const message = reason === TOO_SLOW ? 'PromotionTooSlow' : 'ProbleminPromotionDefinition';
      const failure = failedBy(this.#app, 'execPromotion', why, message);
      return { ...failure, params: [core.lan(failed, 'ProDesc')] };
    }
    const granted = await data.transaction(async (tx) => {
      await this.#startCounts(tx, evaluated.evaluated, now);
      return this.#readGranted(tx, evaluated.results);
    });
    const earned = evaluated.results.map((result) =>
      earnedBy(result, granted.batches, (value) => utils.toMoney(value)),
    );
    if (config.ignoreValidation || config.ignoredSkipPromotion) return { ok: true, promotions: earned };
    const selected = selectPromotions(earned, groups, config);
    const isLimited = config.VouType !== 'RETURN';
    return { ok: true, promotions: isLimited ? withinLimits(selected, issued, granted.priceOf) : selected };
  }

  /** For baskets that are neither paid nor limited, as the order screen has them: only its days and the kind of document count. */
  async execPromotionOld(basket: Basket): Promise<Earned> {
    const now = toTolkaString(this.#app.core.getDate());
    const promotionList = this.promotionList.filter((promotion) => isOnOffer(promotion, basket.VouType, now));
    // Points have no place there.
    const rules = { ignoreValidation: true, isPointOfSale: true };
    const earned = await this.execPromotion({ ...basket, ...rules, promotionList });
    return earned.ok
      ? { ok: true, promotions: selectPromotions(earned.promotions, this.#known.groups, {}) }
      : earned;
  }

  /** Asks all programs for their items, so that `promotionsOn` answers at once. */
  async askConcerns(): Promise<void> {
    await askConcerns(this.promotionList, this.#known.templates, this.#programs);
  }

  /** The promotions that an item takes part in, whatever their dates and conditions. */
  promotionsOn(ItemID: number): readonly Promotion[] {
    this.#concerns ??= concernsOf(this.promotionList, this.#known.templates, this.#programs);
    return this.#concerns(ItemID);
  }

  /** The items that its program names; none when it cannot be asked. */
  itemsOf(promotion: Promotion): readonly number[] {
    return concernOf(promotion, this.#known.templates, this.#programs)?.items ?? [];
  }

  async #startCounts(tx: Transaction, evaluated: readonly Promotion[], now: string): Promise<void> {
    const { executions } = this.#known.history;
    const uncounted = evaluated.filter(({ ProID }) => !executions.has(ProID));
    if (uncounted.length === 0) return;
    await tx.executeEach(
      START_COUNT,
      uncounted.map(({ ProID }) => [this.CustomerID, ProID, now]),
    );
    for (const { ProID } of uncounted) executions.set(ProID, 0);
  }

  async #readGranted(tx: Transaction, results: readonly Result[]) {
    const entries = results.flatMap(({ proOutput }) => proOutput);
    const batchIds = entries.flatMap(({ Batchs }) => Batchs);
    const batches: ReadonlyMap<number, ItemBatch> = batchIds.length
      ? await tx.getHash('BatchID', BATCHES, JSON.stringify(batchIds))
      : new Map();
    const itemIds = [
      ...entries.flatMap(({ Items }) => Items),
      ...[...batches.values()].map(({ ItemID }) => ItemID),
    ];
    const customer = itemIds.length ? await tx.getRecord(PRICED_CUSTOMER, this.CustomerID) : undefined;
    const prices = customer && (await readPrices(this.#app, tx, customer, itemIds)).selling;
    const priceOfItem = (ItemID = 0): number => prices?.get(ItemID)?.PListSellPrice1 ?? 0;
    /** Of a choice the dearest item counts. */
    const priceOf = ({ Items, Batchs }: OutputEntry): number =>
      Math.max(0, ...[...Items, ...Batchs.map((id) => batches.get(id)?.ItemID)].map(priceOfItem));
    return { batches, priceOf };
  }
}
