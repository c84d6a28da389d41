/** What a merchandiser can do in a shop besides the entries of her menu, and whether the share of the shelves is due. */
import { html, nothing } from 'lit';
import { type Text, texts } from '../../../base/translations.ts';
import { JourneyLevel } from '../../../core/menu/menuEntries.ts';
import { isDue, visitTime } from '../../../core/product/dueWork.ts';
import type { Customer } from '../../../data/tables/customers.ts';
import { type IconName, icon } from '../../../kit/icon.ts';
import type { HomeController } from '../../HomeController.ts';
import { homeBlock } from '../HomeBlock.ts';

/**
 * The keys are also those of `WORK` and of the buttons, so a text added here without its entry
 * there does not compile.
 */
const words = texts({
  LocationCheckup: ['Check shelves', 'فحص الرفوف', 'Contrôle des rayons'],
  SOS: ['Share of shelf', 'الحصة من الرفوف', 'Part de linéaire'],
  SelfAssesment: ['Rate my work', 'التقييم الذاتي', 'Auto-évaluation'],
  PricingCheck: ['Price check', 'فحص الأسعار', 'Relevé de prix'],
  Survey: ['Survey', 'استبيان', 'Enquête'],
  Distribution: ['Goods in the shop', 'البضاعة في المتجر', 'Produits en magasin'],
  ActivityPlan: ['Promotion plan', 'خطة الترويج', 'Plan de promotion'],
});

/** By the values of `ShareOfShelfFrequencyRestriction`. */
const DUE: Readonly<Record<number, Text>> = texts({
  2: ['due in this visit', 'مستحقة في هذه الزيارة', 'à faire à cette visite'],
  3: ['due today', 'مستحقة اليوم', "à faire aujourd'hui"],
  4: ['due this week', 'مستحقة هذا الأسبوع', 'à faire cette semaine'],
  5: ['due this month', 'مستحقة هذا الشهر', 'à faire ce mois-ci'],
  6: ['due this quarter', 'مستحقة هذا الربع', 'à faire ce trimestre'],
  7: ['due this year', 'مستحقة هذه السنة', 'à faire cette année'],
});

/**
 * `opens` may carry parameters within the panel's name. The same string is compared with the menu
 * and opened, so it must be written the way the menu has it.
 */
interface Work {
  picture: IconName;
  opens: string;
  /** Another entry of the menu that does the same. */
  like?: string;
}

/**
 * The order here is the order of the rows in the shop.
 */
const WORK: Readonly<Record<keyof typeof words, Work>> = {
  LocationCheckup: {
    picture: 'shelf',
    opens: 'merch-locationtrackingsmart',
    like: 'merch-locationtracking',
  },
  SOS: { picture: 'chart', opens: 'merch-locationshelfsharing' },
  Distribution: { picture: 'box', opens: "sales-invoice.{featureCode:'D'}", like: 'merch-distribution' },
  PricingCheck: { picture: 'price', opens: 'merch-pricing' },
  Survey: { picture: 'message', opens: 'merch-marketsurvey' },
  SelfAssesment: { picture: 'award', opens: "merch-marketsurvey.{featureCode:'SA'}" },
  ActivityPlan: { picture: 'calendar', opens: 'merch-promoteractivity' },
};
/**
 * Both the rows and their handlers are made from this list, so each row that is drawn has a
 * handler. `Object.keys` gives plain strings, hence the cast.
 */
const keys = Object.keys(WORK) as (keyof typeof WORK)[];

/** What the menu offers has its place there. */
const isMissing = ({ menu }: HomeController, key: keyof typeof WORK): boolean => {
  // Either entry is enough to drop the row: `Distribution` goes when the menu offers the invoice
  // with its feature code or `merch-distribution`.
  const { like, opens } = WORK[key];
  return !menu.offers(opens) && !(like && menu.offers(like));
};

/** In which time the shares are to be measured, where that was not done yet. */
function dueShares({ app, tolka }: HomeController, customer: Customer): Text | undefined {
  // The setting is asked for by customer, so two shops can differ in how often their shares are
  // due.
  const frequency = tolka.getCustomerSetting('ShareOfShelfFrequencyRestriction', customer.CustomerID, 1);
  const isOpen = isDue('frequency', frequency, customer.LastShareOfShelf, visitTime(app, customer));
  // A frequency without a text in `DUE` gives undefined, and so shows no note even when the work
  // is open. An open 4 gives 'due this week'.
  return isOpen ? DUE[frequency] : undefined;
}

/**
 * Draws a row for each work that the menu lacks, and beside the share of shelf either that it is
 * due or when it was last measured.
 */
export default homeBlock<{ customer: Customer }>({
  name: 'shopwork',
  apps: ['KyMerchandising'],
  levels: [JourneyLevel.Customer],
  // Without a visit this gives a falsy value in place of a customer, so `view` can count on having
  // one.
  read: ({ visited }) => visited && { customer: visited },
  view(home, { customer }) {
    // Being due outranks the last date: an old measurement is not shown while a new one is owed.
    // If it is neither due nor ever measured, the row stands alone.
    const due = dueShares(home, customer);
    const last = customer.LastShareOfShelf;
    const shares = due
      ? html`<span class="state warn">${icon('due')}${home.text(due)}</span>`
      : last && home.utils.dayText(last);
    // The menu is asked at each drawing. The key is the same string that finds the icon, the text
    // and the handler.
    return html`<section>${keys
      .filter((key) => isMissing(home, key))
      .map(
        (key) => html`<button class="row" key=${key}>
          ${icon(WORK[key].picture, 'lead')}<span class="name">${home.text(words[key])}</span>
          ${key === 'SOS' && shares ? html`<span class="end">${shares}</span>` : nothing}
        </button>`,
      )}</section>`;
  },
  keys: Object.fromEntries(
    keys.map((key) => [key, ({ core }: HomeController) => core.addPanel(WORK[key].opens)]),
  ),
});
