/**
 * Finds the screen of a code. Screens are modules named like their code (`core-login.ts`), the only files with a hyphen in their
 * names, and are loaded when they are first opened. On a desktop the module whose name ends in `Desktop` is taken where there is one.
 */
import { idle } from '../../base/async.ts';
import messageBox from '../messages/core-messagebox.ts';
import type { ScreenDefinition } from './screen.ts';

const modules = import.meta.glob<{ default: ScreenDefinition }>([
  '/src/**/*-*.ts',
  '!/src/**/*.test.ts',
  '!/src/core/messages/core-messagebox.ts',
]);

const screens = new Map(
  Object.entries(modules).map(([path, load]) => [path.slice(path.lastIndexOf('/') + 1, -'.ts'.length), load]),
);

/** Loaded with the app: a notice must be possible when nothing more can be loaded. */
const always: Readonly<Record<string, ScreenDefinition>> = { 'core-messagebox': messageBox };

export async function findScreen(
  screenType: string,
  isDesktop: boolean,
): Promise<ScreenDefinition | undefined> {
  if (Object.hasOwn(always, screenType)) return always[screenType];
  const load = (isDesktop ? screens.get(`${screenType}Desktop`) : undefined) ?? screens.get(screenType);
  return (await load?.())?.default;
}

/** The screens of every working day. */
const EVERY_DAY: readonly (keyof Screens)[] = ['tolka-customerlist', 'sales-invoice'];

/**
 * Loads what every working day needs before it is asked for, so that the first tap on it is answered as fast as the next ones.
 * It happens while the user has nothing to wait for, one thing after another.
 */
export async function loadAhead(isDesktop: boolean): Promise<void> {
  for (const code of EVERY_DAY) {
    await idle();
    // Without a network, and before everything is stored, it fails: whoever opens the screen hears of it.
    await findScreen(code, isDesktop).catch(() => {});
  }
}
