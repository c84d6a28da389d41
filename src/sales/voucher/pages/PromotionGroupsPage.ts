/** Promotions of which the voucher gets one: the salesman sees them with their pictures, and says which. */
import { html, type TemplateResult } from 'lit';
import { messages, texts } from '../../../base/translations.ts';
import type { Titlebar } from '../../../core/screens/screen.ts';
import { PictureOf } from '../../../core/utils/recordPictures.ts';
import { icon } from '../../../kit/icon.ts';
import { type KeyTap, label } from '../../../kit/label.ts';
import { pick } from '../../../kit/parts.ts';
import { picture } from '../../../kit/picture.ts';
import type { EarnedPromotion } from '../../promotions/engine/EarnedPromotion.ts';
import { giftView } from '../promotions/PromotionPage.ts';
import { type GroupChoice, keepPicks } from '../promotions/promotionPicks.ts';
import { VoucherPage } from '../VoucherPage.ts';
import { goOn } from '../wayToSummary.ts';

declare global {
  interface VoucherPages {
    promotionGroups: PromotionGroupsPage;
  }
}

// Registered under the key that onPromotionGroupLabelTap hands to showMessage; {0} becomes the
// name of the group still without a choice.
messages({
  SelectOnePromotion: [
    'Choose one of these: {0}',
    'اختر واحدًا من هذه العروض: {0}',
    'Choisissez une de ces promotions : {0}',
  ],
});
const names = texts({
  promotionGroup: ['Choose a promotion', 'اختر عرضًا', 'Choisir une promotion'],
  detailsOf: ['{0}: details', '{0}: التفاصيل', '{0} : détails'],
  next: ['Next', 'التالي', 'Suivant'],
});

/**
 * showPromotionGroup brings the choices in, taps on the rows write picked into them, and Next
 * hands them to the voucher once no group is left open. The same list is drawn, searched and
 * saved, so picked has no second copy to keep in step.
 */
export default class PromotionGroupsPage extends VoucherPage {
  groupDetailsData: GroupChoice[] = [];

  titlebar(): Titlebar {
    return { title: names.promotionGroup };
  }

  /**
   * Only the array is copied. The choices in it are the caller's own objects, so a pick made on
   * this page is seen there too, even before Next.
   */
  async showPromotionGroup(choices: readonly GroupChoice[]): Promise<void> {
    this.groupDetailsData = [...choices];
    await this.screen.lead('promotionGroups');
  }

  /** The keys end with the id of their promotion. */
  onPromotionsGroupListItemTap = async ({ key }: KeyTap): Promise<void> => {
    // 'Radio_17' becomes 'Radio' and '17'. The id stays a text here, which is why ProID is turned
    // into one for the comparison. A key without an underscore leaves id undefined and finds no
    // group.
    const [what, id] = key.split('_');
    // One label covers all the groups, so the group has to be found from the promotion. If several
    // held the same id, the first would be taken.
    const group = this.groupDetailsData.find(({ promotionDetails }) =>
      promotionDetails.some(({ proData }) => String(proData.ProID) === id),
    );
    if (!group) return;
    // A new pick replaces the former one, so a group never has two. Nothing here takes a pick back
    // to undefined.
    if (what === 'Radio') group.picked = Number(id);
    if (what === 'promotionDetails') {
      // Only the promotions of this group go along, so swiping through the details does not lead
      // into another group.
      this.screen.pages.promotionDetails.showPromotionGroupDetails(group.promotionDetails, Number(id));
    }
  };

  onPromotionGroupLabelTap = async (): Promise<void> => {
    const { core, voucher } = this.screen;
    // Compared with undefined and not just tested, so an id of 0 would count as a pick. If several
    // groups are open, the message names the last of them.
    const open = this.groupDetailsData.findLast(({ picked }) => picked === undefined);
    if (open) return core.showMessage('SelectOnePromotion', [this.screen.lan(open.group, 'GroupDesc')]);
    // Reached only when each group has its pick. The picks must be with the voucher before goOn
    // leaves this page.
    keepPicks(voucher, this.groupDetailsData);
    // He may have come back to choose another one.
    voucher.earn(undefined);
    await goOn(this.screen);
  };

  view(): TemplateResult {
    return html`
      <div class="body" ${label({ tap: this.onPromotionsGroupListItemTap })}>
        ${this.groupDetailsData.map((choice) => this.#group(choice))}
      </div>
      <footer class="foot" ${label({ tap: this.onPromotionGroupLabelTap })}>
        <div class="acts"><button class="btn main" key="Next">${this.text(names.next)}</button></div>
      </footer>`;
  }

  /**
   * While nothing is picked, picked is undefined and equals no ProID, so no row of the group is
   * marked.
   */
  #group({ group, picked, promotionDetails }: GroupChoice): TemplateResult {
    const name = this.screen.lan(group, 'GroupDesc');
    return html`<div role="radiogroup" aria-label=${name}>
      <h2 class="head">${name}</h2>
      ${promotionDetails.map((promotion) => this.#promotion(promotion, promotion.proData.ProID === picked))}
    </div>`;
  }

  #promotion(promotion: EarnedPromotion, isPicked: boolean): TemplateResult {
    const { screen } = this;
    const { proData } = promotion;
    const name = screen.lan(proData, 'ProDesc');
    const image = screen.utils.getImageURL(proData, 'PromotionThumbnail', PictureOf.promotion, proData.ProID);
    // Choosing and looking are two buttons side by side, so that opening the details does not pick
    // the promotion. Both keys are taken apart at the underscore by onPromotionsGroupListItemTap
    // and have to keep that form.
    return html`<div class="branch" style="--depth: 0">
      <button class="row ${isPicked ? 'on' : ''}" role="radio" aria-checked=${isPicked} key=${`Radio_${proData.ProID}`}>
        <img class="lead photo" alt="" ${picture(image)} />${icon('gift', 'lead')}
        <span class="name">${name}</span>
        ${pick(isPicked)}
        <span class="meta">${giftView(screen, promotion)}</span>
      </button>
      <button class="tool" key=${`promotionDetails_${proData.ProID}`} aria-label=${this.text(names.detailsOf, name)}>
        ${icon('info')}
      </button>
    </div>`;
  }
}
