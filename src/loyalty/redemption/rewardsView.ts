/** Draws the rewards that technicians wait for, and below them what can be done with the marked one. */
import { html, nothing, type TemplateResult } from 'lit';
import { notedPayouts } from '../../core/product/notedPayouts.ts';
import { icon } from '../../kit/icon.ts';
import { label } from '../../kit/label.ts';
import { list } from '../../kit/list.ts';
import { code, num } from '../../kit/number.ts';
import { blank, cells, offlineStrip } from '../../kit/parts.ts';
import type { Standing } from './Rewards.ts';
import type { RewardsController as Screen } from './RewardsController.ts';
import type { ToldRequest } from './readRequests.ts';
import texts from './texts.ts';

/**
 * The buttons carry no handlers, just a `key`: a tap on one goes to the `label` of the element
 * around it, here `onRedeemRefreshLabelTap`. Rows of the list have their own handler, which serves
 * the tap and the lead icon alike.
 */
export function rewardsView(screen: Screen): TemplateResult {
  const { rewards } = screen;
  // Payouts at whichever customer count here, while `readRequests` narrows the same list to one. A
  // single payout noted elsewhere is enough to turn the offline button from `refresh` into `sync`.
  const hasNoted = notedPayouts(screen.core).length > 0;
  return html`<div class="body" ${label({ tap: screen.onRedeemRefreshLabelTap })}>
      ${
        rewards.isOffline
          ? offlineStrip(
              screen.text(texts.offline),
              screen.text(texts.offlineHint),
              // What is noted is asked for again by itself. A synchronisation brings a new sign-in, where that is missing.
              html`<button class="btn" key=${hasNoted ? 'sync' : 'refresh'}>${screen.text(hasNoted ? texts.synchronise : texts.again)}</button>`,
            )
          : nothing
      }
      <div class="pack">
        ${cells([
          [screen.text(texts.cashBox), screen.utils.money(rewards.cash)],
          [screen.text(texts.gifts), num(rewards.gifts)],
        ])}
      </div>
      ${list({
        rows: rewards.requests,
        key: ({ RequestID }) => RequestID,
        row: (request: ToldRequest, index) => row(screen, request, rewards.requests[index - 1]),
        tap: screen.onRedemptiontListItemTap,
        lead: screen.onRedemptiontListItemTap,
        blank: blank('award', screen.text(texts.none), screen.text(texts.noneHint)),
      })}
    </div>
    ${foot(screen, screen.reward)}`;
}

/** Each technician has a head, which names the customer where he works elsewhere. */
function row(screen: Screen, request: ToldRequest, before: ToldRequest | undefined): TemplateResult {
  const { rewards } = screen;
  // Looks at the row before and no further, so requests of one technician have to stand together:
  // A, A, B gives two heads, but A, B, A would give three. The first row has none before it and
  // gets its head that way.
  const isNew = before?.SystemUserID !== request.SystemUserID;
  const elsewhere = screen.isHere(request) ? '' : rewards.customerOf(request);
  const standing = rewards.standingOf(request);
  const isOver = standing === 'redeemed' || standing === 'rejected';
  // Compares the objects, not their RequestID: `screen.reward` has to be the very object that
  // stands in `rewards.requests`, and an equal copy would not be marked.
  const isMarked = request === screen.reward;
  // A redeemed giveaway is shown as `given`, so that a gift reads "Handed over" and money "Paid".
  // `nothing` takes `aria-current` off the rows that are not marked.
  return html`${
    isNew
      ? html`<h2 class="head"><bdi>${rewards.technicianOf(request)}</bdi>${elsewhere ? html` · <bdi>${elsewhere}</bdi>` : nothing}</h2>`
      : nothing
  }
    <button class="row ${isMarked ? 'on' : ''} ${isOver ? 'past' : ''}" key="request" aria-current=${isMarked || nothing}>
      ${icon(request.IsGiveaway ? 'gift' : 'cash', 'lead')}
      <span class="name">${rewards.nameOf(request)}</span>
      <span class="meta"><span>${code(request.RequestNumber)} · ${screen.timeOf(request)}</span>${state(screen, standing === 'redeemed' && request.IsGiveaway ? 'given' : standing)}</span>
    </button>`;
}

function state(screen: Screen, standing: Standing | 'given'): TemplateResult | typeof nothing {
  // Has to come before the lookup below, as `texts` has no entry for `open`.
  if (standing === 'open') return nothing;
  // Names the standings without a clock. One that is added later gets the clock and the warning
  // colour unless it is listed here too.
  const isOwn = !['ofAnother', 'redeemed', 'given', 'rejected'].includes(standing);
  return html`<span class="state ${isOwn ? 'warn' : ''}">${isOwn ? icon('clock') : nothing}${screen.text(texts[standing])}</span>`;
}

function foot(screen: Screen, request: ToldRequest | undefined): TemplateResult | typeof nothing {
  if (!request) return nothing;
  const standing = screen.rewards.standingOf(request);
  const key = (name: string, text: string, isMain = false) =>
    html`<button class="btn ${isMain ? 'main' : ''}" key=${name}>${text}</button>`;
  // The footer stands beside the body, not in it, so it needs a label of its own for its taps to
  // arrive.
  const drawn = (content: TemplateResult) =>
    html`<footer class="foot" ${label({ tap: screen.onRedeemRefreshLabelTap })}>${content}</footer>`;
  if (standing === 'redeemed')
    return screen.rewards.isPaidHere(request)
      ? drawn(html`<div class="acts">${key('print', screen.text(texts.print))}</div>`)
      : nothing;
  if (standing === 'unnumbered')
    return drawn(html`<p class="rest">${icon('sync')}${screen.text(texts.needsNumber)}</p>
      <div class="acts">${key('sync', screen.text(texts.synchronise), true)}</div>`);
  if (standing === 'nowhere')
    return drawn(html`<p class="rest">${icon('help')}${screen.text(texts.isNowhere)}</p>
      <div class="acts">${key('abort', screen.text(texts.takeBack))}</div>`);
  // Both wait for the technician himself, so taking back is all that is offered. It has the same
  // key `abort` as for a request that is nowhere.
  if (standing === 'paid' || standing === 'unheard')
    return drawn(html`<p class="rest">${icon('mobile')}${screen.text(texts.confirmsIt, screen.rewards.technicianOf(request))}</p>
      <div class="acts">${key('abort', screen.text(texts.takeBack))}</div>`);
  // What is left over, such as `back`, `ofAnother` and `rejected`, has no footer: there is nothing
  // to do about it here.
  if (standing !== 'open') return nothing;
  // Stands before the buttons, so without `mayPay` rejecting is not offered either, whatever
  // `mayReject` says.
  if (!screen.mayPay) return drawn(html`<p class="rest">${icon('store')}${screen.text(texts.onlyThere)}</p>`);
  return drawn(html`<div class="acts">
    ${screen.mayReject ? key('reject', screen.text(texts.reject)) : nothing}
    <button class="btn main" key="pay">
      <span>${screen.text(request.IsGiveaway ? texts.give : texts.pay)}<small>${screen.rewards.nameOf(request)}</small></span>
    </button>
  </div>`);
}
