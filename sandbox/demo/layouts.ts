/** What the company prints, and how often. */
import { bfrdPrintLayout } from '../../src/data/tables/printing.ts';
import { bfrdSetting } from '../../src/data/tables/settings.ts';
import { rows, setting } from '../data.ts';
import { layouts } from '../papers/papers.ts';
import { demo } from './demo.ts';

/** What the tax authority reads in the code of a paper: who has sold, when, for how much, and the tax in it. */
const QR_CODE =
  '{1}{CompanyDescLan1}{2}{CompanyVatNumber}{3}{VoucherDate:yyyy-MM-ddTHH:mm:ss}{4}{VoucherNetValue}{5}{VoucherTotalTax}';
const AS_BYTES = 1;
const RIYALS = 2;

export default demo(() => [
  rows(bfrdPrintLayout, layouts),
  rows(bfrdSetting, [
    setting('OriginalPrintCount', 1),
    setting('CopyPrintCount', 2),
    setting('QRCodeFormat', QR_CODE),
    setting('QRCodeValue', AS_BYTES),
    setting('MoneyText', RIYALS),
  ]),
]);
