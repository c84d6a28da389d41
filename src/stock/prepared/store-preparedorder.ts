/*
 * Draws and registers the screen for counting a prepared order, with the controller's progress
 * shown above its own item list.
 */
import { html, nothing, type TemplateResult } from 'lit';
import { screen } from '../../core/screens/screen.ts';
import { icon } from '../../kit/icon.ts';
import { num } from '../../kit/number.ts';
import { scale } from '../../kit/parts.ts';
import { PreparedOrderController } from './PreparedOrderController.ts';
import texts from './texts.ts';

/** The count against what was prepared leads; the lines below say where it differs. */
function preparedOrderView(order: PreparedOrderController): TemplateResult {
  // The figure shows counted, while the scale follows found: 8 found of 10 prepared fills it to
  // 80. With nothing prepared it stays at 0, which avoids a division by zero.
  const { counted, differing, found, prepared } = order.progress;
  const name = order.text(texts.counted);
  return html`${order.items.view({
    above: html`<div class="pack"><div>
      <div class="sum">
        <div class="figure hero"><span>${name}</span>${num(counted, order.text(texts.ofPrepared, prepared))}</div>
        ${differing > 0 ? html`<span class="state warn">${icon('warn')}${order.text(texts.differ, differing)}</span>` : nothing}
      </div>
      ${scale(name, prepared > 0 ? (found / prepared) * 100 : 0)}
    </div></div>`,
  })}`;
}

declare global {
  interface Screens {
    'store-preparedorder': PreparedOrderController;
  }
}

export default screen({
  type: 'preparedorder',
  controller: PreparedOrderController,
  view: preparedOrderView,
  titlebar: { title: texts.preparedLoad },
  enableRuntime: true,
});
