/** The user synchronises with his company, and sees before and afterwards what each side has of the other. */
import { ScreenController } from '../../core/screens/ScreenController.ts';
import { Scope } from '../../data/tables/sync.ts';
import type { KeyTap } from '../../kit/label.ts';
import { followCounterCustomer } from './counterCustomer.ts';
import { readSyncState, type SyncState } from './syncState.ts';
import { tellEnd } from './tellEnd.ts';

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
