/** The customer's record, or a note about him, may hold back the work until a supervisor allows it. */
import { messages } from '../../../base/translations.ts';
import type { Check } from '../../../ui/asking/agree.ts';
import { HELD_BACK, type Restriction } from '../../model/customer/restrictions.ts';
import type { Part } from '../../model/kinds.ts';
import type { InvoiceController } from '../InvoiceController.ts';

messages({
  ALLOWSALES: [
    'Sales to this customer are blocked',
    'البيع لهذا العميل موقوف',
    'Les ventes à ce client sont bloquées',
  ],
  ALLOWRETURN: [
    'Returns from this customer are blocked',
    'المرتجعات من هذا العميل موقوفة',
    'Les retours de ce client sont bloqués',
  ],
  ALLOWORDER: [
    'Orders from this customer are blocked',
    'الطلبيات من هذا العميل موقوفة',
    'Les commandes de ce client sont bloquées',
  ],
  ALLOWDIST: [
    'Distribution to this customer is blocked',
    'التوزيع لهذا العميل موقوف',
    'La distribution à ce client est bloquée',
  ],
});

/**
 * Each part of a voucher pairs the restriction field that can block it with one key, which serves
 * both as the message shown and as the operation to approve.
 */
const operations: Readonly<Record<Part, [keyof Restriction, string]>> = {
  Invoice: ['RestrictionSales', 'ALLOWSALES'],
  Return: ['RestrictionReturns', 'ALLOWRETURN'],
  Order: ['RestrictionOrderTaking', 'ALLOWORDER'],
  Distribution: ['RestrictionDistribution', 'ALLOWDIST'],
};

const isAllowed =
  (part: Part): Check<InvoiceController> =>
  ({ voucher: { kind, terms } }) => {
    const [field, operation] = operations[part];
    // A delivered order can be blocked by either of two fields: for its Invoice part,
    // RestrictionSales or RestrictionOrderDelivery is enough.
    const fields = kind.isOrderDelivery ? [field, 'RestrictionOrderDelivery' as const] : [field];
    // One restriction with one matching field holds the part back. An empty list holds back
    // nothing.
    const isHeldBack = terms.restrictions.some((one) => fields.some((name) => one[name] === HELD_BACK));
    return kind.parts.includes(part) && isHeldBack ? { message: operation, approval: operation } : undefined;
  };

/**
 * Makes one check for each key of operations, so a voucher with both an Invoice and a Return part
 * can be stopped twice, each time with its own approval.
 */
export default (Object.keys(operations) as Part[]).map(isAllowed);
