/**
 * The start of a journey: checks whether it may begin, asks the start code and the odometer reading, and takes the
 * salesman from the company to the road. Survey supervisors first see the plan of their day, and may have it changed.
 */
import { toYMDString } from '../../base/dates.ts';
import { plainDigits } from '../../base/fold.ts';
import { JourneyLevel } from '../../core/menu/menuEntries.ts';
import { ScreenController } from '../../core/screens/ScreenController.ts';
import type { Transaction } from '../../data/database/Transaction.ts';
import type { Owner } from '../../data/tables/owner.ts';
import type { KeyTap, LabelChange } from '../../kit/label.ts';
import { Approvals } from '../../ui/access-card/Approvals.ts';
import { agree, type Objection } from '../../ui/asking/agree.ts';
import { UserAsker } from '../../ui/asking/UserAsker.ts';
import type { Logged } from '../action/ActivityLog.ts';
import {
  checkCode,
  checkSpeedMeter,
  logSpeedMeter,
  newSpeedMeterEntry,
  readSpeedMeter,
  type SpeedMeterEntry,
} from '../journey/journeyEntry.ts';
import { mustEndDay } from '../journey/journeyRules.ts';
import { type Companion, getGeo, getOwner, type PlannedArea } from './queries.ts';
import { basicChecks, readStartFacts, startChecks } from './startChecks.ts';
import { DayKind, type DayPlan, loadSurveyPlan, needsPlan } from './surveyPlan.ts';

export interface StartJourneyConfig {
  /** The barcode by which the journey was asked for. */
  StartJourneyBarcode?: string;
}

/** The pages of the dialog. */
export const StartPage = { Entry: 0, Plan: 1, EditPlan: 2 } as const;

type Edited<Fields> = { [Name in keyof Fields & string as `Edit${Name}`]: Fields[Name] };

/** Names values as the user may change them: `GeoID` becomes `EditGeoID`. */
const edited = <Fields extends object>(fields: Fields): Edited<Fields> =>
  Object.fromEntries(Object.entries(fields).map(([name, value]) => [`Edit${name}`, value])) as Edited<Fields>;

/** All that the dialog shows, on its three pages. */
interface JourneyData extends SpeedMeterEntry, Partial<DayPlan>, Partial<Edited<DayPlan>> {
  StartJourneyTab: (typeof StartPage)[keyof typeof StartPage];
  /** A journey that is started by a barcode needs no code. */
  ShowStartJourneyCode: boolean;
  StartJourneyBarcode: string | undefined;
  StartJourneyCode: string;
  /** The plan may be changed until the first journey of the day. */
  ShowEditPlan: boolean;
  PlanDate?: string;
  CustomerInGeoCount?: number;
  NumberOfTargetCustomersPerDay?: number;
  EditPlanDate?: string;
}

/** Why open sessions end: a journey starts. */
const JOURNEY_STARTS = 3;

export class StartJourneyController extends ScreenController<StartJourneyConfig> {
  journeyData!: JourneyData;
  ownerData: Owner | undefined;
  /** Approvals since the dialog was opened, saved with the start. */
  readonly approvals = new Approvals(this.app);

  surveyPlan: DayPlan | undefined;
  /** The areas and salesmen to which the plan may be changed. */
  geoStore: readonly PlannedArea[] = [];
  ownerStore: readonly Companion[] = [];
  /** True when the company has changed the plan, and the device does not know it yet. */
  planIsChanged = false;

  get isSurveyor(): boolean {
    return this.tolka.isOwnerType(this.tolka.SV_SERVAY);
  }

  async initPanel({ StartJourneyBarcode }: StartJourneyConfig) {
    const { app, data, device, tolka } = this;
    const asker = new UserAsker(app, this.approvals);
    if (!(await agree(basicChecks, { app }, asker)) || (await mustEndDay(app))) return this.refuse();
    // The log tells where the journey began, and the company may want that to be at its branch.
    if (!(await device.getPosition())) return this.refuse();
    if (!(await agree(startChecks, await readStartFacts(app), asker))) return this.refuse();

    this.ownerData = await data.transaction((tx) => tolka.getOwner(tx));
    this.journeyData = {
      ...newSpeedMeterEntry(app),
      StartJourneyTab: StartPage.Entry,
      ShowStartJourneyCode: !StartJourneyBarcode,
      StartJourneyBarcode,
      StartJourneyCode: '',
      ShowEditPlan: !app.survey.getFinishTask('StartJourney'),
    };
    if (!this.asksEntry && needsPlan(app)) await this.showSurveyPlan();
    return undefined;
  }

  /** Whether the first page has anything to type in. */
  get asksEntry(): boolean {
    return this.journeyData.ShowStartJourneyCode || this.journeyData.ShowSpeedMeter;
  }

  // Taps and typing -------------------------------------------------------------------------------------------------

  async onStartJourneyLabelTap({ key, element }: KeyTap): Promise<void> {
    switch (key) {
      case 'ok':
        return this.#confirmPage();
      case 'edit':
        return this.showEditPlan();
      case 'cancel':
        return void this.onBackButtonTap();
      case 'SurveyType':
        return this.#choose(key, this.app.survey.fillOperationTable('surveyType'), element);
      case 'Geo':
        return this.#choose(key, this.geoStore, element);
      case 'Owner':
        return this.#choose(key, this.ownerStore, element);
    }
  }

  onStartJourneyLabelChange({ key, value }: LabelChange): void {
    if (key === 'StartJourneyCode') this.journeyData.StartJourneyCode = plainDigits(value);
    if (key === 'SpeedMeter') this.journeyData.SpeedMeter = readSpeedMeter(value);
    if (key === 'EditDayPlanNotes') this.journeyData.EditDayPlanNotes = value;
  }

  /** Whether there is a way back to an earlier page. The first one is skipped where it asks nothing. */
  get hasPageBefore(): boolean {
    const { StartJourneyTab } = this.journeyData;
    return StartJourneyTab === StartPage.EditPlan || (StartJourneyTab === StartPage.Plan && this.asksEntry);
  }

  override onBackButtonTap(): true {
    const { journeyData } = this;
    if (!this.hasPageBefore) this.close();
    else
      journeyData.StartJourneyTab =
        journeyData.StartJourneyTab === StartPage.EditPlan ? StartPage.Plan : StartPage.Entry;
    return true;
  }

  async #confirmPage(): Promise<void> {
    const { survey } = this.app;
    if (this.isSurveyor && !survey.hasClockedIn) return;
    switch (this.journeyData.StartJourneyTab) {
      case StartPage.Entry:
        return this.checkStartJourney();
      case StartPage.Plan:
        return this.confirmStartJourney();
      case StartPage.EditPlan:
        return this.confirmEditPlan();
    }
  }

  /** Lets the user choose a part of the plan. Rows carry their id and names under the same key. */
  async #choose(
    key: 'SurveyType' | 'Geo' | 'Owner',
    rows: readonly object[],
    anchor: Element | undefined,
  ): Promise<void> {
    const chosen = await this.core.showMenuList({
      anchor,
      rows: rows as readonly Record<string, unknown>[],
      value: this.journeyData[`Edit${key}ID`],
      valueField: `${key}ID`,
      displayField: `${key}Desc`,
    });
    if (chosen) Object.assign(this.journeyData, edited(chosen));
  }

  // The start -------------------------------------------------------------------------------------------------------

  async checkStartJourney(): Promise<void> {
    const { app, journeyData } = this;
    const wrongCode = journeyData.ShowStartJourneyCode
      ? checkCode(app, journeyData.StartJourneyCode, 'StartJourneyManual', 'InvalidStartJourneyCode')
      : undefined;
    if (wrongCode) return this.refuseField('StartJourneyCode', wrongCode.message);
    if (needsPlan(app)) return this.showSurveyPlan();
    const wrongReading = checkSpeedMeter(app, journeyData);
    if (wrongReading) return this.refuseField('SpeedMeter', wrongReading.message, wrongReading.params);
    return this.confirmStartJourney();
  }

  #tell({ message, params = [] }: Objection): Promise<void> {
    return this.core.showMessage(message, params);
  }

  async confirmStartJourney(): Promise<void> {
    const { core, data, menu } = this;
    const { sales, survey } = this.app;
    const started = await core.busy('startJourney', async () => {
      const written = await data.transaction((tx) => this.#writeStart(tx));
      if (!written?.ok) return written;
      this.close();
      await menu.setMenu(JourneyLevel.Travelling);
      return written;
    });
    if (!started) return;
    if (!started.ok) return this.#tell(started);

    survey.setFinishTask('StartJourney', 1);
    await sales.closeCustomerSession({ CustomerID: null, SessionCloseModeID: JOURNEY_STARTS });
    for (const event of ['UPLDAFTRSJ', 'FULSYNCAFTRSJ']) await this.sync.checkSyncEvent(event);
  }

  /** Writes the start. The level changes with the rows, so that an app that ends right here comes back on the road. */
  async #writeStart(tx: Transaction): Promise<Logged | undefined> {
    const { action, app, core, journeyData } = this;
    // A second tap has come after the first has done its work.
    if (app.menu.menuLevel !== JourneyLevel.Company) return undefined;
    const routeId = this.ownerData?.SmartRouteID || -1;
    const logged = await action.onStartJourney(tx, journeyData.StartJourneyCode, false, routeId, 0);
    if (!logged.ok) return logged;
    await logSpeedMeter(tx, journeyData, action.onStartSpeedMeter);
    await this.approvals.save(tx);
    await this.tolka.planToday(tx);
    tx.setSetting('LastSJAction', core.getDate());
    tx.setSetting('menuLevel', JourneyLevel.Travelling);
    return logged;
  }

  // The plan of a survey supervisor's day ---------------------------------------------------------------------------

  async showSurveyPlan(): Promise<void> {
    const { app, core, journeyData, tolka } = this;
    const loaded = await core.busy('Loading', () => loadSurveyPlan(app, this.planIsChanged));
    if (!loaded.ok) return this.#tell(loaded);
    this.planIsChanged = false;
    this.surveyPlan = loaded.plan;
    Object.assign(journeyData, loaded.plan, {
      StartJourneyTab: StartPage.Plan,
      PlanDate: toYMDString(core.getDate()),
      CustomerInGeoCount: loaded.customers,
      NumberOfTargetCustomersPerDay: tolka.getSetting('NumberOfTargetCustomersPerDay', 0),
    });
  }

  async showEditPlan(): Promise<void> {
    const { approvals, core, data, journeyData, surveyPlan } = this;
    if (!surveyPlan || !journeyData.ShowEditPlan) return;
    if (!(await approvals.ask('ChangePlan'))) return;
    await data.transaction(async (tx) => {
      this.geoStore = await getGeo(tx);
      this.ownerStore = await getOwner(tx, core.getIntSetting('ownerId', 0));
    });
    Object.assign(journeyData, edited(surveyPlan), {
      StartJourneyTab: StartPage.EditPlan,
      EditPlanDate: toYMDString(core.getDate()),
    });
  }

  async confirmEditPlan(): Promise<void> {
    const { core, journeyData, surveyPlan } = this;
    const { EditSurveyTypeID, EditGeoID, EditOwnerID, EditDayPlanNotes } = journeyData;
    const isSame =
      EditSurveyTypeID === surveyPlan?.SurveyTypeID &&
      EditGeoID === surveyPlan?.GeoID &&
      EditOwnerID === surveyPlan?.OwnerID;
    // Notes alone are not worth a request.
    if (isSame) return void this.onBackButtonTap();

    if (EditSurveyTypeID === DayKind.Area && !EditGeoID) return core.showMessage('chooseSurveyGeo');
    if (EditSurveyTypeID === DayKind.Accompany && !EditOwnerID) return core.showMessage('chooseSurveyOwner');
    if (EditSurveyTypeID === DayKind.Training && !EditOwnerID) return core.showMessage('chooseSurveyTrainee');

    const isChanged = await core.busy('ChangePlan', () =>
      this.confirmChangeSurveyPlan(
        EditSurveyTypeID ?? 0,
        EditOwnerID ?? 0,
        EditGeoID ?? 0,
        EditDayPlanNotes ?? '',
      ),
    );
    if (!isChanged) return core.showMessage('ServerNotAvailable');
    this.planIsChanged = true;
    return this.showSurveyPlan();
  }

  /** Asks the company to change the plan; true when it has. */
  async confirmChangeSurveyPlan(
    surveyTypeId: number,
    accompanyOwnerId: number,
    geoId: number,
    planNote: string,
  ): Promise<boolean> {
    const fields = { surveyTypeId, accompanyOwnerId, geoId, planNote };
    return (await this.sync.request('ChangeSurveyPlan', fields, { timeout: 5000, silent: true })).ok;
  }
}
