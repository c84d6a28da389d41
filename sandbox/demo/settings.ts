/**
 * How the company wants the app to behave. A code that is not listed keeps the app's own default. Settings of one subject
 * stand with its other rows, in a file of their own.
 */
import { bfrdCurrency, bfrdHoliday, bfrdSetting, bfrdSystemColor } from '../../src/data/tables/settings.ts';
import { inLan, rows, setting } from '../data.ts';
import type { Days } from './days.ts';
import { demo } from './demo.ts';
import { COUNTER_ACCOUNT } from './owners.ts';

const time = (code: string, of: string) => setting(code, `1900-01-01T${of}:00`, 'time');

/** Typed in when a journey starts and ends. */
export const journeyCodes = { start: '1234', end: '4321' };

const settings = [
  // Money, units and numbers
  setting('BaseCurrencyID', 1),
  setting('MoneyRound', 2),
  setting('UnitSeparator', '/'),
  setting('EnforceMinUnitPolicy', 0),
  setting('VouSerialLength', 5),
  setting('CashCreditSerialMode', 0),
  setting('VanStockValClass', 1),

  // The working week
  setting('WeekEnd1', 'Friday'),
  setting('WeekEnd2', 'Saturday'),
  setting('CanWorkInWeekEnds', 1),
  setting('CanWorkInHolyDays', 1),
  time('StartWorkingTime', '06:00'),
  time('EndWorkingTime', '22:00'),

  // The journey and the visits
  setting('ScreenAfterStartJourneyControl', 1),
  setting('MerchandiserJourneyPlanMode', 1),
  setting('DefaultSortingInJourneyPlanAndRouteScreens', 2),
  setting('ReadVanBarcodeMode', 2),
  setting('SpeedMeterCheckMode', 2),
  setting('MaxSpeedMeterReading', 300),
  setting('StartJourneyManual', journeyCodes.start),
  setting('EndJourneyManual', journeyCodes.end),
  setting('CustomerBarcodePrefix', 'C'),
  setting('GpsErrorMargin', 300),
  setting('CustomerSessionMode', 1),
  setting('AllowCreditCollectionThroughCollectionPlan', 4),
  setting('LocationComprehensiveMarketSurveyFillingFrequency', 1),
  setting('NumberOfTargetCustomersPerDay', 14),
  setting('CoverageAndProductivityFormula', 1),
  setting('HHEndOfDayPolicy', 0),

  // The counter: so many days long goods come back with their receipt, then with an approval
  setting('ReturnFromInvoiceValidDays', 14),

  // The device
  setting('MobileSynchMechanism', 2),
  setting('KeepVoucherOnMobileForDays', 7),
  setting('ChangePasswordMode', 1),
  setting('AllowChangePrinter', 1),
  setting('EnableKeyboardBarcode', 1),
  setting('ControlPictureResolution', 1),
  setting('NumberOfItemSerialsInMobileScreens', 20),
  setting('PreFieldCheckMode', 1),
];

/** Days ahead of today. */
const HOLIDAYS = [9, 40] as const;
/** As the days since 1970 fall, which began on a Thursday. */
const WEEKEND = [1, 2];

/** Nobody works on that day, so many ahead of today or back. */
export const isOff = (days: Days, day: number): boolean =>
  HOLIDAYS.some((holiday) => holiday === day) || WEEKEND.includes(days.count(day) % 7);

export default demo(({ days }) => [
  rows(bfrdSetting, [...settings, setting('POSCustomerID', COUNTER_ACCOUNT)]),
  rows(bfrdHoliday, [
    {
      HolidayDate: days.at(HOLIDAYS[0]),
      ...inLan('HolidayDesc', ['Founding day', 'يوم التأسيس', 'Fête de la fondation']),
    },
    {
      HolidayDate: days.at(HOLIDAYS[1]),
      ...inLan('HolidayDesc', ['Stocktaking day', 'يوم الجرد', "Jour d'inventaire"]),
    },
  ]),
  rows(bfrdCurrency, [
    {
      CurrencyID: 1,
      ...inLan('CurrencyName', ['Saudi riyal', 'ريال سعودي', 'Riyal saoudien']),
      CurrencySymbol: 'SAR',
      CurrencyLastConvRate: 1,
    },
    {
      CurrencyID: 2,
      ...inLan('CurrencyName', ['US dollar', 'دولار أمريكي', 'Dollar américain']),
      CurrencySymbol: 'USD',
      // So much of it is one riyal.
      CurrencyLastConvRate: 1 / 3.75,
      MaximumAllowedIncrease: 0.005,
      MaximumAllowedDecrease: 0.005,
    },
    {
      CurrencyID: 3,
      ...inLan('CurrencyName', ['UAE dirham', 'درهم إماراتي', 'Dirham des Émirats']),
      CurrencySymbol: 'AED',
      CurrencyLastConvRate: 1 / 1.02,
      MaximumAllowedIncrease: 0.02,
      MaximumAllowedDecrease: 0.02,
    },
  ]),
  rows(bfrdSystemColor, [{ ColorID: 1, ColorValue: '#0f766e' }]),
]);
