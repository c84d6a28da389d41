/** E-invoices that the tax authority has rejected, in a visit those of its customer: they wait to be corrected. */
import { html } from 'lit';
import { texts } from '../../../base/translations.ts';
import { JourneyLevel } from '../../../core/menu/menuEntries.ts';
import { icon } from '../../../kit/icon.ts';
import { homeBlock, SALES } from '../HomeBlock.ts';

const words = texts({
  rejected: ['Rejected e-invoices', 'فواتير إلكترونية مرفوضة', 'Factures électroniques refusées'],
  correct: ['To be corrected', 'بانتظار التصحيح', 'À corriger'],
});

export default homeBlock<{ count: number }>({
  name: 'rejected',
  apps: SALES,
  levels: Object.values(JourneyLevel),
  async read({ app: { einvoice, sales }, visited }, tx) {
    // Home tells of new ones at its top, until somebody has heard why.
    if ((await einvoice.countUncleared(tx)).rejected > 0) return undefined;
    const { length: count } = await sales.getPendingZatcaRejectedVouchers(tx, visited?.CustomerID ?? 0);
    return count > 0 ? { count } : undefined;
  },
  view: (home, { count }) => html`<button class="row" key="rejected">
    ${icon('stop', 'lead')}<span class="name">${home.text(words.rejected)}</span><b class="end">${count}</b>
    <span class="meta"><span class="state warn">${icon('warn')}${home.text(words.correct)}</span></span>
  </button>`,
  keys: { rejected: ({ core }) => core.addPanel('sales-zatcarejectvoucher') },
});
