/** The screens from which a warehouse chooses an order, alike but for what is done with it. */
import { html, type TemplateResult } from 'lit';
import { toDMYString } from '../../base/dates.ts';
import { type ScreenDefinition, screen } from '../../core/screens/screen.ts';
import { icon } from '../../kit/icon.ts';
import { label } from '../../kit/label.ts';
import { list } from '../../kit/list.ts';
import { blank } from '../../kit/parts.ts';
import { marked } from '../../kit/search.ts';
import { PendingOrdersController } from './PendingOrdersController.ts';
import { type StageName, stages } from './stages.ts';
import texts from './texts.ts';
import type { WarehouseOrder } from './warehouseRows.ts';
import { isUnload } from './warehouseService.ts';

/**
 * Builds a list screen for one stage by deriving a controller class that has the stage fixed in
 * it. With isAtOnce the same stage gets another title and a controller that accepts on the tap,
 * which is how one stage serves two screens.
 */
export const pendingOrders = (type: string, stageName: StageName, isAtOnce = false): ScreenDefinition =>
  screen({
    type,
    controller: class extends PendingOrdersController {
      /**
       * On the right stands the parameter, not the field. Fields of a derived class are set after
       * the base constructor has run, so that constructor cannot read either of them.
       */
      readonly stageName = stageName;
      override readonly isAtOnce = isAtOnce;
    },
    view: pendingOrdersView,
    titlebar: { title: isAtOnce ? texts.atOnce : stages[stageName].title, option2: 'titlebarSearch' },
  });

function pendingOrdersView(screen: PendingOrdersController): TemplateResult {
  const { FilterValue, onListLabelTap: tap, orders, stage, typed } = screen;
  // The key is also the filter value, so the chip whose key equals FilterValue shows as pressed.
  const chip = (key: typeof FilterValue, text: string) =>
    html`<button class="chip" key=${key} aria-pressed=${FilterValue === key}>${text}</button>`;
  // Type and number together identify an order, so a load and an unload with the same number
  // remain two rows. An empty list says that nothing was found if something is typed, and
  // otherwise what the stage has to say, such as 'Nothing to pick'.
  return html`<div class="chips" role="group" aria-label=${screen.text(texts.kinds)} ${label({ tap })}>
      ${chip('All', screen.text(texts.all))} ${chip('AutoLoad', screen.text(texts.loads))} ${chip('AutoUnload', screen.text(texts.unloads))}
    </div>
    <div class="body">${list({
      store: orders,
      key: ({ StockIONumber, StockIOType }) => `${StockIOType} ${StockIONumber}`,
      row: (order) => orderRow(screen, order),
      tap: screen.onOrderTap,
      blank: typed
        ? blank('search', screen.text('nothingFound'))
        : blank('warehouse', screen.text(stage.nothing), screen.text(stage.hint)),
    })}</div>
    <footer class="foot" ${label({ tap })}>
      <div class="acts"><button class="btn" key="Refresh">${icon('sync')}${screen.text(texts.refresh)}</button></div>
    </footer>`;
}

function orderRow(screen: PendingOrdersController, order: WarehouseOrder): TemplateResult {
  // Name and number are marked where they match the typed text; the date and the item count are
  // not.
  return html`<button class="row" key="order">
    ${icon(isUnload(order) ? 'down' : 'up', 'lead')}
    <span class="name">${marked(screen.lan(order, 'OwnerDesc'), screen.typed)}</span>
    <span class="meta"><span>${marked(order.StockIONumber, screen.typed)} · ${toDMYString(order.SRLoadDate)}</span>
      ${screen.text('itemCount', order.ItemCount)}</span>
  </button>`;
}
