/** The promotions that an item takes part in. */
import type { TemplateResult } from 'lit';
import { html } from 'lit';
import { toDMYString } from '../../base/dates.ts';
import type { Titlebar } from '../../core/screens/screen.ts';
import { list } from '../../kit/list.ts';
import { blank } from '../../kit/parts.ts';
import type { Line } from '../model/lines.ts';
import { promotionsOn } from '../voucher/promotions/known.ts';
import { VoucherPage } from '../voucher/VoucherPage.ts';
import type { OrderController } from './OrderController.ts';
import texts from './texts.ts';

/**
 * Makes pages.proDetails known to the type checker wherever the pages of a voucher are used.
 */
declare global {
  interface VoucherPages {
    proDetails: ProDetailsPage;
  }
}

export default class ProDetailsPage extends VoucherPage {
  /**
   * Only narrows the type. Without declare, a class field could be created here and hide the
   * screen that the base class has set.
   */
  declare readonly screen: OrderController;
  /**
   * Has to be set before the page is shown, because both the title and the list read it.
   */
  line!: Line;

  override titlebar(): Titlebar {
    return { title: texts.proDetails, subtitle: this.screen.lan(this.line, 'ItemName') };
  }

  /**
   * The full description appears only where there is one and it says something other than the
   * name. An item without promotions gets the blank text instead of rows.
   */
  view(): TemplateResult {
    const { screen } = this;
    return html`<div class="body">
      ${list({
        rows: promotionsOn(screen, this.line),
        row: (promotion) => {
          const name = screen.lan(promotion, 'ProDesc');
          const about = screen.lan(promotion, 'ProFullDesc');
          return html`<div class="row">
            <span class="name">${name}${about && about !== name ? html`<small>${about}</small>` : ''}</span>
            <span class="meta"><span>${this.text(texts.until)} ${toDMYString(promotion.ProActiveToDate ?? null)}</span></span>
          </div>`;
        },
        key: ({ ProID }) => ProID,
        blank: blank('gift', this.text(texts.noPromotions)),
      })}
    </div>`;
  }
}
