/** How full the shelves of the visited shop are: today once they were checked, and after the last visit. */
import { html, nothing } from 'lit';
import { texts } from '../../../base/translations.ts';
import { JourneyLevel } from '../../../core/menu/menuEntries.ts';
import { readCounters } from '../../../core/product/dayCounters.ts';
import { type Filling, fillingOf } from '../../../core/product/shelfFilling.ts';
import { num } from '../../../kit/number.ts';
import { scale } from '../../../kit/parts.ts';
import { homeBlock } from '../HomeBlock.ts';

/**
 * In `places` the first value is the number of all places, because it decides the plural, and the
 * second is the filled ones. 27 of 39 is therefore passed as 39, 27.
 */
const words = texts({
  filled: ['Shelves filled', 'امتلاء الرفوف', 'Rayons remplis'],
  filledLast: [
    'Shelves filled at the last visit',
    'امتلاء الرفوف في آخر زيارة',
    'Rayons remplis à la dernière visite',
  ],
  places: [
    '{1} of {0|# place|# places}',
    '{1} من {0|مكان واحد|مكانين|# أماكن|# مكانًا|# مكان}',
    '{1} sur {0|# place|# places}',
  ],
  last: ['Last visit {0} %', 'آخر زيارة {0} %', 'Dernière visite {0} %'],
  notYet: ['Not checked today', 'لم تُفحص اليوم', "Pas contrôlés aujourd'hui"],
});

/**
 * At least one of the two is there whenever `read` returns this, and `view` relies on it.
 */
interface Shelves {
  today: Filling | undefined;
  last: Filling | undefined;
}

export default homeBlock<Shelves>({
  name: 'shelves',
  apps: ['KyMerchandising'],
  levels: [JourneyLevel.Customer],
  // Reads four counters of the visited shop in the transaction it is given, and makes two fillings
  // of them, each from the filled places and all places.
  async read({ visited }, tx) {
    if (!visited) return undefined;
    const counters = await readCounters(
      tx,
      [
        'FilledQtyTodayCount',
        'FilledQtyTodayAllCount',
        'FilledQtyLastVisitCount',
        'FilledQtyLastVisitAllCount',
      ],
      visited.CustomerID,
    );
    const today = fillingOf(counters.FilledQtyTodayCount, counters.FilledQtyTodayAllCount);
    const last = fillingOf(counters.FilledQtyLastVisitCount, counters.FilledQtyLastVisitAllCount);
    // With neither filling there is nothing to show. One is enough, so a shop on its first check
    // and one not yet checked today both appear.
    return today || last ? { today, last } : undefined;
  },
  view(home, { last, today }) {
    // Today's filling goes before that of the last visit. The `!` holds because `read` gives
    // undefined when both are missing.
    const { filled, percent, places } = (today ?? last)!;
    const name = home.text(today ? words.filled : words.filledLast);
    // With both fillings the last one stands beside today's and is marked on the scale. With
    // today's alone the place stays empty, and with the last alone it says that today's check is
    // still open.
    const beside = today ? last && home.text(words.last, last.percent) : home.text(words.notYet);
    return html`<section class="pack">
      <div class="figure hero"><span>${name}</span>${num(percent, '%')}</div>
      <div>
        ${scale(name, percent, today && last ? { mark: last.percent } : {})}
        <div class="sum quiet"><span>${home.text(words.places, places, filled)}</span>${beside ? html`<span>${beside}</span>` : nothing}</div>
      </div>
    </section>`;
  },
});
