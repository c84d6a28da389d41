/** What was found of the company's goods in a shop. Behind an item are its serials or dates, and from there one goes on to the next one. */
import { html, type TemplateResult } from 'lit';
import { texts as textsOf } from '../../base/translations.ts';
import { screen } from '../../core/screens/screen.ts';
import { OpenedDocument } from '../../documents/saved/OpenedDocument.ts';
import { SavedViewerController } from '../../documents/saved/SavedViewerController.ts';
import { paperFilters, paperLines, savedViewerView } from '../../documents/saved/savedViewerView.ts';
import { icon } from '../../kit/icon.ts';
import { type KeyTap, label } from '../../kit/label.ts';
import { list, type RecordTap } from '../../kit/list.ts';
import { blank } from '../../kit/parts.ts';
import { marked } from '../../kit/search.ts';
import type { PrintRow } from '../../printing/printData.ts';
import { type FoundItem, foundLists, foundLook } from '../distributionLook.ts';
import distributions from '../kinds/distributions.ts';
import texts from './texts.ts';

const names = textsOf({
  previous: ['Previous item', 'الصنف السابق', 'Article précédent'],
  next: ['Next item', 'الصنف التالي', 'Article suivant'],
});

interface ViewDistributionConfig {
  DistType: number;
  DistNumber: string;
}

/**
 * Two pages share this controller: items lists the lines of opened, and item shows behind, a
 * second document made from one of those lines. #show sets item and behind together and runs
 * before the item page opens; the non-null assertions below rely on that.
 */
class ViewDistributionController extends SavedViewerController<ViewDistributionConfig> {
  readonly kinds = [distributions];
  /** The item whose serials or dates are shown, and those. */
  item: FoundItem | undefined;
  behind: OpenedDocument | undefined;

  named({ DistNumber, DistType }: ViewDistributionConfig) {
    return { VouTypeID: DistType, VouNumber: DistNumber };
  }

  override async initPanel(): Promise<unknown> {
    // The base class goes first, since it may refuse the panel; then no page is opened and its
    // answer is handed on.
    const refused = await super.initPanel();
    if (!refused) this.openPage({ name: 'items', titlebar: this.titlebar });
    return refused;
  }

  onDistributionListItemTap = ({ record }: RecordTap<PrintRow>): void => {
    // The title and the page's content are read from item and behind, so these are set before the
    // page opens.
    this.#show(record as FoundItem);
    this.openPage({ name: 'item', titlebar: this.#titlebarOfItem });
  };

  /** The next item of which serials or dates were told, or the one before. */
  beside(by: 1 | -1): FoundItem | undefined {
    // These are the rows the list holds now, so after a search the steps stay within what was
    // found.
    const items = this.opened.store.rows as readonly FoundItem[];
    // Compares by identity: item has to be the very row object from the store, not a copy.
    const at = items.indexOf(this.item!);
    // Both ways put the nearest first. With four rows and the third shown, next looks at the
    // fourth, and previous at the second and then the first.
    const others = by === 1 ? items.slice(at + 1) : items.slice(0, at).reverse();
    return others.find(({ found }) => found.length > 0);
  }

  onDistributionItemDetailsTap = ({ key }: KeyTap): void => {
    // Any key but next counts as a step back.
    const item = this.beside(key === 'next' ? 1 : -1);
    if (!item) return;
    this.#show(item);
    // The item page is already open, so just its title is replaced; one tap on back still leads to
    // the list.
    this.titlebar = this.#titlebarOfItem;
  };

  /** The place that he looks at stays the same, unless there is nothing of the item. */
  #show(item: FoundItem): void {
    const { document, kind } = this.opened;
    const look = foundLook(item);
    const paper = foundLists(item);
    // Read before behind is replaced below, as it is the place shown for the item that is being
    // left.
    const before = this.behind?.part.list;
    const filled = look.parts.filter(({ list }) => paper[list]!.length > 0);
    this.item = item;
    this.behind = new OpenedDocument(this, { document, kind, look, paper });
    // From milk on the shelf to a dispenser found just in the store room, Shelf is not among the
    // filled parts, so the first filled one, Store room, is turned to. At least one part has to be
    // filled; rows with an empty found can be neither tapped nor stepped to.
    this.behind.turnTo(filled.find(({ list }) => list === before) ?? filled[0]!);
  }

  get #titlebarOfItem() {
    // Keeps the rest of the screen's titlebar, such as the search, and replaces the title with the
    // item's name.
    return { ...this.definition.titlebar, title: this.lan(this.item!, 'ItemName') };
  }

  /**
   * The document in sight, so that typing on the item page searches its serials or dates and
   * leaves the list behind it as it was.
   */
  get #shown(): OpenedDocument {
    return this.page?.name === 'item' ? this.behind! : this.opened;
  }

  override geTitlebarSearchData(text: string): void {
    this.#shown.search(text);
  }

  override changeLanguage(): void {
    // The item's name is fixed text in the titlebar, so it is built again, after the base class
    // has changed over.
    super.changeLanguage();
    if (this.page?.name === 'item') this.titlebar = this.#titlebarOfItem;
  }
}

function viewDistributionView(viewer: ViewDistributionController): TemplateResult {
  const { opened } = viewer;
  // The page decides the view; the item page needs behind, which is set by then.
  if (viewer.page?.name === 'item') return itemView(viewer);
  return savedViewerView(viewer, {
    lines: list({
      store: opened.store,
      row: (item) => itemRow(viewer, item as FoundItem),
      key: ({ ItemID }) => Number(ItemID),
      tap: viewer.onDistributionListItemTap,
      seek: opened.seek,
      blank: blank('search', viewer.text('nothingFound')),
    }),
  });
}

function itemRow(viewer: ViewDistributionController, item: FoundItem): TemplateResult {
  // The opened part words the line, and meta may be absent, which leaves that span empty.
  const { end, meta = [], name } = viewer.opened.part.line(viewer, item);
  const content = html`<span class="name">${marked(name, viewer.opened.typed)}</span>
    <span class="end">${end}</span><span class="meta">${meta.map((part) => html`<span>${part}</span>`)}</span>`;
  // Without dates or serials the row is plain text and no button, which keeps #show from an item
  // with nothing to turn to.
  return item.found.length > 0
    ? html`<button class="row" key="ItemDetails">${content}</button>`
    : html`<div class="row">${content}</div>`;
}

function itemView(viewer: ViewDistributionController): TemplateResult {
  const behind = viewer.behind!;
  // The button asks the same beside as the tap does, so it is disabled exactly when a tap would
  // find no item.
  const step = (key: 'previous' | 'next', by: 1 | -1) =>
    html`<button class="btn" key=${key} ?disabled=${!viewer.beside(by)} aria-label=${viewer.text(names[key])}>${icon(key)}</button>`;
  return html`${paperFilters(viewer, behind)}
    <div class="body">${paperLines(viewer, behind)}</div>
    <footer class="foot" ${label({ tap: viewer.onDistributionItemDetailsTap })}>
      <div class="acts">${step('previous', -1)}${step('next', 1)}</div>
    </footer>`;
}

declare global {
  interface Screens {
    'sales-viewdistribution': ViewDistributionController;
  }
}

export default screen({
  type: 'viewdistribution',
  controller: ViewDistributionController,
  view: viewDistributionView,
  titlebar: { title: texts.shopCheck, option2: 'titlebarSearch' },
});
