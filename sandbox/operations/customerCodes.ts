/** Codes that are sent to the phones of customers, and of visitors whom a promoter talks to. Here each of them is 1234. */
import type { VisitorSurveyRow } from '../../src/data/tables/promoterActivity.ts';
import { operations } from '../operation.ts';
import { PHONE_CODE } from './terminals.ts';

export default operations(({ records }) => {
  const sent = new Set<string>();
  /** What is known of a visitor by his number, from the surveys that have arrived. */
  async function visitor(mobile: string, activity = '') {
    const surveys = (await records).rows('bfruPromoterActivitySurvey') as unknown as VisitorSurveyRow[];
    const earlier = surveys.filter(
      ({ PromoterActivityID, VisitorMobile }) =>
        VisitorMobile === mobile && String(PromoterActivityID) === activity,
    );
    return {
      data: earlier.slice(0, 1).map(({ VisitorName }) => ({ VisitorName })),
      data1: [{ ExecutionCount: earlier.length }],
    };
  }
  return {
    OtpRequest: async ({ mobilenumber, promoteractivityid, username = '' }) => {
      const number = mobilenumber ?? username;
      sent.add(number);
      return {
        success: number !== '',
        messageCode: 'emptyCustomerMobileNumber',
        ...(mobilenumber && (await visitor(mobilenumber, promoteractivityid))),
      };
    },
    OtpRequestVerification: async ({ password, username = '' }) => ({
      success: sent.has(username) && password === PHONE_CODE,
      messageCode: 'InvalidData',
    }),
  };
});
