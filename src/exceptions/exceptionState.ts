/** How it stands with exceptions, told alike on all screens: when they have to be settled, or what has become of them. */
import { html, nothing, type TemplateResult } from 'lit';
import type { InLanguages } from '../base/names.ts';
import type { TrackedException } from '../core/product/exceptions.ts';
import type { ScreenController } from '../core/screens/ScreenController.ts';
import type { Transaction } from '../data/database/Transaction.ts';
import { compareValues } from '../data/RecordStore.ts';
import { namesAs, sql } from '../data/sql.ts';
import { Importance } from '../data/tables/exceptions.ts';
import { icon } from '../kit/icon.ts';
import { isOpen } from './targets.ts';
import texts from './texts.ts';

interface State extends InLanguages<'Status'> {
  StatusID: number;
}
const STATES = sql<State>`SELECT TaskStatusID AS StatusID, ${namesAs('TaskStatus', 'Status')} FROM bfrdTaskStatus`;

/** The company names the states of exceptions and tasks. What is listed knows its own, and these are for what asks for one. */
export type States = ReadonlyMap<number, State>;
export const readStates = async (tx: Transaction): Promise<States> =>
  new Map((await tx.getKept(STATES)).map((state) => [state.StatusID, state]));

/** `status` is a value of `TaskStatus`. */
export const stateName = (screen: ScreenController & { states: States }, status: number): string =>
  screen.lan(screen.states.get(status) ?? {}, 'Status');

/** When the first of them has to be settled, and whether one is important; or what has become of them. */
export function stateOf(
  screen: ScreenController,
  exceptions: readonly [TrackedException, ...TrackedException[]],
): TemplateResult {
  const open = exceptions.filter(isOpen);
  if (open.length === 0) return html`<span>${screen.lan(exceptions[0], 'Status')}</span>`;
  const [{ ExceptionDueDate, isOverdue }] = open.toSorted((a, b) =>
    compareValues(a.ExceptionDueDate, b.ExceptionDueDate),
  ) as [TrackedException];
  const due = screen.text(isOverdue ? texts.wasDue : texts.due, screen.utils.daysAgo(ExceptionDueDate));
  const isImportant = open.some((one) => one.ExceptionImportanceID === Importance.high);
  return html`<span class=${isOverdue ? 'state warn' : ''}>${isOverdue ? icon('due') : nothing}${due}</span>
    ${isImportant ? html`<span class="state bad">${icon('warn')}${screen.text(texts.important)}</span>` : nothing}`;
}
