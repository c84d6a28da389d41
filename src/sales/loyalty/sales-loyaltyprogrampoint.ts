/** The points of the visited customer in one loyalty programme, and how far he is from its next tier. */
import { html, nothing, type TemplateResult } from 'lit';
import { toDMYString } from '../../base/dates.ts';
import {
  type CustomerProgramme,
  getCustomerProgrammes,
  pointText,
  tierPeriodEnd,
} from '../../core/product/loyaltyPoints.ts';
import { ScreenController } from '../../core/screens/ScreenController.ts';
import { screen } from '../../core/screens/screen.ts';
import { sql } from '../../data/sql.ts';
import type { LoyaltyProgramTier } from '../../data/tables/loyaltyProgrammes.ts';
import { icon } from '../../kit/icon.ts';
import { num } from '../../kit/number.ts';
import { fact, scale } from '../../kit/parts.ts';
import { expiringPoints } from '../../ui/figures/expiringPoints.ts';
import texts from './texts.ts';

declare global {
  interface Screens {
    'sales-loyaltyprogrampoint': LoyaltyProgramPointController;
  }
}

const TIERS = sql<LoyaltyProgramTier, [programme: number]>`
  SELECT * FROM bfrdLoyaltyProgramTier WHERE LoyaltyProgramID = ? AND LoyaltyProgramTierIsActive = 1
  ORDER BY LoyaltyProgramTierPointFrom`;

interface LoyaltyProgramPointConfig {
  LoyaltyProgram: CustomerProgramme;
}

export class LoyaltyProgramPointController extends ScreenController<LoyaltyProgramPointConfig> {
  loyaltyProgramTiers: readonly LoyaltyProgramTier[] = [];

  async initPanel({ LoyaltyProgram }: LoyaltyProgramPointConfig): Promise<void> {
    const { LoyaltyProgramID } = LoyaltyProgram;
    this.loyaltyProgramTiers = await this.core.busy('LoadingItem', () =>
      this.data.transaction((tx) => tx.getData(TIERS, LoyaltyProgramID)),
    );
    this.changeLanguage();
  }

  /** He may have earned or spent some since. */
  async onPanelChange(): Promise<void> {
    const { config, core, data } = this;
    const visited = core.getIntSetting('VisitCustomerID', 0);
    const programmes = await data.transaction((tx) => getCustomerProgrammes(tx, visited, this.now()));
    const { LoyaltyProgramID } = config.LoyaltyProgram;
    const LoyaltyProgram = programmes.find((one) => one.LoyaltyProgramID === LoyaltyProgramID);
    if (LoyaltyProgram) this.config = { ...config, LoyaltyProgram };
  }

  changeLanguage(): void {
    const subtitle = this.lan(this.config.LoyaltyProgram, 'LoyaltyProgramDesc');
    this.titlebar = { ...this.definition.titlebar, subtitle };
  }

  get tier(): LoyaltyProgramTier | undefined {
    const { LoyaltyProgramTierID } = this.config.LoyaltyProgram;
    return this.loyaltyProgramTiers.find((one) => one.LoyaltyProgramTierID === LoyaltyProgramTierID);
  }

  /** The tier that he can reach next. There is none at the top, and none once the time to reach it is over. */
  get nextTier() {
    const { LoyaltyProgram } = this.config;
    const { LoyaltyProgramTierID, PointQty } = LoyaltyProgram;
    const tier = this.loyaltyProgramTiers.find(
      (one) =>
        one.LoyaltyProgramTierPointFrom > PointQty && one.LoyaltyProgramTierID !== LoyaltyProgramTierID,
    );
    const reachBy = tierPeriodEnd(LoyaltyProgram, this.now());
    if (!tier || !reachBy) return undefined;
    const { LoyaltyProgramTierPointFrom: from } = tier;
    return { tier, reachBy, remaining: from - PointQty, percent: (PointQty / from) * 100 };
  }
}

function loyaltyProgramPointView(screen: LoyaltyProgramPointController): TemplateResult {
  const { tier, tolka, utils } = screen;
  const { LoyaltyProgram: programme } = screen.config;
  const color = tolka.getHexColor(programme.LoyaltyProgramTierColor);
  const facts = [
    [texts.worth, utils.money(programme.PointValue)],
    [texts.thisPeriod, num(pointText(utils, programme.AccumulatedPointQty))],
    [texts.lastCollected, toDMYString(programme.LastPointCollection)],
    [texts.lastSpent, toDMYString(programme.LastPointRedemption)],
  ] as const;
  return html`<div class="body blocks">
    <div class="pack">
      <div class="figure hero">
        <span class="state">${
          tier
            ? html`<span style=${`color: ${color}`}>${icon('award')}</span>${screen.lan(tier, 'LoyaltyProgramTierDesc')}`
            : nothing
        }</span>
        ${num(pointText(utils, programme.PointQty), screen.text('pointUnit', programme.PointQty))}
      </div>
      <dl class="facts">
        ${facts.map(([name, value]) => fact(screen.text(name), value))}
      </dl>
      ${expiringPoints(screen, programme)}
    </div>
    ${wayUp(screen)}
  </div>`;
}

function wayUp(screen: LoyaltyProgramPointController): TemplateResult | typeof nothing {
  const { nextTier, utils } = screen;
  if (!nextTier) return nothing;
  const { percent, reachBy, remaining, tier } = nextTier;
  const title = screen.text(
    texts.toGo,
    pointText(utils, remaining),
    screen.lan(tier, 'LoyaltyProgramTierDesc'),
  );
  const threshold = tier.LoyaltyProgramTierMinPointThresholdValue;
  return html`<div class="pack">
    <div><div class="sum"><b>${title}</b></div>${scale(title, percent)}</div>
    <p class="quiet">${screen.text(texts.reachBy, toDMYString(reachBy))}</p>
    ${
      threshold
        ? html`<dl class="facts"><div>
            <dt>${screen.text(texts.spendFrom)}</dt><dd>${num(pointText(utils, threshold), screen.text('pointUnit', threshold))}</dd>
          </div></dl>`
        : nothing
    }
  </div>`;
}

export default screen({
  type: 'loyaltyprogrampoint',
  controller: LoyaltyProgramPointController,
  view: loyaltyProgramPointView,
  titlebar: { title: texts.points },
});
