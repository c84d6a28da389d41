/** What a document prints, for tests: the request that the print screen gets. */
import { vi } from 'vitest';
import type { TestApp } from '../../tests/app.ts';
import type { PrintRequest } from './printData.ts';

/** `paperOf(t, () => t.app.printing.print(record))`; nothing where it was refused. */
export async function paperOf(t: TestApp, print: () => Promise<void>): Promise<PrintRequest | undefined> {
  const addPanel = vi.spyOn(t.app.core, 'addPanel').mockResolvedValue(undefined);
  await t.run(print);
  const request = addPanel.mock.lastCall?.[1] as PrintRequest | undefined;
  addPanel.mockRestore();
  return request;
}
