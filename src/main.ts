// The first of all: it begins to load the database engine, which takes longest.
import './platform/storage/openStorage.ts';
import './kit/styles/index.css';
import './core/main/main.css';
import './core/shellTexts.ts';
import { App } from './app.ts';
import { idle } from './base/async.ts';
import { showInPlaceOfApp } from './core/main/inPlaceOfApp.ts';
import { drawApp } from './core/main/MainView.ts';
import { loadAhead } from './core/screens/registry.ts';
import { appTypeHere, followDeployment } from './data/sync/deployment.ts';
import { stayAboveKeyboard } from './kit/keyboardRoom.ts';
import { browserPlatform } from './platform/browserPlatform.ts';
import { takeWindow } from './platform/storage/takeWindow.ts';
import { startApp } from './startApp.ts';

const element = document.querySelector<HTMLElement>('#app')!;
/** Tells this page after it has been loaded anew that it takes the data. */
const TAKES_OVER = 'takesOver';
const takesOver = sessionStorage.getItem(TAKES_OVER) !== null;
sessionStorage.removeItem(TAKES_OVER);
// Without waiting: the screens that are loaded while the app starts come from modules that need this one.
void startHere(takesOver);

/** The other window may have begun with a newer version: this one must not go on with its earlier one. */
function takeOver(): void {
  // Without a network, a page that is not stored would be gone.
  if (!navigator.serviceWorker?.controller) return void startHere(true);
  sessionStorage.setItem(TAKES_OVER, '');
  location.reload();
}

/**
 * Has the browser store the whole app, for times without a network. The storage, and with it the first screen, would have to wait for
 * all those files.
 */
async function storeApp(): Promise<void> {
  await new Promise<void>((resolve) => {
    const observer = new MutationObserver(() => {
      if (!element.querySelector('button')) return;
      observer.disconnect();
      resolve();
    });
    observer.observe(element, { childList: true, subtree: true });
  });
  await idle();
  // Where it fails, home says so, and the next look for a new version tries again.
  await navigator.serviceWorker?.register('/sw.js').catch(() => {});
}

/** Only one window works with the data. Another one says so and may take over. */
async function startHere(steal: boolean): Promise<void> {
  let app: App | undefined;
  const onLost = async (): Promise<void> => {
    await app?.data.close();
    // Nothing of the app may go on here: the page starts anew, and then finds the data taken.
    location.reload();
  };
  if (!(await takeWindow({ steal, onLost }))) return showInPlaceOfApp(element, 'otherWindow', takeOver);

  try {
    const platform = await browserPlatform();
    app = new App(platform, await appTypeHere(platform));
    // For the browser's console, and for walks that open a screen by its code.
    Object.assign(element, { app });
  } catch (error) {
    console.error(error);
    return showInPlaceOfApp(element, 'notStarted', () => location.reload());
  }
  const { messages } = app.core;
  addEventListener('unhandledrejection', ({ reason }) => messages.logDefect(reason));
  drawApp(app, element);
  stayAboveKeyboard(element);
  void storeApp();
  try {
    await startApp(app);
    void followDeployment(app);
    void loadAhead(app.core.deviceType === 'Desktop');
  } catch (error) {
    await messages.reportDefect(error);
    location.reload();
  }
}
