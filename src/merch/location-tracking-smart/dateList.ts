/** Lets a quantity be made up of its dates, where the tracking counts by them. */
import { addDays, toToday, toTolkaDate, toTolkaString } from '../../base/dates.ts';
import type { EntryList } from '../../ui/unit-quantity/UnitQuantityConfig.ts';
import type { DateList, TrackedItem } from '../tracking/Tracking.ts';
import type { LocationTrackingSmartController as Screen } from './LocationTrackingSmartController.ts';
import texts from './texts.ts';

/** So many days ahead goods are nearly too old. */
const SOON = 30;

/**
 * Builds the handlers once and files them under the quantity that `list` stands for. `lineOf` gets
 * from a row of the caller to the tracked item, so rows of another kind can use it too.
 */
export function dateList<Row>(
  screen: Screen,
  list: DateList,
  lineOf: (row: Row) => TrackedItem,
): EntryList<Row> {
  const handlers = {
    dates: { date2: texts.expires },
    canRemove: true,
    add: async (row: Row, { date1, date2 }: { date1: string; date2: string }) => {
      const { core, tracking } = screen;
      // Both dates take the same way into strings, since they are compared as text below.
      const [first, day] = [date1, date2].map((one) => toTolkaString(toToday(toTolkaDate(one)!))) as [
        string,
        string,
      ];
      if (!tracking.addDate(lineOf(row), list, day)) return screen.refuse('SelectedDateExists');
      // The limit itself is outside: a date 29 days ahead brings the message, one 30 days ahead
      // does not. The date is already added by then, so the message informs and does not prevent.
      const soon = toTolkaString(addDays(toToday(core.getDate()), SOON));
      if (day < soon && day > first) await core.showMessage('UpcomingDate');
      else if (day < soon && day === first) await core.showMessage('TodayDate');
      return true;
    },
    confirm: (row: Row, index: number, value: number) => {
      // A negative value is passed on as undefined, while 0 stays a real quantity.
      screen.tracking.setDate(lineOf(row), list, index, value < 0 ? undefined : value);
      return true;
    },
  };
  return list === 'trackingItemBeforeQty'
    ? { feature: 'tracking', BeforeQty: handlers }
    : { feature: 'tracking', StoreQty: handlers };
}
