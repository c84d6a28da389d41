/** How the company wants the app to behave. A code that is not listed keeps the app's own default. */
import { bfrdCurrency, bfrdHoliday, bfrdSetting, bfrdSystemColor } from '../../src/data/tables/settings.ts';
import { inLan, rows } from '../data.ts';
import { demo } from './demo.ts';

const int = (SettingCode: string, value: number) => ({ SettingCode, Value: String(value), ValueType: 'int' });
const text = (SettingCode: string, Value: string) => ({ SettingCode, Value, ValueType: 'text' });
const time = (SettingCode: string, of: string) => ({
  SettingCode,
  Value: `1900-01-01T${of}:00`,
  ValueType: 'time',
});

/** Typed in when a journey starts and ends. */
export const journeyCodes = { start: '1234', end: '4321' };

const settings = [
  // Money, units and numbers
  int('BaseCurrencyID', 1),
  int('MoneyRound', 2),
  text('UnitSeparator', '/'),
  int('EnforceMinUnitPolicy', 0),
  int('VouSerialLength', 5),
  int('CashCreditSerialMode', 0),
  int('VanStockValClass', 1),

  // The working week
  text('WeekEnd1', 'Friday'),
  text('WeekEnd2', 'Saturday'),
  int('CanWorkInWeekEnds', 1),
  int('CanWorkInHolyDays', 1),
  time('StartWorkingTime', '06:00'),
  time('EndWorkingTime', '22:00'),

  // The journey and the visits
  int('ScreenAfterStartJourneyControl', 1),
  int('MerchandiserJourneyPlanMode', 1),
  int('DefaultSortingInJourneyPlanAndRouteScreens', 2),
  int('ReadVanBarcodeMode', 2),
  int('SpeedMeterCheckMode', 2),
  int('MaxSpeedMeterReading', 300),
  text('StartJourneyManual', journeyCodes.start),
  text('EndJourneyManual', journeyCodes.end),
  text('CustomerBarcodePrefix', 'C'),
  int('GpsErrorMargin', 300),
  int('CustomerSessionMode', 1),
  int('LocationComprehensiveMarketSurveyFillingFrequency', 1),
  int('NumberOfTargetCustomersPerDay', 14),
  int('CoverageAndProductivityFormula', 1),
  int('HHEndOfDayPolicy', 0),

  // The device
  int('MobileSynchMechanism', 2),
  int('KeepVoucherOnMobileForDays', 7),
  int('ChangePasswordMode', 1),
  int('EnableKeyboardBarcode', 1),
  int('ControlPictureResolution', 1),
  int('PreFieldCheckMode', 1),
];

/** The company's own shop, where the cashier sells to whoever comes in. */
const COUNTER_CUSTOMER = 160;

export default demo(({ days }) => [
  rows(bfrdSetting, [...settings, int('POSCustomerID', COUNTER_CUSTOMER)]),
  rows(bfrdHoliday, [
    {
      HolidayDate: days.at(9),
      ...inLan('HolidayDesc', ['Founding day', 'يوم التأسيس', 'Fête de la fondation']),
    },
    {
      HolidayDate: days.at(40),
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
      CurrencyLastConvRate: 3.75,
    },
  ]),
  rows(bfrdSystemColor, [{ ColorID: 1, ColorValue: '#0f766e' }]),
]);
