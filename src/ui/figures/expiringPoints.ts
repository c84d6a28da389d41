/** When the next points of a customer expire, so that he spends them before. */
import { html, nothing, type TemplateResult } from 'lit';
import { diffDays, toDMYString, toTolkaDate } from '../../base/dates.ts';
import { texts } from '../../base/translations.ts';
import { type CustomerProgramme, pointText } from '../../core/product/loyaltyPoints.ts';
import type { ScreenController } from '../../core/screens/ScreenController.ts';
import { icon } from '../../kit/icon.ts';

/**
 * A form is picked by the number before the bar, so points and days are counted separately. Only
 * `expireSoon` has a place for {2}, the days left.
 */
const words = texts({
  expire: [
    '{0|# point expires|# points expire} on {1}',
    'تنتهي صلاحية {0|نقطة واحدة|نقطتين|# نقاط|# نقطة} في {1}',
    '{0|# point expire|# points expirent} le {1}',
  ],
  expireSoon: [
    '{0|# point expires|# points expire} on {1}, in {2|# day|# days}',
    'تنتهي صلاحية {0|نقطة واحدة|نقطتين|# نقاط|# نقطة} في {1}، بعد {2|يوم واحد|يومين|# أيام|# يومًا|# يوم}',
    '{0|# point expire|# points expirent} le {1}, dans {2|# jour|# jours}',
  ],
  haveExpired: [
    '{0|# point|# points} expired on {1}',
    'انتهت صلاحية {0|نقطة واحدة|نقطتين|# نقاط|# نقطة} في {1}',
    '{0|# point a|# points ont} expiré le {1}',
  ],
});

/** So many days before, he is warned: there is still a visit or two to spend them. */
const SOON = 30;

export function expiringPoints(
  screen: ScreenController,
  { ExpiredPointQty, PointExpiryDate }: Pick<CustomerProgramme, 'ExpiredPointQty' | 'PointExpiryDate'>,
): TemplateResult | typeof nothing {
  const date = toTolkaDate(PointExpiryDate);
  // Without a date or with no points above 0 there is nothing to tell, and the caller can place
  // the result in a template as it is.
  if (!date || ExpiredPointQty <= 0) return nothing;
  const days = diffDays(date, screen.now());
  // Past dates are tested first, because a negative number is also within `SOON`. With -1 the
  // points have expired, 0 to 30 names the days left, and from 31 on the date stands alone.
  const text = days < 0 ? words.haveExpired : days <= SOON ? words.expireSoon : words.expire;
  // The warning colour also covers points that have already expired, as -5 is below 30 too.
  return html`<span class="state ${days <= SOON ? 'warn' : ''}">
    ${icon('due')}${screen.text(text, pointText(screen.utils, ExpiredPointQty), toDMYString(date), days)}
  </span>`;
}
