import './kit/styles/index.css';
import './core/main/main.css';
import './core/texts.ts';
import { App } from './app.ts';
import { drawApp } from './core/main/MainView.ts';
import { showOtherWindow } from './core/main/otherWindow.ts';
import { browserPlatform } from './platform/browser.ts';
import { takeWindow } from './platform/storage/window.ts';
import { startApp } from './start.ts';

const element = document.querySelector<HTMLElement>('#app')!;
await startHere(false);

/** Only one window works with the data. Another one says so and may take over. */
async function startHere(steal: boolean): Promise<void> {
  let app: App | undefined;
  const onLost = async (): Promise<void> => {
    await app?.data.close();
    // Nothing of the app may go on here: the page starts anew, and then finds the data taken.
    location.reload();
  };
  if (!(await takeWindow({ steal, onLost }))) return showOtherWindow(element, () => startHere(true));

  app = new App(await browserPlatform());
  drawApp(app, element);
  await startApp(app);
}
