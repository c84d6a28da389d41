/*
 * Draws the share-of-shelf screen and registers it together with its controller. While the
 * controller's page is 'faces', the faces part draws the whole view; otherwise the locations are
 * listed between filter chips and a footer with search, average and save. The view keeps no state
 * of its own: taps on chips and footer, and typed searches, go back to the controller.
 */
import { html, type TemplateResult } from 'lit';
import { screen } from '../../core/screens/screen.ts';
import { label } from '../../kit/label.ts';
import { choiceChips, searchEntry } from '../../kit/parts.ts';
import { percent } from './percent.ts';
import { filters, ShelfSharingController } from './ShelfSharingController.ts';
import texts from './texts.ts';

declare global {
  interface Screens {
    'merch-locationshelfsharing': ShelfSharingController;
  }
}

const shelfSharingView = (sharing: ShelfSharingController): TemplateResult =>
  sharing.page?.name === 'faces' ? sharing.faces.view() : locations(sharing);

/**
 * Chips need at least two locations to be worth showing. Save is left out where faces are counted,
 * and stays disabled while nothing has changed.
 */
function locations(sharing: ShelfSharingController): TemplateResult {
  // An undefined average prints a dash, whereas 0 is a real share and prints as a number.
  const { average } = sharing.measures;
  return html`
    <div class="body">
      ${
        sharing.locations.length > 1
          ? html`<div class="pack chips" ${label({ tap: sharing.onFilterTap })}>${choiceChips(
              sharing.Filter,
              Object.entries(filters).map(([key, { text }]) => ({ key, text: sharing.text(text) })),
            )}</div>`
          : ''
      }
      ${sharing.measures.rows()}
    </div>
    <footer class="foot" ${label({ tap: sharing.onFootTap, input: sharing.onSearchChange })}>
      ${searchEntry('search', sharing.text(texts.search), sharing.searchtext)}
      <div class="acts">
        <div class="figure"><span>${sharing.text(texts.average)}</span>${average === undefined ? '–' : percent(sharing.utils, average)}</div>
        ${sharing.countsFaces ? '' : html`<button class="btn main" key="confirm" ?disabled=${sharing.changed.size === 0}>${sharing.text(texts.save)}</button>`}
      </div>
    </footer>`;
}

export default screen({
  type: 'locationshelfsharing',
  controller: ShelfSharingController,
  view: shelfSharingView,
  titlebar: { title: texts.title, isForVisit: true },
  enableRuntime: true,
});
