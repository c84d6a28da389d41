/**
 * Days of the salesmen as the company remembers them: whom they visited, and what these bought. Those who can be tried here have real days
 * from today on; their colleagues are on the road at this moment.
 */
import { sumOf } from '../../src/base/arrays.ts';
import { addDays, toToday, toTolkaString } from '../../src/base/dates.ts';
import { round } from '../../src/core/utils/numbers.ts';
import { categoryOf } from './catalogue.ts';
import { customerOnRoute } from './customers.ts';
import { daysFrom } from './days.ts';
import { staff } from './owners.ts';
import { promotionWith } from './promotions.ts';
import { soldOn } from './yearlyTargets.ts';

/** By the type under which the company adds up vouchers of a kind. */
export const VOUCHER = { order: 1, invoice: 5, return: 10, receipt: 92 } as const;

export interface Visit {
  OwnerID: number;
  CustomerID: number;
  date: string;
  /** When he left the customer; nothing while he is there. */
  left: string | null;
  isPlanned: boolean;
}

export interface Voucher {
  OwnerID: number;
  CustomerID: number;
  date: string;
  type: (typeof VOUCHER)[keyof typeof VOUCHER];
  /** Without tax, and with it. */
  value: number;
  total: number;
  /** What was sold, without tax, and the promotion that it was sold with. */
  lines: readonly { ItemID: number; value: number; ProID?: number | undefined }[];
}

export interface SalesDay {
  planned: number;
  visits: Visit[];
  vouchers: Voucher[];
}

export const TAX = 0.15;
const MINUTE = 60_000;
const MINUTES_A_VISIT = 25;
/** Nobody has begun later than that long ago, so that there is something to see early in the morning as well. */
const ON_THE_ROAD = 3 * 60 * MINUTE;

/** What shops buy most, and so more often. */
export const BEST_SELLERS = [
  1031, 2011, 1012, 4021, 3012, 2051, 1041, 7052, 6011, 1031, 2031, 5011, 1021, 9011, 4061,
];
/** So much of its sales the company expects from a category. */
export const plannedShare = (categoryId: number): number =>
  BEST_SELLERS.filter((ItemID) => categoryOf(ItemID) === categoryId).length / BEST_SELLERS.length;

/** How the worth of a purchase spreads over its items, to the cent. */
const SHARES = [0.5, 0.3, 0.2];
const spread = (worth: number): number[] => {
  const [, ...others] = SHARES.map((share) => round(worth * share, 2));
  return [round(worth - sumOf(others, (part) => part), 2), ...others];
};

/** Whoever has a device here makes today's vouchers with it. */
const isTriedHere = (OwnerID: number): boolean => OwnerID === staff.sami.OwnerID;

export function salesDay(OwnerID: number, day: Date, now: Date): SalesDay {
  const days = daysFrom(day);
  const number = days.count(0);
  const isToday = toToday(day).getTime() === toToday(now).getTime();
  const planned = OwnerID === staff.sami.OwnerID ? 14 : 13 + ((OwnerID + number) % 4);
  const sold = soldOn(OwnerID, day);
  // Others than salesmen sell nothing.
  if (sold === 0 || day > now || (isToday && isTriedHere(OwnerID)))
    return { planned, visits: [], vouchers: [] };

  const usualStart = toToday(day).getTime() + 6.5 * 60 * MINUTE;
  const start = isToday
    ? Math.max(toToday(day).getTime(), Math.min(usualStart, now.getTime() - ON_THE_ROAD))
    : usualStart;
  /** The same for the same visit, and another for the next. */
  const chance = (place: number, of: number): number => (number * 31 + OwnerID * 17 + place * place * 7) % of;
  const stops = Array.from({ length: planned }, (_, place) => ({
    place,
    time: start + (place + 1) * MINUTES_A_VISIT * MINUTE - chance(place, 9) * MINUTE,
    worth: chance(place, 11) < 6 ? 2 + chance(place, 13) : 0,
  }));
  const whole = stops.reduce((sum, { worth }) => sum + worth, 0) || 1;
  const made = stops.filter(({ time }) => time <= now.getTime());

  const at = ({ place, time }: (typeof stops)[number]) => ({
    OwnerID,
    // Sami's shops are known; those of the others need no names.
    CustomerID: isTriedHere(OwnerID) ? customerOnRoute(days, place + 1) : OwnerID * 1_000 + place,
    date: toTolkaString(new Date(time)),
  });
  const vouchers = made.flatMap((stop): Voucher[] => {
    if (stop.worth === 0) return [];
    const value = round((sold * stop.worth) / whole, 2);
    const items = SHARES.map((_, index) => {
      const ItemID = BEST_SELLERS[chance(stop.place + 3 * index, BEST_SELLERS.length)]!;
      // Not everybody buys enough of it.
      const ProID = chance(stop.place, 5) < 3 ? promotionWith(ItemID) : undefined;
      return { ItemID, ProID };
    });
    const voucher = (type: Voucher['type'], part: number, ofTax = TAX): Voucher => {
      const worth = round(value * part, 2);
      const parts = type === VOUCHER.receipt ? [] : spread(worth);
      return {
        ...at(stop),
        type,
        value: worth,
        total: round(value * part * (1 + ofTax), 2),
        lines: parts.map((line, index) => ({ ...items[index]!, value: line })),
      };
    };
    return [
      voucher(VOUCHER.invoice, 1),
      ...(chance(stop.place, 5) === 0
        ? [voucher(VOUCHER.return, OwnerID === staff.youssef.OwnerID ? 0.4 : 0.12)]
        : []),
      ...(chance(stop.place, 3) > 0 ? [voucher(VOUCHER.receipt, 1 + TAX, 0)] : []),
      ...(chance(stop.place, 9) === 4 ? [voucher(VOUCHER.order, 0.7)] : []),
    ];
  });
  const visits = made.map((stop) => {
    const left = new Date(stop.time + (6 + chance(stop.place, 10)) * MINUTE);
    return { ...at(stop), isPlanned: true, left: left <= now ? toTolkaString(left) : null };
  });
  return { planned, vouchers, visits };
}

/** From one day to another, both included. */
export const salesDays = (OwnerID: number, from: Date, to: Date, now: Date): SalesDay[] => {
  const found: SalesDay[] = [];
  for (let day = toToday(from); day <= to; day = addDays(day, 1)) found.push(salesDay(OwnerID, day, now));
  return found;
};
