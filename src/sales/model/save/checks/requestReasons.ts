/** Who asks to give goods back says why. */
import { messages } from '../../../../base/translations.ts';
import type { Check } from '../../../../ui/asking/agree.ts';
import type { Draft } from '../saveVoucher.ts';

// Objects to a return request that has a return number until the approvals hold reasons for it,
// and offers a `fetch` that asks for them.
messages({
  ReturnRequest: [
    'The customer wants to give goods back',
    'يريد العميل إعادة بضاعة',
    'Le client veut rendre des marchandises',
  ],
});

const isReasoned: Check<Draft> = ({ approvals, stamp, voucher }) =>
  voucher.kind.isReturnRequest && stamp.numbers.return && !approvals.hasReasons('ReturnRequest')
    ? {
        message: 'ReturnRequest',
        // Comes out false when `askReasons` gives undefined, so the objection is not settled
        // without an answer.
        fetch: async () => (await approvals.askReasons('ReturnRequest')) !== undefined,
      }
    : undefined;
export default isReasoned;
