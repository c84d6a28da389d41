/** What goes wrong inside an app while tests tap: errors that it reports to its engineers. */
import { vi } from 'vitest';
import type { App } from '../src/app.ts';
import { Messages } from '../src/core/messages/Messages.ts';
import { isFull } from '../src/platform/storage/Storage.ts';

export interface Defects {
  found: unknown[];
  end(): void;
}

/** A killed app may fail as it likes, and a full device is told to the user. */
export function watchDefects(running: () => App | undefined): Defects {
  const found: unknown[] = [];
  const logged = vi.spyOn(Messages.prototype, 'logDefect').mockImplementation(function (
    this: Messages,
    error,
  ) {
    const app = running();
    if ((!app || this === app.core.messages) && !isFull(error)) found.push(error);
  });
  return { found, end: () => logged.mockRestore() };
}
