/**
 * Finds the screen of a code. Screens are modules named like their code (`core-login.ts`), loaded when they are first
 * opened. On a desktop the module whose name ends in `Desktop` is taken where there is one.
 */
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
]);

const screens = new Map(
  Object.entries(modules).map(([path, load]) => [path.slice(path.lastIndexOf('/') + 1, -'.ts'.length), load]),
);

export async function findScreen(
  screenType: string,
  isDesktop: boolean,
): Promise<ScreenDefinition | undefined> {
  const load = (isDesktop ? screens.get(`${screenType}Desktop`) : undefined) ?? screens.get(screenType);
  return (await load?.())?.default;
}
