/**
 * Starts the Firefox that is installed. Playwright steers it over WebDriver BiDi, as any Firefox allows; the two gaps that this still has
 * are filled here, inside of Playwright.
 */
import { type BrowserContext, type BrowserContextOptions, firefox } from 'playwright-core';
import { findFirefox } from '../../scripts/browsers.mjs';

/** Nobody answers questions: the camera may be used, and shows a moving picture; the position may not be known, as in Chromium. */
const ANSWERS = {
  'media.navigator.permission.disabled': true,
  'media.navigator.streams.fake': true,
  'permissions.default.geo': 2,
};

/** A phone's screen: fingers are all that it has, and pages hear of them. */
const COARSE = 1;
const TOUCHED = {
  'dom.w3c_touch_events.enabled': 1,
  'ui.primaryPointerCapabilities': COARSE,
  'ui.allPointerCapabilities': COARSE,
};

interface Session {
  sessionId: string;
  send(command: string, parameters: object): Promise<unknown>;
}

/** What stands behind the browser and the pages that Playwright hands out. */
interface Inside {
  _browserSession: Session;
  delegate: {
    _session: Session;
    rawTouchscreen: { tap(progress: unknown, x: number, y: number): Promise<unknown> };
  };
}

const inside = (outside: object): Inside =>
  (firefox as unknown as { _connection: { toImpl(of: object): Inside } })._connection.toImpl(outside);

export async function launchFirefox(options: BrowserContextOptions): Promise<BrowserContext> {
  const browser = await firefox.launch({
    channel: 'moz-firefox',
    executablePath: findFirefox()!,
    firefoxUserPrefs: { ...ANSWERS, ...(options.hasTouch && TOUCHED) },
  });
  const session = inside(browser)._browserSession;
  const { send } = session;
  // Playwright chooses light or dark colours for each window, and gives up where Firefox does not know that command yet.
  session.send = async (command, parameters) =>
    command === 'emulation.setMediaFeaturesOverride' ? {} : send.call(session, command, parameters);

  const context = await browser.newContext(options);
  context.close = () => browser.close();
  context.on('page', (page) => {
    const { _session, rawTouchscreen } = inside(page).delegate;
    // Playwright's own does nothing.
    rawTouchscreen.tap = (_, x, y) => {
      const actions = [
        { type: 'pointerMove', x: Math.round(x), y: Math.round(y) },
        { type: 'pointerDown', button: 0 },
        { type: 'pointerUp', button: 0 },
      ];
      const finger = { type: 'pointer', id: 'finger', parameters: { pointerType: 'touch' }, actions };
      return _session.send('input.performActions', { context: _session.sessionId, actions: [finger] });
    };
  });
  return context;
}
