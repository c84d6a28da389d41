/** A merchandiser's day: the shops of her route, how full their shelves are, and what she has done besides. */
import { html, nothing } from 'lit';
import { toDateTolkaString } from '../../../base/dates.ts';
import { texts } from '../../../base/translations.ts';
import { JourneyLevel } from '../../../core/menu/menuEntries.ts';
import { readCounters } from '../../../core/product/dayCounters.ts';
import { readShopVisits, routeRates, type Visits } from '../../../core/product/dayVisits.ts';
import { type Filling, fillingOf } from '../../../core/product/shelfFilling.ts';
import { sql } from '../../../data/sql.ts';
import { icon } from '../../../kit/icon.ts';
import { num } from '../../../kit/number.ts';
import { fact, scale } from '../../../kit/parts.ts';
import { duration } from '../../../ui/figures/duration.ts';
import { readWorkTimes, type WorkTimes } from '../../workTimes.ts';
import { homeBlock } from '../HomeBlock.ts';
import { readSelfAssessment } from './selfAssessment.ts';

const words = texts({
  planned: ['Shops to visit today', 'متاجر اليوم', 'Magasins à visiter'],
  visited: ['Shops visited', 'المتاجر المزارة', 'Magasins visités'],
  ofPlanned: ['of {0}', 'من {0}', 'sur {0}'],
  shelves: ['Shelves filled', 'امتلاء الرفوف', 'Rayons remplis'],
  productivity: ['Productivity', 'الإنتاجية', 'Productivité'],
  efficiency: ['Visit efficiency', 'كفاءة الزيارات', 'Efficacité'],
  assessment: ['My own rating', 'تقييمي الذاتي', 'Mon évaluation'],
  outside: ['Outside the route', 'خارج المسار', 'Hors tournée'],
  standby: ['For colleagues', 'نيابةً عن الزملاء', 'Pour des collègues'],
  photos: ['Photos', 'الصور', 'Photos'],
  takePhotos: ['Take photos', 'التقاط صور', 'Prendre des photos'],
  working: ['Time worked', 'وقت العمل', 'Temps de travail'],
  travelling: ['Between shops', 'بين المتاجر', 'Entre les magasins'],
});

interface Done {
  /** Visits to customers of colleagues. */
  standby: number;
  photos: number;
}

const DONE = sql<Done, [day: string, user: number]>`SELECT
  (SELECT COUNT(*) FROM bfruHHUserLog WHERE HHActionID = 13 AND HHLogCustomIntField1 = 3 AND HHLogDate LIKE ?1 || '%' AND HHUserID = ?2) AS standby,
  (SELECT COUNT(*) FROM bfruPicturesData WHERE PictureActionID = 8 AND PictureTakeTime LIKE ?1 || '%' AND HHUserID = ?2) AS photos`;

interface Day extends Done {
  visits: Visits;
  shelves: Filling | undefined;
  assessment: number | undefined;
  times: WorkTimes | undefined;
}

export default homeBlock<Day>({
  name: 'visits',
  apps: ['KyMerchandising'],
  levels: [JourneyLevel.Company, JourneyLevel.Travelling],
  async read(home, tx) {
    const { app, core } = home;
    const counters = await readCounters(tx, [
      'CustomerLocationsItemCount',
      'CustomerLocationsItemFilledCount',
    ]);
    return {
      ...(await tx.getRecord(DONE, toDateTolkaString(core.getDate()), core.getIntSetting('HHUserID', 0)))!,
      visits: await readShopVisits(app, tx),
      shelves: fillingOf(counters.CustomerLocationsItemFilledCount, counters.CustomerLocationsItemCount),
      assessment: await readSelfAssessment(app, tx),
      times: await readWorkTimes(home, tx),
    };
  },
  view(home, { assessment, photos, shelves, standby, times, visits }) {
    const { inRoute, outRoute, planned } = visits;
    const visited = inRoute + outRoute;
    // Before the journey there is nothing to tell but what lies ahead.
    if (home.level === JourneyLevel.Company && visited === 0)
      return html`<section class="pack">
        <div class="figure hero"><span>${home.text(words.planned)}</span>${num(planned)}</div>
      </section>`;
    const { coverage, efficiency, productivity } = routeRates(visits);
    const percent = (value: number) => num(value, '%');
    return html`<section class="pack">
      <div>
        <div class="figure hero"><span>${home.text(words.visited)}</span>${num(inRoute, home.text(words.ofPlanned, planned))}</div>
        ${planned > 0 ? scale(home.text(words.visited), coverage) : nothing}
      </div>
      <dl class="facts">
        ${
          // The company counts what was filled when it gets the work.
          shelves?.filled ? fact(home.text(words.shelves), percent(shelves.percent)) : nothing
        }
        ${productivity > 0 ? [fact(home.text(words.productivity), percent(productivity)), fact(home.text(words.efficiency), percent(efficiency))] : nothing}
        ${assessment === undefined ? nothing : fact(home.text(words.assessment), percent(assessment))}
        ${outRoute > 0 ? fact(home.text(words.outside), num(outRoute)) : nothing}
        ${standby > 0 ? fact(home.text(words.standby), num(standby)) : nothing}
        ${photos > 0 ? fact(home.text(words.photos), num(photos)) : nothing}
        ${times ? fact(home.text(words.working), duration(home, times.working)) : nothing}
        ${times ? fact(home.text(words.travelling), duration(home, times.travelling)) : nothing}
      </dl>
      ${
        home.level === JourneyLevel.Travelling
          ? html`<button class="btn" key="SideImage">${icon('camera')}${home.text(words.takePhotos)}</button>`
          : nothing
      }
    </section>`;
  },
  keys: { SideImage: ({ core }) => core.addPanel('merch-sideimage') },
});
