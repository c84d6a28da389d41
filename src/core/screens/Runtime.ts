/**
 * The runtime state: which screens with unsaved work are open, with what they were opened and what was entered, so
 * that a restart brings them back. It is written at every entry of some screens, so the text is made only when it is
 * stored.
 */
import type { App } from '../../app.ts';
import type { ScreenController } from './ScreenController.ts';
import type { ScreenConfig } from './screen.ts';

export interface RuntimeEntry {
  /** What the screen was opened with; absent when its code said it all. */
  config?: ScreenConfig;
  /** Place on the screen stack, 0 for the first. */
  index?: number;
  /** Unsaved values by a key of the screen's choice. */
  d: Record<string, object>;
  /** The inner page that was shown. */
  c?: string;
}

/** Comes back as long as a tracking is open, which a device setting says; without one it has nothing to come back for. */
const TRACKING = 'merch-locationtrackingsmart';
/** The place of screens that had none on the stack. */
const LAST = Number.MAX_SAFE_INTEGER;

export class Runtime {
  #app: App;
  #entries: Record<string, RuntimeEntry>;

  constructor(app: App) {
    this.#app = app;
    this.#entries = app.data.settings.getObjectSetting('RuntimeData', {});
  }

  /** A screen keeps its state under its own code, or under a name that it shares with another screen. */
  #codeOf(screen: ScreenController): string {
    return screen.definition.enableRuntimeCode ?? screen.panelCode;
  }

  entry(screen: ScreenController): RuntimeEntry | undefined {
    return this.#entries[this.#codeOf(screen)];
  }

  opened(screen: ScreenController, config: ScreenConfig | undefined): void {
    if (!screen.definition.enableRuntime) return;
    this.#entries[this.#codeOf(screen)] ??= config ? { config: lasting(config), d: {} } : { d: {} };
    this.#save();
  }

  /** An entry under a shared name stays: the other screen may still need it. */
  closed(screen: ScreenController): void {
    if (!(screen.panelCode in this.#entries)) return;
    delete this.#entries[screen.panelCode];
    this.#save();
  }

  restack(panels: readonly ScreenController[]): void {
    let moved = false;
    panels.forEach((screen, index) => {
      const entry = this.#entries[screen.panelCode];
      if (!entry || entry.index === index) return;
      entry.index = index;
      moved = true;
    });
    if (moved) this.#save();
  }

  /** Without data, what was kept under the key is forgotten. */
  add(screen: ScreenController, key: string, data: object | undefined): void {
    const { d } = this.#entryOf(screen);
    if (data) d[key] = data;
    else delete d[key];
    this.#save();
  }

  saveCard(screen: ScreenController, itemId: string): void {
    this.#entryOf(screen).c = itemId;
    this.#save();
  }

  /** Whether unsaved work speaks of what has this id. */
  mentions(id: string): boolean {
    return this.#asText().includes(id);
  }

  /** The screens to reopen at the start, the lowest first. */
  toRestore(): { code: string; config: ScreenConfig }[] {
    const found = Object.entries(this.#entries)
      .filter(([code, entry]) => code !== TRACKING || Object.keys(entry.d).length > 0)
      .map(([code, { config = {}, index = LAST }]) => ({ code, config, index }));
    const isTracking = this.#app.core.getIntSetting('isLocationTrackingOpened', 0) !== 0;
    if (isTracking && !found.some(({ code }) => code === TRACKING)) {
      found.push({ code: TRACKING, config: {}, index: LAST });
    }
    return found.sort((a, b) => a.index - b.index);
  }

  /** Also a screen that was opened without an entry may begin to keep something. */
  #entryOf(screen: ScreenController): RuntimeEntry {
    const code = this.#codeOf(screen);
    const entry = this.#entries[code] ?? { d: {} };
    this.#entries[code] = entry;
    return entry;
  }

  #save(): void {
    this.#app.core.settings.setLater('RuntimeData', () => this.#asText());
  }

  /** Asked for by the next commit. A value that has no text must keep neither it nor the other values from the disk. */
  #asText(): string {
    try {
      return JSON.stringify(this.#entries);
    } catch (error) {
      this.#app.core.messages.logDefect(error);
      for (const { d } of Object.values(this.#entries)) {
        for (const [key, data] of Object.entries(d)) if (!hasText(data)) delete d[key];
      }
      return JSON.stringify(this.#entries);
    }
  }
}

/** The part of a configuration that can come back. The opener, his stores and callbacks end with the app. */
function lasting(config: ScreenConfig): ScreenConfig {
  return Object.fromEntries(Object.entries(config).filter(([, value]) => isPlain(value) && hasText(value)));
}

const isPlain = (value: unknown): boolean =>
  typeof value !== 'object' ||
  value === null ||
  [Object.prototype, Array.prototype, null].includes(Object.getPrototypeOf(value));

function hasText(value: unknown): boolean {
  try {
    return JSON.stringify(value) !== undefined;
  } catch {
    return false;
  }
}
