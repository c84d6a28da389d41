/** The company hears what has become of the quotation that it had. */
import { tellWhy } from '../../../data/outcomes.ts';
import { tellFate } from '../quotations/companyQuotations.ts';
import type { Follow } from '../save.ts';

const tellCompany: Follow = async ({ app, voucher }) => {
  const quotation = voucher.quotation?.quotation;
  if (!quotation?.isOnline) return;
  const stays = voucher.header.savePriceQuotation;
  const told = await tellFate(app, stays ? 'SavePriceQuotation' : 'ConfirmPriceQuotation', quotation);
  if (!told.ok) await tellWhy(app.core, told);
};
export default tellCompany;
