/**
 * The built app in a real browser, served by a practice company of its own:
 *
 *   const t = await openBrowser();
 *   await t.tap('start');
 *   await t.sees('Sign in');
 *   await t.offline();
 *
 * Each browser starts with a fresh profile. When a test fails, its screen is kept in `test-results/`.
 */
import { join } from 'node:path';
import axe from 'axe-core';
import type { BrowserContext, Locator, Page } from 'playwright-core';
import { expect, onTestFinished } from 'vitest';
import { type Company, createCompany } from '../../sandbox/company.ts';
import { users } from '../../sandbox/demo/users.ts';
import { root } from '../../scripts/prepare.mjs';
import type { App } from '../../src/app.ts';
import { Fingers, type Hand } from './fingers.ts';
import { type Engine, launch, type Size, serveApp } from './launch.ts';
import { now, prepareTrial, hand as triedHand } from './trials.ts';
import { watchWork } from './watchWork.ts';

interface BrowserOptions {
  /** Firefox is not installed everywhere: its walks are `test.skipIf(!findFirefox())`. */
  engine?: Engine;
  size?: Size;
  /** How the screen is touched, on all sizes but the desktop's. */
  hand?: Hand;
  /** A browser with private file storage, as almost all are. */
  hasFiles?: boolean;
  /** What its camera sees: the name of a video. */
  seen?: string;
  /** There is a small printer; its papers lie among the company's files. */
  hasPrinter?: boolean;
  /** Where the built app lies. */
  folder?: string;
}

export async function openBrowser({
  engine = 'chromium',
  size = 'phone',
  hand = triedHand,
  hasFiles = true,
  seen,
  hasPrinter = false,
  folder = 'dist',
}: BrowserOptions = {}) {
  const company = createCompany({ hasPrinter, now });
  const { server, address } = await serveApp(company, { hasFiles, folder });
  const context = await launch(size, seen, engine);
  await prepareTrial(context);
  await context.addInitScript(watchWork);
  const browser = new TestBrowser(context, company, address, size === 'desktop' ? undefined : hand);
  onTestFinished(async ({ task }) => {
    if (task.result?.state === 'fail') await browser.keepScreen(task.name);
    await context.close();
    server.close();
  });
  await browser.open();
  return browser;
}

/** Runs in the page. Enter leads from field to field by their `tabindex`, so these are wanted. */
const findFaults = async (): Promise<string[]> => {
  await settled();
  // What still fades in has no contrast.
  for (const animation of document.getAnimations())
    if (animation.effect?.getComputedTiming().endTime !== Number.POSITIVE_INFINITY) animation.finish();
  const { axe: checks } = globalThis as unknown as { axe: typeof axe };
  // The app draws its icons. Letters of Arabic words join, which is taken for icons that are written as words.
  const options = { pixelThreshold: Number.POSITIVE_INFINITY, occurrenceThreshold: 3 };
  checks.configure({ checks: [{ id: 'label-content-name-mismatch', options }] });
  const rules = { tabindex: { enabled: false }, 'label-content-name-mismatch': { enabled: true } };
  const { violations } = await checks.run(document, { resultTypes: ['violations'], rules });
  return violations.flatMap(({ id, nodes }) =>
    nodes.map(({ html }) => `${id}: ${html.replace(/<!--.*?-->/g, '')}`),
  );
};

/** Ends what hangs. A shared machine can stand still for minutes. */
const PATIENCE = 120_000;

class TestBrowser {
  page!: Page;
  readonly company: Company;
  readonly address: string;
  readonly context: BrowserContext;
  /** At a desk there is a mouse. */
  readonly hand: Hand | undefined;
  fingers!: Fingers;

  constructor(context: BrowserContext, company: Company, address: string, hand: Hand | undefined) {
    this.context = context;
    this.company = company;
    this.address = address;
    this.hand = hand;
    context.setDefaultTimeout(PATIENCE);
  }

  /** Opens the app in a new window, which is looked at from now on. */
  async open(): Promise<Page> {
    this.page = await this.context.newPage();
    this.fingers = new Fingers(this.page);
    this.page.on('pageerror', (error) => console.error('In the browser:', error));
    await this.page.goto(this.address);
    return this.page;
  }

  /** What lies on top and carries this key; with a text, the one that shows it. */
  key(key: string, text?: string): Locator {
    const top = '#app > :not([inert]):not([hidden])';
    const wanted = `[key="${key}"]:not([hidden] *)`;
    // A dialog in the place of a foot comes before the screen that it stands in.
    const inFoot = `.foot[role=dialog] ${wanted}`;
    const found = this.page.locator(`${top}:not(:has(${inFoot})) ${wanted}, ${top} ${inFoot}`);
    return (text === undefined ? found : found.filter({ hasText: text })).first();
  }

  /**
   * Waits until the app has nothing left to do but wait for its user. Everything that is done here begins with it: on a slow machine the
   * screen or dialog that was there before may still be seen, and has keys of the same names.
   */
  async settled(): Promise<void> {
    // Also where the page is being loaded anew.
    await this.page.waitForFunction(() => settled());
  }

  async tap(key: string, text?: string): Promise<void> {
    await this.settled();
    await this.touch(this.key(key, text));
  }

  /** Presses what a person would: with a finger, and at a desk with the mouse. */
  async touch(element: Locator): Promise<void> {
    if (!this.hand) await element.click();
    // A finger that is quick and alone is the browser's own.
    else if (this.hand === 'quick') await element.tap();
    else await this.fingers.tap(element, this.hand);
  }

  async type(key: string, text: string): Promise<void> {
    await this.settled();
    await this.key(key).fill(text);
  }

  /** Taps an entry of a pick list, by its place. */
  async pick(place = 0): Promise<void> {
    await this.settled();
    await this.touch(this.page.getByRole('option').nth(place));
  }

  /** Presses keys of the keyboard one after another, wherever the focus is, as somebody does who looks at the screen. */
  async press(...keys: string[]): Promise<void> {
    for (const key of keys) {
      await this.settled();
      await this.page.keyboard.press(key);
    }
  }

  /** Runs in the page, for what no tap leads to yet: `t.run((app) => void app.core.addPanel('tolka-home'))`. */
  async run(work: (app: App) => unknown): Promise<void> {
    await this.settled();
    await this.page.evaluate(`(${work})(document.querySelector('#app').app)`);
  }

  /** Waits until the text stands on the screen. What was just done is told in a line that fades, which a slow machine may look at too late. */
  async sees(text: string | RegExp): Promise<void> {
    const seen = this.page.locator('#app').getByText(text).filter({ visible: true });
    await seen.or(this.page.locator('.told').getByText(text)).first().waitFor({ state: 'attached' });
  }

  /**
   * What is shown now can be used by everybody, as far as a machine can tell: names, roles, contrast, in all languages, on a
   * phone and on a wide screen. Called where a walk comes to a screen for the first time.
   */
  async isAccessible(): Promise<void> {
    const { page } = this;
    await this.settled();
    const size = page.viewportSize()!;
    // Of the app: the document learns of a change with the next drawing.
    const language = await page.evaluate(
      () => (document.querySelector('#app') as Element & { app: App }).app.core.LangCode,
    );
    const speak = (code: string) =>
      page.evaluate((to) => {
        const { app } = document.querySelector('#app') as Element & { app: App };
        app.core.changeLanguageTo(to as typeof app.core.LangCode);
      }, code);
    await page.evaluate(axe.source);
    const found = new Set<string>();
    for (const viewport of [
      size,
      size.width < 640 ? { width: 1280, height: 800 } : { width: 360, height: 740 },
    ]) {
      await page.setViewportSize(viewport);
      for (const code of ['en', 'ar', 'fr']) {
        await speak(code);
        for (const fault of await page.evaluate(findFaults)) found.add(fault);
      }
    }
    await page.setViewportSize(size);
    await speak(language);
    expect([...found]).toEqual([]);
  }

  /** Fetches the company's data on a new device. */
  async firstDownload(): Promise<void> {
    await this.tap('start');
    await this.key('login').waitFor();
  }

  async signIn(name = 'sami'): Promise<void> {
    const user = users.find((one) => one.name === name)!;
    await this.tap('userName');
    await this.pick(users.indexOf(user));
    await this.type('password', user.password);
    await this.tap('login');
    await this.page.locator('[key=login]').waitFor({ state: 'detached' });
  }

  /** Waits until everything is stored that the app needs to start without a network. */
  async installed(): Promise<void> {
    await this.page.evaluate(async () => void (await navigator.serviceWorker.ready));
  }

  async offline(): Promise<void> {
    await this.context.setOffline(true);
  }

  /** Ends the page with its threads at once, as an empty battery does, and opens the app anew. */
  async kill(): Promise<void> {
    const { page } = this;
    const devtools = await this.context.newCDPSession(page);
    const crashed = page.waitForEvent('crash');
    devtools.send('Page.crash').catch(() => {});
    await crashed;
    await page.close();
    await this.open();
  }

  async keepScreen(name: string): Promise<void> {
    await this.page.screenshot({ path: join(root, 'test-results', `${name.replace(/\W+/g, '-')}.png`) });
  }
}
