/** The user synchronises with his company, and sees before and afterwards what each side has of the other. */
import { html, nothing, type TemplateResult } from 'lit';
import type { App } from '../../app.ts';
import { diffDays, toDMYString } from '../../base/dates.ts';
import type { Text } from '../../base/translations.ts';
import { progressView } from '../../core/main/layers.ts';
import { ScreenController } from '../../core/screens/ScreenController.ts';
import { screen } from '../../core/screens/screen.ts';
import { Scope } from '../../data/tables/sync.ts';
import { icon } from '../../kit/icon.ts';
import { type KeyTap, label } from '../../kit/label.ts';
import { tick } from '../../kit/parts.ts';
import { tellEnd } from './scheduledSync.ts';
import texts from './texts.ts';

export class SynchronizationController extends ScreenController<object, true> {
  state!: SyncState;
  syncData = {
    /** Also gets the company's pictures and files. A device that has none yet should. */
    Checked: this.core.getIntSetting('SyncIncludeMedia', 0) === 0,
    /** Also sends the photos that were taken here. */
    uploadImage: true,
    syncing: false,
  };

  async initPanel(): Promise<void> {
    this.state = await readSyncState(this.app);
  }

  async onSyncLabelTap({ key }: Pick<KeyTap, 'key'>): Promise<void> {
    const { syncData } = this;
    if (key === 'sync') return this.fullSync();
    if (key === 'Checked' || key === 'uploadImage') syncData[key] = !syncData[key];
    if (key === 'cancel') this.close();
    if (key === 'refused') {
      this.close();
      await this.core.addPanel('core-refuseddocuments');
    }
  }

  async fullSync(): Promise<void> {
    const { action, app, core, data, sync, syncData } = this;
    if (syncData.syncing) return;
    const visited = core.getIntSetting('VisitCustomerID', 0);
    syncData.syncing = true;
    core.ticks.refreshInteval = false;
    try {
      await data.transaction((tx) => action.onFinishSync(tx, 'fullSync', 0));
      const ended = await sync.runScope(Scope.Sync, {
        IncludeMedia: syncData.Checked ? 1 : 0,
        uploadImage: syncData.uploadImage ? 1 : 0,
      });
      if (!ended.ok) {
        syncData.syncing = false;
        this.state = await readSyncState(app);
        const otherwise = core.deviceType === 'Desktop' ? 'syncfailed' : 'SyncExeption';
        return await sync.explain(ended, { name: 'fullSync', otherwise });
      }
      core.run(() => sync.UpdateHHUserLogSyncVerification());
      this.close(true);
      await tellEnd(app, ended.refused, Scope.Sync);
      await followCounterCustomer(app, visited);
    } finally {
      syncData.syncing = false;
      core.ticks.refreshInteval = true;
    }
  }

  /** Running work is not left by accident. */
  onBackButtonTap(): true {
    if (!this.syncData.syncing) this.close();
    return true;
  }
}

/**
 * A cashier sells to one customer, who stands for all and is visited from the sign-in on. When the company has put another in
 * his place, the next sign-in begins the visit of that one. `visited` is the customer who was visited before the synchronisation.
 */
async function followCounterCustomer({ core, menu, tolka }: App, visited: number): Promise<void> {
  if (!tolka.isOwnerType(tolka.POS)) return;
  const hasChanged = visited !== 0 && tolka.getSetting('POSCustomerID', 0) !== visited;
  core.setSetting('ChangedPosCustomerID', hasChanged ? 1 : 0);
  if (!hasChanged || core.activePanel?.type === 'login') return;
  if (!(await core.showConfirmMessage('posCustomerChanged'))) return;
  if (core.getIntSetting('HHUserID', 0) !== 0 && !(await menu.logout())) return;
  core.setSetting('VisitCustomerID', null);
  core.setSetting('ChangedPosCustomerID', 0);
}

// Where the salesman stands with his company ---------------------------------------------------------------------------

interface SyncState {
  /** Documents that go with the next synchronisation. */
  waiting: number;
  /** Documents and pictures that the company does not want. */
  refused: number;
  photos: number;
  /** When the company's data came. */
  lastSync: Date | undefined;
}

async function readSyncState({ core, sync }: App): Promise<SyncState> {
  return {
    waiting: (await sync.waitingWork()).documents,
    refused: await sync.countRefused(),
    photos: core.images.waiting.length,
    lastSync: core.getDateSetting('lastSync'),
  };
}

/** All of it in one sentence: what the company has, and how old its data are. */
function sentenceOf(app: App, state: SyncState): string {
  const { core } = app;
  const [sent, data] = [sentClause(app, state), dataClause(app, state)];
  const sentence = data ? core.getText(texts.and, [sent, data]) : sent;
  return `${sentence.charAt(0).toUpperCase()}${sentence.slice(1)}.`;
}

function sentClause({ core }: App, { waiting, refused }: SyncState): string {
  if (waiting > 0 && refused > 0) return core.getText(texts.refusedAndWaiting, [refused, waiting]);
  if (refused > 0) return core.getText(texts.refused, [refused]);
  return waiting > 0 ? core.getText(texts.waiting, [waiting]) : core.getText(texts.allSent);
}

function dataClause({ core, utils }: App, { lastSync }: SyncState): string | undefined {
  if (!lastSync) return undefined;
  const days = diffDays(core.getDate(), lastSync);
  if (days === 0) return core.getText(texts.dataOfToday, [utils.toLocalizationString(lastSync, true)]);
  return days === 1
    ? core.getText(texts.dataOfYesterday)
    : core.getText(texts.dataOfBefore, [toDMYString(lastSync)]);
}

/** What the salesman should do next. */
function nextStepOf({ core, device }: App, { waiting, refused, photos, lastSync }: SyncState): Text {
  if (!device.isOnline) return texts.goOnOffline;
  if (refused > 0) return texts.askCompany;
  if (waiting + photos > 0) return texts.sendNow;
  const isOfToday = lastSync !== undefined && diffDays(core.getDate(), lastSync) === 0;
  return isOfToday ? texts.nothingToDo : texts.getNow;
}

// How it is seen -------------------------------------------------------------------------------------------------------

/** Where both sides stand, and while they synchronise, how far they are. */
function synchronizationView(dialog: SynchronizationController): TemplateResult {
  const { core, syncData } = dialog;
  const { mask } = core.messages;
  return html`<form ${label({ tap: dialog.onSyncLabelTap })}>
    ${syncData.syncing && mask ? progressView(core, mask) : standing(dialog)}
  </form>`;
}

function standing(dialog: SynchronizationController): TemplateResult {
  const { app, state, syncData } = dialog;
  const { refused, photos } = state;
  return html`<h2>${sentenceOf(app, state)}</h2>
    <p>${dialog.text(nextStepOf(app, state))}</p>
    <div>
      ${
        refused > 0
          ? html`<button type="button" class="row check" key="refused">
              ${icon('stop', 'lead')}<span class="name">${dialog.text(texts.why)}</span><span class="end">${icon('next')}</span>
            </button>`
          : nothing
      }
      ${photos > 0 ? choice('uploadImage', syncData.uploadImage, dialog.text(texts.sendPhotos, photos)) : nothing}
      ${choice('Checked', syncData.Checked, dialog.text(texts.getMedia), dialog.text(texts.getMediaMore))}
    </div>
    <div class="acts">
      <button type="button" class="btn" key="cancel">${dialog.text('close')}</button>
      <button class="btn main" key="sync" submitButton>${icon('sync')} ${dialog.text(texts.start)}</button>
    </div>`;
}

const choice = (key: string, isOn: boolean, name: string, more?: string): TemplateResult =>
  html`<button type="button" class="row check" role="checkbox" aria-checked=${isOn} key=${key}>
    ${tick(isOn)}<span class="name">${name}${more ? html`<small>${more}</small>` : nothing}</span>
  </button>`;

declare global {
  interface Screens {
    'core-synchronization': SynchronizationController;
  }
}

export default screen({
  type: 'synchronization',
  controller: SynchronizationController,
  view: synchronizationView,
  showsProgress: true,
});
