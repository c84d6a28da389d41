/**
 * Loads what every working day needs before it is asked for, so that the first tap on it is answered as fast as the next ones.
 * It happens while the user has nothing to wait for, one thing after another.
 */
import { idle } from '../../base/async.ts';
import { findScreen } from './registry.ts';

const EVERY_DAY: readonly (keyof Screens)[] = ['tolka-customerlist', 'sales-invoice'];

export async function loadAhead(isDesktop: boolean): Promise<void> {
  for (const code of EVERY_DAY) {
    await idle();
    // Without a network, and before everything is stored, it fails: whoever opens the screen hears of it.
    await findScreen(code, isDesktop).catch(() => {});
  }
}
