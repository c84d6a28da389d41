/** The promotions of a group one by one, as the company describes them. A swipe leads to the next one. */
import { html, nothing, type TemplateResult } from 'lit';
import { texts } from '../../../base/translations.ts';
import type { Titlebar } from '../../../core/screens/screen.ts';
import { PictureOf } from '../../../core/utils/recordPictures.ts';
import { icon } from '../../../kit/icon.ts';
import { type KeyTap, label } from '../../../kit/label.ts';
import { code } from '../../../kit/number.ts';
import { picture } from '../../../kit/picture.ts';
import type { EarnedPromotion } from '../../promotions/engine/EarnedPromotion.ts';
import { giftView } from '../promotions/PromotionPage.ts';
import { VoucherPage } from '../VoucherPage.ts';

declare global {
  interface VoucherPages {
    promotionDetails: PromotionDetailsPage;
  }
}

const names = texts({
  title: ['Promotion', 'العرض', 'Promotion'],
  picture: ['Look at the picture', 'عرض الصورة', "Voir l'image"],
  previous: ['Previous promotion', 'العرض السابق', 'Promotion précédente'],
  next: ['Next promotion', 'العرض التالي', 'Promotion suivante'],
});

/**
 * The page holds a list and a place in it, and everything drawn comes from the promotion at that
 * place. showPromotionGroupDetails has to set both before the page is drawn; from then on the
 * buttons and the swipe only move the place, through #step.
 */
export default class PromotionDetailsPage extends VoucherPage {
  /**
   * The caller's own array, not a copy; it is only read here.
   */
  promotionStore: readonly EarnedPromotion[] = [];
  /**
   * Counted from 0, while the footer shows it from 1.
   */
  #place = 0;

  /**
   * Needs a list that is not empty and a place inside it. On the empty list that the page starts
   * with, reading this throws.
   */
  get selectedRecord(): EarnedPromotion['proData'] {
    return this.promotionStore[this.#place]!.proData;
  }

  titlebar(): Titlebar {
    return { title: names.title };
  }

  /**
   * The id must belong to one of the promotions: otherwise findIndex gives -1, and there is no
   * record to draw. PromotionGroupsPage keeps to this by passing the very group in which it found
   * the id. The list and the place are set before show, because the view reads them at once.
   */
  showPromotionGroupDetails(promotions: readonly EarnedPromotion[], id: number): void {
    this.promotionStore = promotions;
    this.#place = promotions.findIndex(({ proData }) => proData.ProID === id);
    this.screen.show('promotionDetails');
  }

  /**
   * Stops at both ends instead of going round. With three promotions and the place at 2, a step
   * forward gives 3, which is cut back to 2. The disabled buttons cannot ask for such a step, but
   * a swipe can.
   */
  #step(by: 1 | -1): void {
    const { length } = this.promotionStore;
    this.#place = Math.min(Math.max(this.#place + by, 0), length - 1);
  }

  /**
   * Serves the body and the footer alike, so the key decides: the arrows move the place, the
   * picture opens in full, and other taps do nothing.
   */
  onPromotionsGroupDetailsTap = async ({ key }: KeyTap): Promise<void> => {
    if (key === 'previous' || key === 'next') this.#step(key === 'next' ? 1 : -1);
    if (key !== 'PromotionThumbnail') return;
    await this.screen.core.addPanelModal('core-fullimage', {
      RecordData: this.selectedRecord,
      fieldName: 'PromotionThumbnail',
      mediaType: PictureOf.promotion,
      mediaId: this.selectedRecord.ProID,
    });
  };

  view(): TemplateResult {
    const { promotionStore, screen } = this;
    const { ProID } = this.selectedRecord;
    const name = screen.lan(this.selectedRecord, 'ProDesc');
    const about = screen.lan(this.selectedRecord, 'ProFullDesc');
    const image = screen.utils.getImageURL(
      this.selectedRecord,
      'PromotionThumbnail',
      PictureOf.promotion,
      ProID,
    );
    const { length } = promotionStore;
    // The key does three jobs: it is what the tap handler compares, the name of the icon, and the
    // entry in names. A new key has to exist in all three.
    const step = (key: 'previous' | 'next', isLast: boolean) =>
      html`<button class="btn" key=${key} aria-label=${this.text(names[key])} ?disabled=${isLast}>${icon(key)}</button>`;
    // Attached to both the body and the footer, so a swipe counts on either of them.
    const on = label({
      tap: this.onPromotionsGroupDetailsTap,
      turn: (by) => this.#step(by),
    });
    // The long description is left out when it is empty or only repeats the title.
    return html`
      <div class="body" ${on}>
        <ul class="photos"><li>
          <button key="PromotionThumbnail" aria-label=${this.text(names.picture)}><img class="photo" alt="" ${picture(image)} />${icon('gift')}</button>
        </li></ul>
        <article class="pack">
        <h2 class="title">${name}</h2>
        ${about && about !== name ? html`<p>${about}</p>` : nothing}
        <p>${giftView(screen, promotionStore[this.#place]!)}</p>
        </article>
      </div>
      <footer class="foot" ${on}><div class="acts">
        <div class="figure"><span>${code(`${this.#place + 1} / ${length}`)}</span></div>
        ${step('previous', this.#place === 0)}${step('next', this.#place === length - 1)}
      </div></footer>`;
  }
}
