/**
 * A part of home: a figure with what belongs to it, for those who need it where they are in their day.
 *
 *   export default homeBlock({
 *     name: 'day',
 *     apps: SALES,
 *     levels: [JourneyLevel.Company, JourneyLevel.Travelling],
 *     read: (_, tx) => tx.getRecord(DAY),
 *     view: (home, { sales }) =>
 *       html`<div class="figure hero pack"><span>${home.text(texts.sales)}</span>${home.utils.money(sales)}</div>`,
 *     keys: { ShowSalesAchievement: ({ core }) => core.addPanel('sales-dailysalesreport') },
 *   });
 *
 * Which blocks there are, and in which order, says `homeBlocks.ts`. What few people look at every time has a `line`: on a phone it begins
 * closed, reads nothing but that line, and opens with a tap.
 *
 * What needs the whole screen, such as the map of a shop, is a page that a key opens with `home.openInnerPage`. A block of a supervisor's figures is a
 * `teamBlock`.
 */
import type { TemplateResult } from 'lit';
import type { AppType } from '../../app.ts';
import type { JourneyLevel } from '../../core/menu/menuEntries.ts';
import type { Transaction } from '../../data/database/Transaction.ts';
import type { Outcome } from '../../data/outcomes.ts';
import type { IconName } from '../../kit/icon.ts';
import type { KeyTap } from '../../kit/label.ts';
import type { HomeController } from '../HomeController.ts';

/** Who sells: from a van, or at a counter. */
export const SALES: readonly AppType[] = ['Tolka', 'TolkaPlus'];

type Level = (typeof JourneyLevel)[keyof typeof JourneyLevel];
type MaybeLater<Value> = Value | Promise<Value>;

export interface HomeBlock<Data extends object = object, Told = unknown> {
  /** By which home knows what was chosen in it, and whether it is open. */
  name: string;
  apps: readonly AppType[];
  levels: readonly Level[];
  /** The indicator by which the company hides it: one of `SmartKpiNumber`. */
  kpi?: number;
  /** What lies outside of the database, such as figures that the company has told: it is read first, since no transaction may wait for it. */
  told?: (home: HomeController) => Promise<Told>;
  /** Where blocks lie side by side it is as wide as all of them, such as a table. */
  isWide?: boolean;
  /** What it shows, read in a transaction of its own. Without an answer the block is not there. */
  read: (home: HomeController, tx: Transaction, told: Told) => MaybeLater<Data | undefined>;
  view: (home: HomeController, data: Data) => TemplateResult;
  /** What stands for it while it is closed, and above it when it is open. */
  line?: (home: HomeController, tx: Transaction, told: Told) => MaybeLater<HomeLine | undefined>;
  /**
   * Has the company tell its figures anew: with its key `Refresh`, and with those of all blocks by the key in a supervisor's title bar.
   * `home.blocks.asking` has the block's name until they come: `age(home, 'Refresh', toldAt, home.blocks.asking.has('team'))`.
   */
  refresh?: (home: HomeController) => Promise<Outcome<object>>;
  /** Whether home should ask for them by itself, without a word where nobody answers. */
  isOld?: (home: HomeController, told: Told) => boolean;
  /** What its keys do. One that names a record has that behind "_": the key `LoyaltyProgram_7` is `LoyaltyProgram` here. */
  keys?: Readonly<Record<string, (home: HomeController, data: Data, tap: KeyTap) => unknown>>;
}

/** Its name, the figure that counts, and what should be known besides. It heads the open block as well, whose view does not repeat it. */
export interface HomeLine {
  lead?: IconName;
  name: string;
  value: unknown;
  more?: unknown;
  /** What the open block shows itself. */
  closed?: unknown;
}

/** Each block knows its own data; home only hands them back. */
export const homeBlock = <Data extends object, Told = undefined>(block: HomeBlock<Data, Told>): HomeBlock =>
  block as unknown as HomeBlock;

/** A block as it was read last. */
export interface ShownBlock {
  block: HomeBlock;
  isOpen: boolean;
  data?: object | undefined;
  line?: HomeLine | undefined;
}
