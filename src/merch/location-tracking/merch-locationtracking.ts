/*
 * Draws the shelves of a visit, each with its stage and two keys, one for the look before filling
 * and one for the look after. The views hold no state: rows, search text and page come from the
 * controller, and taps and typed text go back to it. Once a shelf is entered and the page is no
 * longer 'locations', the drawing passes to the controller's own items part.
 */
import { html, type TemplateResult } from 'lit';
import { screen } from '../../core/screens/screen.ts';
import { icon } from '../../kit/icon.ts';
import { label } from '../../kit/label.ts';
import { list } from '../../kit/list.ts';
import { blank, searchOrScan } from '../../kit/parts.ts';
import { marked } from '../../kit/search.ts';
import { Stage } from '../tracking/shop.ts';
import { LocationTrackingController, type StagedLocation } from './LocationTrackingController.ts';
import texts from './texts.ts';

declare global {
  interface Screens {
    'merch-locationtracking': LocationTrackingController;
  }
}

const locationTrackingView = (tracking: LocationTrackingController): TemplateResult =>
  tracking.page?.name === 'locations' ? locations(tracking) : tracking.items.view();

/**
 * The second argument of enter is true for the look after filling. The two keys say it outright; a
 * tap elsewhere on the row goes by the stage, so an open shelf gets the look before and one being
 * filled or done gets the look after.
 */
const locations = (tracking: LocationTrackingController): TemplateResult => html`
  <div class="body">${list({
    rows: tracking.found,
    key: ({ LocationID }) => LocationID,
    row: (location) => locationRow(tracking, location),
    tap: ({ key, record }) =>
      tracking.enter(
        record,
        key === 'trackAfterButton' || (key !== 'trackBeforeButton' && record.stage !== Stage.open),
      ),
    blank: blank('search', tracking.text('nothingFound')),
  })}</div>
  <footer class="foot" ${label({ tap: tracking.onLocationFootTap, input: tracking.onLocationSearchFieldChange })}>
    ${searchOrScan('locationSearch', tracking.text(texts.searchShelf), tracking.searchtext, tracking.text(texts.scan))}
  </footer>`;

/** The next step of each shelf stands out. */
function locationRow(tracking: LocationTrackingController, location: StagedLocation): TemplateResult {
  const { stage } = location;
  const name = tracking.lan(location, 'LocationDesc');
  // An open shelf has 'before' marked and 'after' disabled; one being filled has both enabled and
  // 'after' marked; a done one has only 'after' enabled and neither marked. The shelf's name goes
  // into the aria-label because the same two texts recur in every row.
  const key = (of: string, text: string, isNext: boolean, isPossible: boolean) =>
    html`<button class="chip ${isNext ? 'main' : ''}" key=${of} ?disabled=${!isPossible} aria-label=${`${text}: ${name}`}>${text}</button>`;
  // The state text is picked with stage - 1, so stage 1 reads 'Not looked at' and stage 3 'Done'.
  // The order of that array has to follow the numbers of Stage.
  return html`<div>
    <button class="row ${stage === Stage.done ? 'past' : ''}" key="location">
      ${icon('shelf', 'lead')}<span class="name">${marked(name, tracking.searchtext)}</span>
      <span class="end state">${tracking.text([texts.open, texts.isBefore, texts.isDone][stage - 1]!)}</span>
      <span class="meta"><span>${tracking.text('itemCount', location.items.length)}</span></span>
    </button>
    <div class="chips">
      ${key('trackBeforeButton', tracking.text(texts.before), stage === Stage.open, stage !== Stage.done)}
      ${key('trackAfterButton', tracking.text(texts.after), stage === Stage.before, stage !== Stage.open)}
    </div>
  </div>`;
}

export default screen({
  type: 'locationtracking',
  controller: LocationTrackingController,
  view: locationTrackingView,
  titlebar: { title: texts.title, isForVisit: true },
  enableRuntime: true,
});
