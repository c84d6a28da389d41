/** The start of the app, in its order. */
import type { App } from './app.ts';
import { followOffers } from './stock/exchange/followOffers.ts';
import { watchSchedule } from './ui/synchronization/scheduledSync.ts';

export async function startApp(app: App): Promise<void> {
  const { action, core, data, device, menu, platform, sync, tolka } = app;

  await data.checkDatabaseStructure();
  await device.recallDeviceId();
  device.initDevice();
  if (core.getSetting('isConnected', '0') === '0')
    await core.addPanelModal('core-setup', { width: '100%', height: '100%' });
  else {
    // Some browsers refuse it without a question, until the user has installed the app.
    platform.device.protectData?.();
    await sync.resume();
  }

  await sync.readMasterData();
  // An earlier version may have left work that this one counts in another way.
  await data.transaction((tx) => tolka.countWaitingWork(tx)).catch((error) => core.messages.logDefect(error));
  device.listenToScanners();
  core.run(() => device.getActivePosition());
  core.run(() => core.update.listen());
  await menu.initPanel();
  // Home stays the first screen of the stack for the app's life. What was open before the restart lies between it and
  // the login, whose end brings it into view.
  await core.addPanel('tolka-home', { silent: true });
  await core.screens.loadRuntime();
  await core.addPanel('core-login');
  core.screens.runtime.tellSaved();
  core.ticks.startInterval();
  watchSchedule(app);
  followOffers(app);
  sync.rescue.watch();
  // Not being able to write it, as on a full device, is nothing that the user has asked for or could mend here.
  await data
    .transaction((tx) => action.onStartApplication(tx))
    .catch((error) => core.messages.logDefect(error));
}
