/** What the visited customer collects, and the way to collect more. */
import { html, nothing } from 'lit';
import { readObject } from '../../../base/encodings.ts';
import { JourneyLevel } from '../../../core/menu/menuEntries.ts';
import {
  type CustomerProgramme,
  getCustomerProgrammes,
  getOpenProgrammes,
  pointText,
} from '../../../core/product/loyaltyPoints.ts';
import { toInt } from '../../../core/utils/numbers.ts';
import { SmartKpiNumber } from '../../../data/tables/dashboard.ts';
import { icon } from '../../../kit/icon.ts';
import { num } from '../../../kit/number.ts';
import { expiringPoints } from '../../../ui/figures/expiringPoints.ts';
import { isShown } from '../../indicators.ts';
import texts from '../../texts.ts';
import { homeBlock } from '../HomeBlock.ts';

/** The value of `AllowCustomerLoyaltyRegistration` with which no customer joins a programme here. */
const NO_REGISTRATION = 2;

/**
 * What `read` hands to `view` and to the keys. It exists only where there is a programme to show
 * or one to join.
 */
interface Loyalty {
  /** The programmes that he is in, and whether there are more to join. */
  own: readonly CustomerProgramme[];
  mayJoin: boolean;
  /** Of his points, where they are not whole. */
  decimals: number | undefined;
}

/**
 * His own programmes and those still open to him are found separately, and either is enough for
 * the block to appear. A customer with no programme may see the button to join alone, and one who
 * may not join sees only his points.
 */
export default homeBlock<Loyalty>({
  name: 'loyalty',
  apps: ['Tolka', 'TolkaPlus', 'KyMerchandising', 'KySupervisor'],
  levels: [JourneyLevel.Customer],
  async read(home, tx) {
    const { app, level, tolka, visited } = home;
    if (!visited) return undefined;
    const { CustomerID } = visited;
    const now = home.now();
    // The indicator governs the points alone. Where it is hidden, `own` stays empty, but the
    // customer can still be offered a programme.
    const seesPoints = isShown(app, SmartKpiNumber.LoyaltyPoints, level);
    const own = seesPoints ? await getCustomerProgrammes(tx, CustomerID, now) : [];
    // The fallback is the very value that forbids joining, so that a customer without this setting
    // is offered nothing.
    const registration = tolka.getCustomerSetting(
      'AllowCustomerLoyaltyRegistration',
      CustomerID,
      NO_REGISTRATION,
    );
    const open = registration === NO_REGISTRATION ? [] : await getOpenProgrammes(tx, CustomerID, now);
    if (own.length === 0 && open.length === 0) return undefined;
    const params = readObject(tolka.getSmartKpiDetails(SmartKpiNumber.LoyaltyPoints)?.ParamJson);
    // Compared with undefined and not merely tested, because 0 is a real choice: whole points.
    // Where the indicator names no digits, `pointText` gets undefined.
    const decimals = params.NumberOfFractionDigits;
    return {
      own,
      mayJoin: open.length > 0,
      decimals: decimals === undefined ? undefined : toInt(String(decimals)),
    };
  },
  // The id makes each key unique: programme 7 has the button `LoyaltyProgram_7`. Points about to
  // expire get a line only above 0.
  view: (home, { decimals, mayJoin, own }) => html`<section>
    ${own.map(
      (programme) => html`<button class="row" key=${`LoyaltyProgram_${programme.LoyaltyProgramID}`}>
        ${icon('award', 'lead')}
        <span class="name">${home.lan(programme, 'LoyaltyProgramDesc')}</span>
        <span class="end">${num(pointText(home.utils, programme.PointQty, decimals), home.text('pointUnit', programme.PointQty))}</span>
        ${programme.ExpiredPointQty > 0 ? html`<span class="meta">${expiringPoints(home, programme)}</span>` : nothing}
      </button>`,
    )}
    ${
      mayJoin
        ? html`<button class="row" key="RegistCustomer">
            ${icon('plus', 'lead')}<span class="name">${home.text(texts.join)}</span>
          </button>`
        : nothing
    }
  </section>`,
  keys: {
    RegistCustomer: ({ core }) => core.addPanel('sales-loyaltyregistration'),
    // One handler for the buttons of all his programmes. It builds the key of each again and
    // compares it whole, so `LoyaltyProgram_7` cannot open programme 71. The panel gets the entire
    // record, not the id.
    LoyaltyProgram({ core }, { own }, { key }) {
      const LoyaltyProgram = own.find((one) => key === `LoyaltyProgram_${one.LoyaltyProgramID}`);
      return LoyaltyProgram && core.addPanel('sales-loyaltyprogrampoint', { LoyaltyProgram });
    },
  },
});
