/** What her team sells in promotions: of all its sales, then each promotion with a page of its own. */
import { html, nothing, type TemplateResult } from 'lit';
import { unpackedText } from '../../base/encodings.ts';
import { type Text, texts } from '../../base/translations.ts';
import type { TeamQuestion } from '../../core/product/askTeam.ts';
import { type PromotionsActivity, promotionsActivity } from '../../core/product/teamFigures.ts';
import { screen } from '../../core/screens/screen.ts';
import { cutDecimals } from '../../core/utils/numbers.ts';
import { PictureOf } from '../../core/utils/recordPictures.ts';
import { asRows } from '../../data/sync/asRows.ts';
import { decimal, inLanguages, int, type Row, type Table } from '../../data/tables/table.ts';
import { icon } from '../../kit/icon.ts';
import { blank, fact, scale } from '../../kit/parts.ts';
import { picture } from '../../kit/picture.ts';
import { rate } from '../../ui/figures/rate.ts';
import { DashboardController } from './DashboardController.ts';
import { dashboard, figureRows, periodText } from './dashboardView.ts';

/**
 * Each entry is in English, Arabic and French, in that order. The buyers text lists its forms by
 * count, two in English and French but five in Arabic, with # standing for the number.
 */
const words = texts({
  title: ['Promotions', 'العروض', 'Promotions'],
  promotion: ['Promotion', 'العرض', 'Promotion'],
  sold: ['Sold in promotions', 'المبيعات ضمن العروض', 'Vendu en promotion'],
  soldInIt: ['Sold in this promotion', 'مبيعات هذا العرض', 'Vendu avec cette promotion'],
  share: ['Of all sales', 'من كل المبيعات', 'De toutes les ventes'],
  of: ['of', 'من', 'sur'],
  notSold: ['Nothing sold', 'لم يُبع شيء', 'Rien vendu'],
  route: ['Customers to visit', 'العملاء المقرر زيارتهم', 'Clients à visiter'],
  visited: ['Visited', 'تمت زيارتهم', 'Visités'],
  promoted: ['With a promotion', 'استفادوا من عرض', 'Avec une promotion'],
  buyers: [
    '{0|1 customer|# customers}',
    '{0|عميل واحد|عميلان|# عملاء|# عميلًا|# عميل}',
    '{0|1 client|# clients}',
  ],
  customers: ['Customers', 'العملاء', 'Clients'],
  ofVisited: ['Of visited customers', 'من العملاء الذين تمت زيارتهم', 'Des clients visités'],
  over: ['This promotion is over', 'انتهى هذا العرض', 'Cette promotion est terminée'],
  picture: ['Look at the picture', 'عرض الصورة', "Voir l'image"],
});

/**
 * The columns read from each row of data1. ProFullDesc arrives packed and is only unpacked where
 * the promotion's own page is drawn.
 */
const sales = {
  ProID: int,
  ...inLanguages('ProDesc'),
  ...inLanguages('ProFullDesc'),
  TodayPromotedCustomersCount: int,
  TodayPromotionsTotalSalesValue: decimal,
  PromotedCustomersPercentage: decimal,
  SoldPromotionsPercentage: decimal,
};
type PromotionSales = Row<Table<typeof sales>>;

interface TeamPromotions {
  total: PromotionsActivity;
  promotions: PromotionSales[];
}

/**
 * Asks just what promotionsActivity asks and replaces only the reading, so that one answer yields
 * both the team's totals and the list of promotions.
 */
const teamPromotions: TeamQuestion<TeamPromotions> = {
  ...promotionsActivity,
  read(answer) {
    const total = promotionsActivity.read(answer);
    // Greatest sales first. Sorting comes before the cutting, so with two decimals 10.999 still
    // stands above 10.991, though both are shown as 10.99.
    const promotions = asRows({ columns: sales }, answer.data1, ['ProID']).sort(
      (one, other) => other.TodayPromotionsTotalSalesValue - one.TodayPromotionsTotalSalesValue,
    );
    // The total may be missing here, but cut is only called behind the check below, so the
    // assertion holds. Percentages are cut to the same number of decimals as amounts.
    const cut = (value: number) => cutDecimals(value, total!.NumberOfFractionDigits);
    // Without a total the promotions are dropped too: amounts could not be written without its
    // number of decimals.
    return (
      total && {
        total,
        promotions: promotions.map((one) => ({
          ...one,
          TodayPromotionsTotalSalesValue: cut(one.TodayPromotionsTotalSalesValue),
          PromotedCustomersPercentage: cut(one.PromotedCustomersPercentage),
          SoldPromotionsPercentage: cut(one.SoldPromotionsPercentage),
        })),
      }
    );
  },
};

/**
 * A tap on a row leads through keys to showPromotion, which notes the id and opens the page. The
 * next drawing sees that page in promotionsView and reads the promotion through the getter.
 */
class PromotionsController extends DashboardController<TeamPromotions> {
  readonly question = teamPromotions;
  /**
   * Being set, it makes the filter chip name the days, and an empty list speak of these days
   * instead of having no figures yet.
   */
  override readonly days = 'period';
  /**
   * The id comes out of the row's key as text. It must become a number, since the getter compares
   * it to ProID with ===.
   */
  override readonly keys = { promotionDetails: (id: string) => this.showPromotion(Number(id)) };

  /** The one that is read. */
  get promotion(): PromotionSales | undefined {
    // Looked up in the current answer each time rather than stored, so after a new answer the open
    // page shows the new figures. It is undefined once that answer lacks the promotion.
    return this.told?.figures?.promotions.find(({ ProID }) => ProID === this.rowId);
  }

  showPromotion(ProID: number): void {
    // The page itself carries only its name; rowId is what tells which promotion it is about.
    this.rowId = ProID;
    this.openPage({ name: 'promotion', titlebar: { title: words.promotion } });
  }
}

type Screen = PromotionsController;

/**
 * The currency is added only when no unit is passed. An empty text is not undefined, so amount(5,
 * '') gives the bare number.
 */
const amountOf =
  ({ core, utils }: Screen, { NumberOfFractionDigits }: PromotionsActivity) =>
  (value: number, unit = core.getSetting('CurrencySymbol')) =>
    utils.number(value, NumberOfFractionDigits, unit);

function promotionsView(screen: Screen, { promotions, total }: TeamPromotions): TemplateResult {
  // List and single promotion share the same figures, so going from one to the other needs no new
  // question.
  if (screen.page?.name === 'promotion') return promotionView(screen, total);
  const amount = amountOf(screen, total);
  // One setting of the answer governs all that tells of buyers: two columns here, the count in the
  // second line, and the facts on the other views.
  const showsBuyers = total.ShowCustomerBasePromoContribution;
  // The team's figures give way while she searches. They are drawn apart, so figureRows gets no
  // total. Since opens is set, rows in a list never unfold and the columns after the first are not
  // seen there; the line from more carries share and buyers instead. A table has all columns but
  // not that line. Sales of exactly 0 read "Nothing sold".
  return html`${screen.searchText ? nothing : teamView(screen, total)}
    ${figureRows(screen, {
      rows: promotions,
      id: ({ ProID }) => ProID,
      named: 'ProDesc',
      pictures: PictureOf.promotion,
      opens: 'promotionDetails',
      columns: [
        { name: words.sold, cell: (one) => amount(one.TodayPromotionsTotalSalesValue, '') },
        { name: words.share, cell: (one) => rate(screen, one.SoldPromotionsPercentage) },
        {
          name: words.customers,
          cell: (one) => screen.utils.number(one.TodayPromotedCustomersCount, 0),
          isShown: showsBuyers,
        },
        {
          name: words.ofVisited,
          cell: (one) => rate(screen, one.PromotedCustomersPercentage),
          isShown: showsBuyers,
        },
      ],
      more({ SoldPromotionsPercentage, TodayPromotedCustomersCount, TodayPromotionsTotalSalesValue }) {
        if (TodayPromotionsTotalSalesValue === 0) return screen.text(words.notSold);
        return html`<span>${showsBuyers ? screen.text(words.buyers, TodayPromotedCustomersCount) : nothing}</span>
          <span>${rate(screen, SoldPromotionsPercentage)}</span>`;
      },
    })}`;
}

function teamView(screen: Screen, total: PromotionsActivity): TemplateResult {
  const amount = amountOf(screen, total);
  // Customers are counted whole, so without the decimals that amounts have.
  const count = (customers: number) => screen.utils.number(customers, 0);
  // Puts the percentage in small print beside the name and leaves the value to the count.
  const part = (name: Text, percent: number, value: unknown) =>
    fact(html`${screen.text(name)} <small>${rate(screen, percent)}</small>`, value);
  return html`<section class="pack">
    <div class="figure hero"><span>${screen.text(words.sold)}</span>${amount(total.TodayPromotionsTotalSales)}</div>
    ${shareOf(screen, total, total.SoldPromotionsPercentage)}
    <dl class="facts">
      ${fact(screen.text(words.route), count(total.AllCustomersCount))}
      ${part(words.visited, total.VisitedCustomersPercentage, count(total.VisitedCustomersCount))}
      ${
        total.ShowCustomerBasePromoContribution
          ? part(words.promoted, total.PromotedCustomersPercentage, count(total.PromotedCustomersCount))
          : nothing
      }
    </dl>
  </section>`;
}

/** How much of all that was sold. */
const shareOf = (screen: Screen, total: PromotionsActivity, percent: number) => html`<div>
  ${scale(screen.text(words.share), percent)}
  <div class="sum quiet"><span>${rate(screen, percent)}</span><span>${screen.text(words.of)} ${amountOf(screen, total)(total.TodayTotalSales)}</span></div>
</div>`;

/** What the company has written about it, for whoever explains it to a salesman, and how it does. */
function promotionView(screen: Screen, total: PromotionsActivity): TemplateResult {
  const { promotion, utils } = screen;
  // Figures exist whenever this is drawn, so a missing promotion means that the answer at hand
  // does not list it, for instance after other days were chosen.
  if (!promotion) return blank('gift', screen.text(words.over));
  const name = screen.lan(promotion, 'ProDesc');
  // Unpacked before it is compared with the name below: where both are equal the text is left out,
  // as it would only repeat the title. Otherwise each line becomes a paragraph.
  const about = unpackedText(screen.lan(promotion, 'ProFullDesc'));
  const image = utils.getImageURL(promotion, 'PromotionThumbnail', PictureOf.promotion, promotion.ProID);
  // The key is built like that of the small pictures in the rows: Picture, the kind of pictures,
  // then the id.
  return html`<ul class="photos"><li>
      <button key=${`Picture_${PictureOf.promotion}_${promotion.ProID}`} aria-label=${screen.text(words.picture)}><img class="photo" alt="" ${picture(image)} />${icon('gift')}</button>
    </li></ul>
    <article class="pack">
      <h2 class="title">${name}</h2>
      ${about === name ? nothing : about.split('\n').map((line) => html`<p>${line}</p>`)}
      <div class="figure hero"><span>${screen.text(words.soldInIt)} · ${periodText(screen)}</span>${amountOf(screen, total)(promotion.TodayPromotionsTotalSalesValue)}</div>
      ${shareOf(screen, total, promotion.SoldPromotionsPercentage)}
      ${
        total.ShowCustomerBasePromoContribution
          ? html`<dl class="facts">
              ${fact(screen.text(words.customers), utils.number(promotion.TodayPromotedCustomersCount, 0))}
              ${fact(screen.text(words.ofVisited), rate(screen, promotion.PromotedCustomersPercentage))}
            </dl>`
          : nothing
      }
    </article>`;
}

/**
 * Types only: it ties the screen's full name to its controller wherever Screens is used, and
 * nothing of it remains at run time.
 */
declare global {
  interface Screens {
    'supervisor-promotionactivitydetails': PromotionsController;
  }
}

export default screen({
  type: 'promotionactivitydetails',
  controller: PromotionsController,
  // dashboard deals with waiting, a failed request and an empty answer, and calls promotionsView
  // only once there are figures. That is why the views above never check for a missing total.
  view: (screen) => dashboard(screen, (promotions) => promotionsView(screen, promotions)),
  titlebar: { title: words.title, option2: 'titlebarSearch' },
});
