/** Who asks to give goods back says why. */
import { messages } from '../../../../base/texts.ts';
import type { Check } from '../../asking.ts';
import type { Draft } from '../saveVoucher.ts';

messages({
  ReturnRequest: [
    'Why are the goods to come back?',
    'ما سبب إعادة البضاعة؟',
    'Pourquoi les marchandises doivent-elles revenir ?',
  ],
});

const isReasoned: Check<Draft> = ({ approvals, stamp, voucher }) =>
  voucher.kind.isReturnRequest && stamp.numbers.return && !approvals.hasReasons('ReturnRequest')
    ? {
        message: 'ReturnRequest',
        fetch: async () => (await approvals.askReasons('ReturnRequest')) !== undefined,
      }
    : undefined;
export default isReasoned;
