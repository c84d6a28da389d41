/** The blocks of home, in the order in which they are seen. */
import account from './account/account.ts';
import aging from './aging/aging.ts';
import { cash, merchCash } from './cash/cash.ts';
import categories from './categories/categories.ts';
import collection from './collection/collection.ts';
import counter from './counter/counter.ts';
import coverage from './coverage/coverage.ts';
import credit from './credit/credit.ts';
import customerAging from './customer-aging/customerAging.ts';
import customerTarget from './customer-target/customerTarget.ts';
import day from './day/day.ts';
import emptiest from './emptiest/emptiest.ts';
import exceptions from './exceptions/exceptions.ts';
import filling from './filling/filling.ts';
import gauges from './gauges/gauges.ts';
import giveaways from './giveaways/giveaways.ts';
import type { HomeBlock } from './HomeBlock.ts';
import { last, merchLast } from './last/last.ts';
import loyalty from './loyalty/loyalty.ts';
import messages from './messages/messages.ts';
import month from './month/month.ts';
import place from './place/place.ts';
import promotions from './promotions/promotions.ts';
import rejected from './rejected/rejected.ts';
import requests from './requests/requests.ts';
import { customerSales, sales } from './sales/sales.ts';
import scoreboard from './scoreboard/scoreboard.ts';
import scores from './scores/scores.ts';
import shelves from './shelves/shelves.ts';
import shopwork from './shopwork/shopwork.ts';
import target from './target/target.ts';
import tasks from './tasks/tasks.ts';
import team from './team/team.ts';
import teamyear from './teamyear/teamyear.ts';
import visits from './visits/visits.ts';
import welcome from './welcome/welcome.ts';
import work from './work/work.ts';
import year from './year/year.ts';

/**
 * Blocks of all apps and levels stand in this one list; each block's own apps, levels and read
 * narrow it down. So emptiest and filling, both for merchandisers, are not seen together: one is
 * for the levels outside a customer, the other for the customer level. The imports are sorted by
 * path and say nothing about the order here. A new block needs its import and a place in this
 * list. Moving one changes the text of home: the test of exceptions expects them directly before
 * the tasks.
 */
export const homeBlocks: readonly HomeBlock[] = [
  welcome,
  messages,
  day,
  visits,
  shelves,
  shopwork,
  place,
  emptiest,
  team,
  requests,
  credit,
  cash,
  merchCash,
  aging,
  sales,
  coverage,
  year,
  gauges,
  scores,
  account,
  rejected,
  last,
  merchLast,
  exceptions,
  tasks,
  filling,
  target,
  collection,
  teamyear,
  work,
  promotions,
  categories,
  month,
  scoreboard,
  customerSales,
  customerTarget,
  customerAging,
  counter,
  loyalty,
  giveaways,
];
