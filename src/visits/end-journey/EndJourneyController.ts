/**
 * The end of a journey: asks the end code and the odometer reading, and takes the salesman from the road back to the
 * company. It needs no network. A journey that ends to fill up the van has a code of its own, and goes on later.
 */
import type { App } from '../../app.ts';
import { plainDigits } from '../../base/fold.ts';
import { JourneyLevel } from '../../core/menu/menuEntries.ts';
import type { DocumentSave } from '../../core/product/saveDocument.ts';
import { ScreenController } from '../../core/screens/ScreenController.ts';
import type { Transaction } from '../../data/database/Transaction.ts';
import type { KeyTap, LabelChange } from '../../kit/label.ts';
import { Approvals } from '../../ui/access-card/Approvals.ts';
import { agree, type Objection } from '../../ui/asking/agree.ts';
import { UserAsker } from '../../ui/asking/UserAsker.ts';
import { getColleague } from '../customer/colleague.ts';
import {
  checkCode,
  checkSpeedMeter,
  logSpeedMeter,
  newSpeedMeterEntry,
  readSpeedMeter,
  type SpeedMeterEntry,
} from '../journey/journeyEntry.ts';
import {
  getUnVisitedRoutedCustomers,
  getVisitedCustomer,
  markAccountedFor,
  mustExplain,
  UNVISITED,
} from '../unvisited-customers/unvisited.ts';

export interface EndJourneyConfig {
  /** The barcode by which the end was asked for. It stands for the code. */
  EndJourneyBarcode?: string;
  /** The same for a journey that ends to fill up the van. */
  ReplenishmentBarcode?: string;
}

interface EndJourneyData extends EndJourneyConfig, SpeedMeterEntry {
  ShowEndJourneyCode: boolean;
  EndJourneyCode: string;
  /** 1 when the journey ends to fill up the van. */
  IsReplenishment: 0 | 1;
}

/** Values of `AllowStockReplenishment`. */
const WITH_APPROVAL = 2;
const NOT_ALLOWED = 3;

/** Why open sessions end, and which terminals are settled: the journey has ended. */
const JOURNEY_ENDED = 2;

/** What must hold before a journey can end. Of work that is left the company hears when the day is closed. */
const endChecks = [isOnTheRoad, noOpenWork];

function isOnTheRoad({ app: { menu } }: { app: App }): Objection | undefined {
  if (menu.menuLevel === JourneyLevel.Customer) return { message: 'visitStillOpen' };
  return menu.menuLevel === JourneyLevel.Company ? { message: 'noJourneyToEnd' } : undefined;
}

/** The route list may stay open: it has nothing that could be lost. */
function noOpenWork({ app: { core } }: { app: App }): Objection | undefined {
  const hasWork = core.panels.slice(1).some(({ type }) => type !== 'customerlist');
  return hasWork ? { message: 'closeOpenPanel' } : undefined;
}

export class EndJourneyController extends ScreenController<EndJourneyConfig> {
  journeyData!: EndJourneyData;
  /** Whether the user himself began the journey. */
  isOwn = true;
  VisitedCustomers = 0;
  UnvisitedCustomers = 0;
  /** Whether the company wants to know why customers were left out. Why a colleague did so nobody else knows. */
  mustExplain = false;
  /** Approvals since the dialog was opened, saved with the end. */
  readonly approvals = new Approvals(this.app);

  async initPanel({ EndJourneyBarcode, ReplenishmentBarcode }: EndJourneyConfig) {
    const { app, data } = this;
    if (!(await agree(endChecks, { app }, new UserAsker(app)))) return this.refuse();
    this.isOwn = !(await getColleague(app, 'LogJourneyID'));
    await data.transaction(async (tx) => {
      this.VisitedCustomers = await getVisitedCustomer(tx);
      this.UnvisitedCustomers = (await getUnVisitedRoutedCustomers(app, tx)).length;
      this.mustExplain = this.isOwn && this.UnvisitedCustomers > 0 && (await mustExplain(app, tx));
    });
    this.journeyData = {
      ...newSpeedMeterEntry(app),
      ...(EndJourneyBarcode && { EndJourneyBarcode }),
      ...(ReplenishmentBarcode && { ReplenishmentBarcode }),
      ShowEndJourneyCode: !EndJourneyBarcode && !ReplenishmentBarcode,
      EndJourneyCode: '',
      IsReplenishment: ReplenishmentBarcode ? 1 : 0,
    };
    return undefined;
  }

  // Taps and typing -------------------------------------------------------------------------------------------------

  async onEndJourneyLabelTap({ key }: Pick<KeyTap, 'key'>): Promise<void> {
    if (key === 'ok') await this.checkEndJourney();
    if (key === 'cancel') this.close();
    if (key === 'IsReplenishment') await this.#turnReplenishment();
  }

  onEndJourneyLabelChange({ key, value }: Pick<LabelChange, 'key' | 'value'>): void {
    if (key === 'EndJourneyCode') this.journeyData.EndJourneyCode = plainDigits(value);
    if (key === 'SpeedMeter') this.journeyData.SpeedMeter = readSpeedMeter(value);
  }

  onBackButtonTap(): true {
    this.close();
    return true;
  }

  /** Lets the user choose whether the journey only ends to fill up the van. A barcode has said that already. */
  async #turnReplenishment(): Promise<void> {
    const { journeyData } = this;
    if (!journeyData.ShowEndJourneyCode) return;
    journeyData.IsReplenishment = journeyData.IsReplenishment ? 0 : 1;
    await this.checkAllowStockReplenishment();
  }

  // The end ---------------------------------------------------------------------------------------------------------

  async checkEndJourney(): Promise<void> {
    const { app, journeyData } = this;
    const { EndJourneyCode: code, IsReplenishment, ShowEndJourneyCode } = journeyData;
    const wrongCode = IsReplenishment
      ? checkCode(app, code, 'StartReplenishmentManual', 'InvalidReplenishmentCode')
      : checkCode(app, code, 'EndJourneyManual', 'InvalidEndJourneyCode');
    if (ShowEndJourneyCode && wrongCode) return this.refuseField('EndJourneyCode', wrongCode.message);
    const wrongReading = checkSpeedMeter(app, journeyData);
    if (wrongReading) return this.refuseField('SpeedMeter', wrongReading.message, wrongReading.params);
    return this.confirmEndJourney();
  }

  /** Whether the journey may end as the user has chosen. Where not, he has been told. */
  async checkAllowStockReplenishment(): Promise<boolean> {
    const mode = this.tolka.getSetting('AllowStockReplenishment', 1);
    const message = 'ReplenishmentIsNotAllowed';
    if (!this.journeyData.IsReplenishment) return true;
    if (mode === WITH_APPROVAL) {
      return (await this.approvals.ask('ALOWREPLENSH', { messageCode: message })) !== undefined;
    }
    if (mode === NOT_ALLOWED) await this.core.showMessage(message);
    return mode !== NOT_ALLOWED;
  }

  /** Asks why customers were left out. A journey that goes on later has not left out anybody yet. */
  async #explainUnvisited(): Promise<boolean> {
    const { approvals, core } = this;
    if (!this.mustExplain || this.journeyData.IsReplenishment || approvals.get(UNVISITED.code)) return true;
    const reasons = await core.addPanelModal('tolka-unvisitedcustomersreason');
    return reasons !== undefined && approvals.add(reasons) !== undefined;
  }

  async confirmEndJourney(): Promise<void> {
    const { core, device, menu, sync, tolka } = this;
    if (!(await this.checkAllowStockReplenishment()) || !(await this.#explainUnvisited())) return;
    const hasEnded = await core.busy('EndJourny', async () => {
      const ended = await tolka.saveDocument((tx, save) => this.#writeEnd(tx, save));
      if (ended !== 'now') return false;
      core.run(() => device.geideaPaymentGatewayReconciliation(JOURNEY_ENDED));
      core.setSetting('geideaNearpayStartReconciliation', JOURNEY_ENDED);
      core.run(() => device.geideaNearpayPaymentGatewayReconciliation(JOURNEY_ENDED));
      this.close();
      // The list has nobody to visit any more.
      const routeList = core.getViewController('tolka-customerlist');
      if (routeList) core.removePanel(routeList);
      await menu.setMenu(JourneyLevel.Company);
      return true;
    });
    if (!hasEnded) return;
    await this.app.sales.closeCustomerSession({ CustomerID: null, SessionCloseModeID: JOURNEY_ENDED });
    if ((await sync.checkSyncEvent('ENDJOURNEY')).ok) await sync.checkSyncEvent('ENDJOURNEYIMG');
  }

  /** Writes the end. The level changes with the rows, so that an app that ends right here comes back in the company. */
  async #writeEnd(tx: Transaction, save: DocumentSave): Promise<'now' | 'before'> {
    const { action, app, journeyData, menu, tolka } = this;
    // A second tap has come after the first has done its work.
    if (menu.menuLevel !== JourneyLevel.Travelling) return 'before';
    await tolka.setVanSetting(tx);
    await logSpeedMeter(tx, journeyData, (...reading) => save.demand(action.onEndSpeedMeter(...reading)));
    await this.approvals.save(tx);
    // The journey ends last: the rows above still name it as theirs.
    const { EndJourneyCode, IsReplenishment } = journeyData;
    await save.demand(action.onEndJourney(tx, EndJourneyCode, false, IsReplenishment));
    if (this.isOwn && !IsReplenishment) markAccountedFor(app, tx);
    tx.setSetting('IsReplenishment', IsReplenishment);
    tx.setSetting('menuLevel', JourneyLevel.Company);
    return 'now';
  }
}
