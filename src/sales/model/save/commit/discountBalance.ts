/** Another invoice may have taken of the customer's discount balance meanwhile. This one has taken its part by now. */
import { discountBalance } from '../../../../core/product/discountBalance.ts';
import { takenOfBalance } from '../../entries/discountCeilings.ts';
import type { CommitStep } from '../draft.ts';

const keepToBalance: CommitStep = async (tx, save, { app, voucher }) => {
  const taken = takenOfBalance(voucher);
  if (taken === 0) return;
  const left = await discountBalance(app, tx, voucher.terms.CustomerID);
  if (left < 0) save.refuse('exceedDiscountBalance', app.utils.moneyText(Math.max(0, left + taken)));
};
export default keepToBalance;
