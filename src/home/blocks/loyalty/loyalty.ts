/** What the visited customer collects, and the way to collect more. */
import { html, nothing } from 'lit';
import { JourneyLevel } from '../../../core/menu/menuEntries.ts';
import {
  type CustomerProgramme,
  getCustomerProgrammes,
  getOpenProgrammes,
  pointText,
} from '../../../core/product/loyaltyPoints.ts';
import { icon } from '../../../kit/icon.ts';
import { num } from '../../../kit/number.ts';
import texts from '../../texts.ts';
import { homeBlock } from '../HomeBlock.ts';

/** The value of `AllowCustomerLoyaltyRegistration` with which no customer joins a programme here. */
const NO_REGISTRATION = 2;

interface Loyalty {
  /** The programmes that he is in, and whether there are more to join. */
  own: readonly CustomerProgramme[];
  mayJoin: boolean;
}

export default homeBlock<Loyalty>({
  name: 'loyalty',
  apps: ['Tolka', 'TolkaPlus', 'KyMerchandising', 'KySupervisor'],
  levels: [JourneyLevel.Customer],
  async read(home, tx) {
    const { tolka, visited } = home;
    if (!visited) return undefined;
    const { CustomerID } = visited;
    const now = home.now();
    const own = await getCustomerProgrammes(tx, CustomerID, now);
    const registration = tolka.getCustomerSetting(
      'AllowCustomerLoyaltyRegistration',
      CustomerID,
      NO_REGISTRATION,
    );
    const open = registration === NO_REGISTRATION ? [] : await getOpenProgrammes(tx, CustomerID, now);
    return own.length > 0 || open.length > 0 ? { own, mayJoin: open.length > 0 } : undefined;
  },
  view: (home, { mayJoin, own }) => html`<section>
    ${own.map(
      (programme) => html`<button class="row" key=${`LoyaltyProgram_${programme.LoyaltyProgramID}`}>
        ${icon('award', 'lead')}
        <span class="name">${home.lan(programme, 'LoyaltyProgramDesc')}</span>
        <span class="end">${num(pointText(home.utils, programme.PointQty), home.text('pointUnit', programme.PointQty))}</span>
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
    LoyaltyProgram({ core }, { own }, { key }) {
      const LoyaltyProgram = own.find((one) => key === `LoyaltyProgram_${one.LoyaltyProgramID}`);
      return LoyaltyProgram && core.addPanel('sales-loyaltyprogrampoint', { LoyaltyProgram });
    },
  },
});
