/** What a document prints, for tests: the request that the print screen gets. It has to have all that the company's layout shows. */
import { expect, vi } from 'vitest';
import { missingFields } from '../../sandbox/papers/missingFields.ts';
import type { TestApp } from '../../tests/app.ts';
import type { PrintRequest } from './printData.ts';

/** `paperOf(t, () => t.app.printing.print(record))`; nothing where it was refused. */
export async function paperOf(t: TestApp, print: () => Promise<unknown>): Promise<PrintRequest | undefined> {
  const addPanel = vi.spyOn(t.app.core, 'addPanel').mockResolvedValue(undefined);
  await t.run(print);
  const request = addPanel.mock.lastCall?.[1] as PrintRequest | undefined;
  addPanel.mockRestore();
  if (request) expect(missingFields(request.LayoutDocID, request.printData)).toEqual([]);
  return request;
}
