/** Outside a visit nothing else sends a request for stock soon, and somebody waits for it. */
import type { Follow } from '../save.ts';

const send: Follow = async ({ config, core, sync, voucher }) => {
  const isOutside = config.isOffSite === 1 || config.isOffSiteFlag === 1;
  if (!voucher.kind.isCustomerStockRequest || !isOutside) return undefined;
  const ended = await sync.fullUpload();
  return () =>
    ended.ok ? core.showMessage('finishUpload') : sync.explain(ended, { name: 'customerStockRequest' });
};
export default send;
