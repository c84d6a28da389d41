import './kit/styles/index.css';
import './core/main/main.css';
import './core/texts.ts';
import { App } from './app.ts';
import { drawApp } from './core/main/MainView.ts';
import { browserPlatform } from './platform/browser.ts';
import { startApp } from './start.ts';

const platform = await browserPlatform();
const app = new App(platform);
drawApp(app, document.querySelector<HTMLElement>('#app')!);
await startApp(app);
