/** How well a shelf follows each plan that the company has for it: a grade, a note and pictures, each saved at once. */
import { html, nothing, type TemplateResult } from 'lit';
import { texts } from '../../base/translations.ts';
import { PictureAction, PictureKind } from '../../core/images/album.ts';
import type { Right } from '../../core/product/privileges.ts';
import { ScreenController } from '../../core/screens/ScreenController.ts';
import { screen } from '../../core/screens/screen.ts';
import { PictureOf } from '../../core/utils/recordPictures.ts';
import { sql } from '../../data/sql.ts';
import type { LocationPlanogram, PictureRank, PlanogramCompliance } from '../../data/tables/locations.ts';
import { bfruLocationTrackPlanogram } from '../../data/tables/locationTrackings.ts';
import { icon } from '../../kit/icon.ts';
import { type KeyTap, label } from '../../kit/label.ts';
import { blank } from '../../kit/parts.ts';
import { picture } from '../../kit/picture.ts';
import { PictureGrid } from '../../ui/pictures/PictureGrid.ts';
import { PICTURE_RANKS } from '../../ui/pictures/pictureRanks.ts';
import { type AtLocation, LocationPager } from '../tracking/LocationPager.ts';
import { showPlan } from '../tracking/showPlan.ts';
import { type NotedPicture, readNoted, readPictures, saveTracking } from '../tracking/VisitTracking.ts';

const words = texts({
  title: ['Shelf plans', 'مخططات الرف', 'Plans de rayon'],
  plan: ['Plan {0}', 'المخطط {0}', 'Plan {0}'],
  show: ['Show the plan', 'عرض المخطط', 'Voir le plan'],
  grade: ['Does it look like this?', 'هل يطابق المخطط؟', 'Est-ce conforme ?'],
  note: ['Note', 'ملاحظة', 'Note'],
  none: ['There is no plan for this shelf', 'لا يوجد مخطط لهذا الرف', "Il n'y a pas de plan pour ce rayon"],
});

/** A shelf that was made on the road has the one that was chosen for it. */
const PLANS = sql<LocationPlanogram, [customerId: number]>`
  SELECT l.LocationID, COALESCE(p.LocationPlanogramID, l.LocationPlanogramId) AS LocationPlanogramID, p.MediaID
  FROM bfrdLocation l LEFT JOIN bfrdLocationPlanogram p ON p.LocationID = l.LocationID
  WHERE l.CustomerID = ? AND COALESCE(p.LocationPlanogramID, l.LocationPlanogramId) IS NOT NULL ORDER BY 2`;
const GRADES = sql<PlanogramCompliance>`SELECT * FROM bfrdPlanogramCompliance ORDER BY PlanogramComplianceID`;
/** A plan of a location, with what was found. */
interface CheckedPlan extends LocationPlanogram {
  ComplianceID: number | null;
  ComplianceNotes: string | null;
  pictures: readonly NotedPicture[];
}

export class LocationTrackingPlanogramController extends ScreenController<AtLocation> {
  readonly pager = new LocationPager(this);
  grades: readonly PlanogramCompliance[] = [];
  ranks: readonly PictureRank[] = [];
  plans: readonly CheckedPlan[] = [];
  readonly #grids = new Map<string, PictureGrid<NotedPicture>>();

  right = (): Right => ({ makes: ['LOCATIONTRACK'] });

  async initPanel({ LocationID }: AtLocation): Promise<unknown> {
    if (!(await this.pager.load(LocationID))) return this.refuse('NoLocations');
    await this.data.transaction(async (tx) => {
      this.grades = await tx.getKept(GRADES);
      this.ranks = await tx.getKept(PICTURE_RANKS);
      const noted = await readNoted(this.app, tx, bfruLocationTrackPlanogram);
      const pictures = await readPictures(this.app, tx);
      const plans = await tx.getData(PLANS, this.core.getIntSetting('VisitCustomerID', 0));
      this.plans = plans.map((plan) => {
        const isIts = (one: { LocationID: number; LocationPlanogramID: number | null }) =>
          one.LocationID === plan.LocationID && one.LocationPlanogramID === plan.LocationPlanogramID;
        const found = noted.find(isIts);
        return {
          ...plan,
          ComplianceID: found?.ComplianceID ?? null,
          ComplianceNotes: found?.ComplianceNotes ?? null,
          pictures: pictures.filter(isIts),
        };
      });
    });
    return undefined;
  }

  get ofLocation(): readonly CheckedPlan[] {
    return this.plans.filter(({ LocationID }) => LocationID === this.pager.location.LocationID);
  }

  /** Several shelves may follow the same plan. */
  gridOf({ LocationID, LocationPlanogramID }: CheckedPlan): PictureGrid<NotedPicture> {
    const place = `${LocationID} ${LocationPlanogramID}`;
    const known = this.#grids.get(place);
    if (known) return known;
    const planNow = () =>
      this.plans.find(
        (one) => one.LocationID === LocationID && one.LocationPlanogramID === LocationPlanogramID,
      )!;
    const grid: PictureGrid<NotedPicture> = new PictureGrid<NotedPicture>(this, {
      pictures: () => planNow().pictures,
      change: (pictures) => this.#change(planNow(), { pictures }),
      make: (PictureID) => ({
        ...grid.newPicture(PictureID),
        PictureActionID: PictureAction.other,
        LocationPlanogramID,
      }),
      imageType: () => PictureKind.location,
      ranks: () => this.ranks,
      isSaved: () => true,
    });
    this.#grids.set(place, grid);
    return grid;
  }

  async #change(plan: CheckedPlan, changed: Partial<CheckedPlan>): Promise<void> {
    const next = { ...plan, ...changed };
    const { ComplianceID, ComplianceNotes, LocationID, LocationPlanogramID, pictures } = next;
    const saved = await saveTracking(this.app, undefined, async (tracking) => {
      await tracking.note(LocationID);
      await tracking.replace(bfruLocationTrackPlanogram, { LocationID, LocationPlanogramID }, [
        { LocationID, LocationPlanogramID, ComplianceID, ComplianceNotes },
      ]);
      await tracking.replacePictures(LocationID, plan.pictures, pictures);
    });
    if (saved) this.plans = this.plans.map((one) => (one === plan ? next : one));
  }

  async onPlanTap(plan: CheckedPlan, tap: KeyTap): Promise<void> {
    const { core, tolka } = this;
    const { element: anchor, key } = tap;
    if (await this.gridOf(plan).tap(tap)) return;
    if (key === 'SelectCompliance') {
      const chosen = await core.showMenuList({
        anchor,
        rows: [...this.grades],
        value: plan.ComplianceID ?? undefined,
        title: this.text(words.grade),
        valueField: 'PlanogramComplianceID',
        displayField: 'PlanogramComplianceName',
      });
      if (chosen) await this.#change(plan, { ComplianceID: chosen.PlanogramComplianceID });
    } else if (key === 'AddNotes') {
      const answer = await tolka.showMoreInfo({ labelTitle: words.note, Notes: plan.ComplianceNotes ?? '' });
      if (answer) await this.#change(plan, { ComplianceNotes: answer.Notes || null });
    } else if (key === 'SelectedPic') {
      await showPlan(this, { LocationPlanogramId: plan.LocationPlanogramID });
    }
  }

  readBarcode = (code: string): Promise<void> => this.pager.scan(code);

  async onFootTap({ key }: KeyTap): Promise<void> {
    if (!this.pager.tap(key)) await this.core.removePanel(this);
  }
}

function planogramView(check: LocationTrackingPlanogramController): TemplateResult {
  const plans = check.ofLocation;
  return html`
    <div class="body">
      ${check.pager.head()}
      ${plans.length === 0 ? blank('list', check.text(words.none)) : plans.map((plan, index) => planView(check, plan, index + 1))}
    </div>
    <footer class="foot" ${label({ tap: check.onFootTap })}>
      <div class="acts">${check.pager.keys()}<button class="btn main" key="Complete">${check.text('done')}</button></div>
    </footer>`;
}

function planView(
  check: LocationTrackingPlanogramController,
  plan: CheckedPlan,
  place: number,
): TemplateResult {
  const grade = check.grades.find(({ PlanogramComplianceID }) => PlanogramComplianceID === plan.ComplianceID);
  const grid = check.gridOf(plan);
  const source = check.utils.getImageURL(
    plan,
    'LocationPlanogram',
    PictureOf.planogram,
    plan.LocationPlanogramID,
  );
  return html`<section>
    <div class="pack" ${label({ tap: (tap: KeyTap) => check.onPlanTap(plan, tap) })}>
      <div class="row">
        <button class="lead" key="SelectedPic" aria-label=${check.text(words.show)}>
          <img class="photo" alt="" ${picture(source)} />${icon('list')}
        </button>
        <span class="name"><b>${check.text(words.plan, place)}</b></span>
      </div>
      <div class="chips">
        <button class="chip" key="SelectCompliance">${grade ? check.lan(grade, 'PlanogramComplianceName') : check.text(words.grade)}</button>
        <button class="chip" key="AddNotes">${plan.ComplianceNotes || html`${icon('edit')}${check.text(words.note)}`}</button>
      </div>
      <div class="acts">${grid.keys()}</div>
    </div>
    ${plan.pictures.length > 0 ? grid.tiles() : nothing}
  </section>`;
}

declare global {
  interface Screens {
    'merch-locationtrackingplanogram': LocationTrackingPlanogramController;
  }
}

export default screen({
  type: 'locationtrackingplanogram',
  controller: LocationTrackingPlanogramController,
  view: planogramView,
  titlebar: { title: words.title, isForVisit: true },
});
