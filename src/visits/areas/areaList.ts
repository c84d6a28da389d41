/**
 * A tree of areas to tap on: the name chooses, the arrow behind it shows what lies in the area.
 *
 *   html`<div class="body">${areaList(screen, { tree, typed, tap: screen.onSelectAreaListItemTap })}</div>`
 */
import { html, nothing, type TemplateResult } from 'lit';
import type { ScreenController } from '../../core/screens/ScreenController.ts';
import { icon } from '../../kit/icon.ts';
import { list, type RecordTap } from '../../kit/list.ts';
import { blank, tick } from '../../kit/parts.ts';
import { marked } from '../../kit/search.ts';
import { type Area, type AreaTree, pathOf } from './AreaTree.ts';
import texts from './texts.ts';

interface AreaListOptions {
  tree: AreaTree;
  /** What the tree is searched for. */
  typed?: string;
  /** Called with the key "area" when the user has chosen one. */
  tap: (event: RecordTap<Area>) => unknown;
}

export const areaList = (screen: ScreenController, { tree, typed = '', tap }: AreaListOptions): unknown =>
  list({
    store: tree.store,
    row: areaRow(screen, typed),
    key: ({ GeoID, GeoLevelNo }) => `${GeoID}_${GeoLevelNo}`,
    name: (area) => screen.lan(area, 'GeoDesc'),
    tap: ({ key, record }) => (key === 'unfold' ? tree.unfold(record) : tap.call(screen, { key, record })),
    blank: typed
      ? blank('search', screen.text(texts.nothingFound), screen.text(texts.nothingFoundHint))
      : blank('pin', screen.text(texts.none)),
  });

const areaRow =
  (screen: ScreenController, typed: string) =>
  (area: Area): TemplateResult => {
    const name = screen.lan(area, 'GeoDesc');
    return html`<div class="branch" style=${`--depth: ${pathOf(area).length - 1}`}>
    <button class="row" role="checkbox" aria-checked=${area.Checked === 1} key="area">
      ${tick(area.Checked === 1)}<span class="name">${marked(name, typed)}</span>
    </button>
    ${
      area.ChildsData.length > 0
        ? html`<button class="tool" key="unfold" aria-expanded=${area.isOpen}
            aria-label=${screen.text(texts.within, name)}>${icon('next')}</button>`
        : nothing
    }
  </div>`;
  };
