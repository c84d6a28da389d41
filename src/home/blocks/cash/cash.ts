/** The money that somebody carries: who sells, and merchandisers, under the name that the company gives it. */
import { html, nothing } from 'lit';
import { readObject } from '../../../base/encodings.ts';
import { texts } from '../../../base/translations.ts';
import { JourneyLevel } from '../../../core/menu/menuEntries.ts';
import { asMoney, sql } from '../../../data/sql.ts';
import { SmartKpiNumber } from '../../../data/tables/dashboard.ts';
import { icon } from '../../../kit/icon.ts';
import type { HomeController } from '../../HomeController.ts';
import { type HomeBlock, homeBlock, SALES } from '../HomeBlock.ts';

const words = texts({
  inHand: ['Cash in hand', 'النقد بحوزتك', 'Argent en main'],
  cheques: ['{0} of it in cheques', 'منه {0} بشيكات', 'dont {0} en chèques'],
});

/** Any payment, also one that is neither cash nor a cheque. */
const HOLDS = sql<{ IsTrue: 0 | 1 }>`
  SELECT EXISTS (SELECT 1 FROM bfrdCashSettlementVouchers WHERE ${asMoney('TotalPaymentValue')} <> 0) AS IsTrue`;

const CHEQUES = sql<{
  value: number;
}>`SELECT total(TotalChecksValue) AS value FROM bfrdRemainingCashSettlement`;

/** The company may call it by a name of its own. */
function nameOf(home: HomeController, kpi: number | undefined): string {
  const params = readObject(kpi === undefined ? undefined : home.tolka.getSmartKpiDetails(kpi)?.ParamJson);
  const names = [1, 2, 3, 4].map((lan) => [`NameLan${lan}`, params[`LabelDescription${lan}`]]);
  return home.lan(Object.fromEntries(names), 'Name') || home.text(words.inHand);
}

const cashBlock = (block: Pick<HomeBlock, 'apps' | 'kpi' | 'name'>) =>
  homeBlock<{ value: number; cheques: number }>({
    ...block,
    levels: Object.values(JourneyLevel),
    async read({ level, tolka }, tx) {
      // A cashier is always with his customer. Others have no use for it there.
      if (level === JourneyLevel.Customer && !tolka.isOwnerType(tolka.POS)) return undefined;
      const holds = await tx.getRecord(HOLDS);
      if (!holds?.IsTrue) return undefined;
      const value = await tolka.getCurrentCashSettlement(tx);
      return { value, cheques: (await tx.getRecord(CHEQUES))!.value };
    },
    // Its details tell of each kind for itself: without this, the cash there would seem to lack something.
    view: (home, { cheques, value }) => html`<button class="row" key="CashInHand">
      ${icon('cash', 'lead')}<span class="name">${nameOf(home, block.kpi)}</span><b class="end">${home.utils.money(value)}</b>
      ${cheques > 0 ? html`<span class="meta">${home.text(words.cheques, home.utils.moneyText(cheques))}</span>` : nothing}
    </button>`,
    keys: { CashInHand: ({ tolka }) => tolka.showCashInHandDetails() },
  });

export const cash = cashBlock({ name: 'cash', apps: SALES });
export const merchCash = cashBlock({
  name: 'merchCash',
  apps: ['KyMerchandising'],
  kpi: SmartKpiNumber.MerchCashOnHand,
});
