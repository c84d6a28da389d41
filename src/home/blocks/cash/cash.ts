/** The money that the salesman carries. */
import { html } from 'lit';
import { texts } from '../../../base/translations.ts';
import { JourneyLevel } from '../../../core/menu/menuEntries.ts';
import { sql } from '../../../data/sql.ts';
import { icon } from '../../../kit/icon.ts';
import { homeBlock, SALES } from '../HomeBlock.ts';

const { inHand } = texts({ inHand: ['Cash in hand', 'النقد بحوزتك', 'Argent en main'] });

/** Any payment, also one that is neither cash nor a cheque. */
const HOLDS = sql<{ IsTrue: 0 | 1 }>`
  SELECT EXISTS (SELECT 1 FROM bfrdCashSettlementVouchers WHERE TotalPaymentValue <> 0) AS IsTrue`;

export default homeBlock<{ value: number }>({
  name: 'cash',
  apps: SALES,
  levels: Object.values(JourneyLevel),
  async read({ level, tolka }, tx) {
    // A cashier is always with his customer. Others have no use for it there.
    if (level === JourneyLevel.Customer && !tolka.isOwnerType(tolka.POS)) return undefined;
    const holds = await tx.getRecord(HOLDS);
    return holds?.IsTrue ? { value: await tolka.getCurrentCashSettlement(tx) } : undefined;
  },
  view: (home, { value }) => html`<button class="row" key="CashInHand">
    ${icon('cash', 'lead')}<span class="name">${home.text(inHand)}</span><b class="end">${home.utils.money(value)}</b>
  </button>`,
  keys: { CashInHand: ({ tolka }) => tolka.showCashInHandDetails() },
});
