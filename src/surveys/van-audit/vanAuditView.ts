/** Draws the salesmen, and the figures of one van. */
import { html, nothing, type TemplateResult } from 'lit';
import { icon } from '../../kit/icon.ts';
import { label } from '../../kit/label.ts';
import { list } from '../../kit/list.ts';
import texts from './texts.ts';
import { type FigureName, figures } from './VanAudit.ts';
import type { VanAuditSalesmanController as Screen } from './VanAuditSalesmanController.ts';

/**
 * Only the page named 'audit' shows a single van. Every other name, and having no page at all,
 * falls back to the list of salesmen.
 */
export const vanAuditView = (screen: Screen): TemplateResult =>
  screen.page?.name === 'audit' ? auditPage(screen) : salesmenPage(screen);

/**
 * The list stays complete: an audited salesman keeps his row and is only marked. Save is disabled
 * while nothing has changed and the audit is not complete, so either one changed salesman or a
 * complete audit is enough to enable it.
 */
function salesmenPage(screen: Screen): TemplateResult {
  const { audit } = screen;
  return html`<div class="body">
      <div class="pack"><div class="figure">
        <span>${screen.text(texts.ofAll, audit.audited.length, audit.salesmen.length)}</span>
        <h2 class="asked">${screen.text(texts.vans)}</h2>
      </div></div>
      ${list({
        rows: audit.salesmen,
        key: ({ SupervisorOwnerID }) => SupervisorOwnerID,
        row: (salesman) => {
          const isAudited = audit.isAudited(salesman);
          return html`<button class="row ${isAudited ? 'past' : ''}" key="salesman">
            <span class="name"><bdi>${screen.lan(salesman, 'SupervisorOwnerDesc')}</bdi></span>
            ${isAudited ? html`<span class="end state">${icon('check')}${screen.text(texts.audited)}</span>` : nothing}
          </button>`;
        },
        tap: screen.onItemListItemTap,
      })}
    </div>
    <footer class="foot" ${label({ tap: screen.onFootTap })}>
      <button class="btn main" key="confirmButton" ?disabled=${audit.changed.length === 0 && !audit.isComplete}>${screen.text(texts.save)}</button>
    </footer>`;
}

/**
 * The figures to count are buttons keyed by the name of the figure, and those that the company
 * tells are plain rows that cannot be tapped. A row is lit only while the keypad has a record and
 * stands on that same field.
 */
function auditPage(screen: Screen): TemplateResult {
  const { salesman } = screen;
  // One answer serves both uses below, so the buttons are disabled exactly when the note that
  // explains it is shown.
  const isLocked = screen.isLocked(salesman);
  // The two filters are opposites, so each figure lands in exactly one of the two parts.
  const told = figures.filter(({ isTold }) => isTold);
  const counted = figures.filter(({ isTold }) => !isTold);
  return html`<div class="body" ${label({ tap: screen.onAuditCheckLabelTap })}>
      <h2 class="head">${screen.text(texts.counted)}</h2>
      ${counted.map(({ name }) => {
        const { fieldName, itemRecord } = screen.keypad;
        const isOn = itemRecord !== undefined && fieldName === name;
        return html`<button class="row ${isOn ? 'on' : ''}" key=${name} ?disabled=${isLocked}>
          <span class="name">${screen.text(texts[name])}</span><span class="end entered">${amount(screen, name)}</span>
        </button>`;
      })}
      ${isLocked ? html`<p class="pack quiet">${screen.text(texts.savedToday)}</p>` : nothing}
      <h2 class="head">${screen.text(texts.told)}</h2>
      ${told.map(
        ({ name }) => html`<div class="row">
          <span class="name">${screen.text(texts[name])}</span><span class="end">${amount(screen, name)}</span>
        </div>`,
      )}
    </div>
    <footer class="foot" ${label({ tap: screen.onFootTap })}><div class="acts">
      <button class="btn" key="Refresh">${icon('sync')}${screen.text('refresh')}</button>
      <button class="btn main" key="done">${screen.text('done')}</button>
    </div></footer>`;
}

/**
 * Null means that there is no figure and is drawn as a dash. A figure of 0 is a real amount and
 * goes through utils.money, so the two must not be merged into one test for falsy values.
 */
const amount = ({ salesman, utils }: Screen, name: FigureName) => {
  const value = salesman[name];
  return value === null ? '–' : utils.money(value);
};
