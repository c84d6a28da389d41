/** Codes that are sent to the phones of customers. Here each of them is 1234. */
import { operations } from '../operation.ts';
import { PHONE_CODE } from './terminals.ts';

export default operations(() => {
  const sent = new Set<string>();
  return {
    OtpRequest: async ({ username = '' }) => {
      sent.add(username);
      return { success: username !== '', messageCode: 'emptyCustomerMobileNumber' };
    },
    OtpRequestVerification: async ({ password, username = '' }) => ({
      success: sent.has(username) && password === PHONE_CODE,
      messageCode: 'InvalidData',
    }),
  };
});
