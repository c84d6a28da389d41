/**
 * Finds the screen of a code. Screens are modules named like their code (`core-login.ts`), loaded when they are first
 * opened. On a desktop the module whose name ends in `Desktop` is taken where there is one.
 */
import messageBox from '../messages/core-messagebox.ts';
import type { ScreenDefinition } from './screen.ts';

const modules = import.meta.glob<{ default: ScreenDefinition }>([
  '/src/**/core-*.ts',
  '/src/**/tolka-*.ts',
  '/src/**/store-*.ts',
  '/src/**/sales-*.ts',
  '/src/**/merch-*.ts',
  '/src/**/survey-*.ts',
  '/src/**/supervisor-*.ts',
  '/src/**/notifications-*.ts',
  '/src/**/taskmanagement-*.ts',
  '/src/**/exceptionmanagement-*.ts',
  '/src/**/scoreboardmanagement-*.ts',
  '/src/**/foil-*.ts',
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
