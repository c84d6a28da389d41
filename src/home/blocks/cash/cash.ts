/** The money that somebody carries: who sells, and merchandisers, under the name that the company gives it. */
import { html } from 'lit';
import { readObject } from '../../../base/encodings.ts';
import { texts } from '../../../base/translations.ts';
import { JourneyLevel } from '../../../core/menu/menuEntries.ts';
import { sql } from '../../../data/sql.ts';
import { SmartKpiNumber } from '../../../data/tables/dashboard.ts';
import { icon } from '../../../kit/icon.ts';
import type { HomeController } from '../../HomeController.ts';
import { type HomeBlock, homeBlock, SALES } from '../HomeBlock.ts';

const { inHand } = texts({ inHand: ['Cash in hand', 'النقد بحوزتك', 'Argent en main'] });

/** Any payment, also one that is neither cash nor a cheque. */
const HOLDS = sql<{ IsTrue: 0 | 1 }>`
  SELECT EXISTS (SELECT 1 FROM bfrdCashSettlementVouchers WHERE TotalPaymentValue <> 0) AS IsTrue`;

/** The company may call it by a name of its own. */
function nameOf(home: HomeController, kpi: number | undefined): string {
  const params = readObject(kpi === undefined ? undefined : home.tolka.getSmartKpiDetails(kpi)?.ParamJson);
  const names = [1, 2, 3, 4].map((lan) => [`NameLan${lan}`, params[`LabelDescription${lan}`]]);
  return home.lan(Object.fromEntries(names), 'Name') || home.text(inHand);
}

const cashBlock = (block: Pick<HomeBlock, 'apps' | 'kpi' | 'name'>) =>
  homeBlock<{ value: number }>({
    ...block,
    levels: Object.values(JourneyLevel),
    async read({ level, tolka }, tx) {
      // A cashier is always with his customer. Others have no use for it there.
      if (level === JourneyLevel.Customer && !tolka.isOwnerType(tolka.POS)) return undefined;
      const holds = await tx.getRecord(HOLDS);
      return holds?.IsTrue ? { value: await tolka.getCurrentCashSettlement(tx) } : undefined;
    },
    view: (home, { value }) => html`<button class="row" key="CashInHand">
      ${icon('cash', 'lead')}<span class="name">${nameOf(home, block.kpi)}</span><b class="end">${home.utils.money(value)}</b>
    </button>`,
    keys: { CashInHand: ({ tolka }) => tolka.showCashInHandDetails() },
  });

export const cash = cashBlock({ name: 'cash', apps: SALES });
export const merchCash = cashBlock({
  name: 'merchCash',
  apps: ['KyMerchandising'],
  kpi: SmartKpiNumber.MerchCashOnHand,
});
