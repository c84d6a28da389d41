/*
 * Draws the points of one loyalty programme as lit templates, reading everything from the
 * controller and changing nothing in it. The main view shows the balance and some facts, then
 * places the results of `expiry` and `wayUp` in its template. Both give lit's `nothing` when they
 * have nothing to say, so that their block is left out. The sums come ready from the controller's
 * getters.
 */
import { html, nothing, type TemplateResult } from 'lit';
import { toDMYString } from '../../base/dates.ts';
import { pointText } from '../../core/product/loyaltyPoints.ts';
import { icon } from '../../kit/icon.ts';
import { num } from '../../kit/number.ts';
import { scale } from '../../kit/parts.ts';
import type { LoyaltyProgramPointController as Screen } from './LoyaltyProgramPointController.ts';
import texts from './texts.ts';

export function loyaltyProgramPointView(screen: Screen): TemplateResult {
  const { tier, tolka, utils } = screen;
  const { LoyaltyProgram: programme } = screen.config;
  // The colour comes from the customer's programme, but the name beside the icon comes from the
  // tier row. The controller looks that row up among the active tiers, so without a match neither
  // icon nor name is drawn.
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
        ${facts.map(([name, value]) => (value ? html`<div><dt>${screen.text(name)}</dt><dd>${value}</dd></div>` : nothing))}
      </dl>
      ${expiry(screen)}
    </div>
    ${wayUp(screen)}
  </div>`;
}

function wayUp(screen: Screen): TemplateResult | typeof nothing {
  const { nextTier, utils } = screen;
  if (!nextTier) return nothing;
  // A customer with 300 points below a tier from 400 has `remaining` 100 and `percent` 75.
  const { percent, reachBy, remaining, tier } = nextTier;
  const title = screen.text(
    texts.toGo,
    pointText(utils, remaining),
    screen.lan(tier, 'LoyaltyProgramTierDesc'),
  );
  // A tier without a threshold, or with 0, gets no line for it.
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

function expiry(screen: Screen): TemplateResult | typeof nothing {
  const { ExpiredPointQty, PointExpiryDate } = screen.config.LoyaltyProgram;
  const { PointExpiryDays: days, utils } = screen;
  // This check has to come first: without a date the controller reports 0 days, which would read
  // as expiring soon.
  if (!PointExpiryDate || ExpiredPointQty <= 0) return nothing;
  // With -1 day the points have expired, from 0 to 30 they expire soon, and from 31 on the plain
  // text stands. Points that have expired keep the warning colour too, as a negative number is
  // also within `SOON`.
  const text = days < 0 ? texts.haveExpired : days <= SOON ? texts.expireSoon : texts.expire;
  return html`<span class="state ${days <= SOON ? 'warn' : ''}">
    ${icon('due')}${screen.text(text, pointText(utils, ExpiredPointQty), toDMYString(PointExpiryDate), days)}
  </span>`;
}

/** In days: there is still a visit or two to spend them. */
const SOON = 30;
