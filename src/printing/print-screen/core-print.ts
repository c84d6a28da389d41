/**
 * A paper as it will be printed. From here it goes to the printer, or to somebody else as a PDF file. Documents come by
 * `app.printing`; a paper of a screen's own is opened with its data.
 */
import { html, type TemplateResult } from 'lit';
import { guard } from 'lit/directives/guard.js';
import { screen } from '../../core/screens/screen.ts';
import { icon } from '../../kit/icon.ts';
import { label } from '../../kit/label.ts';
import { linesOf } from '../drawing/Drawing.ts';
import { PrintController } from './PrintController.ts';
import { paperStrips } from './paperStrips.ts';
import texts from './texts.ts';

const printView = (dialog: PrintController): TemplateResult => {
  const { drawing, isZoomed } = dialog;
  return html`<div class="body desk" ${label({ tap: dialog.onPrintLabelTap })}>
      <button class="paper" key="paper" aria-label=${dialog.text(texts.zoom)} aria-pressed=${isZoomed}
        style="--width: ${drawing.width}px" @click=${keepPlace}><div ${paperStrips(drawing)}></div></button>
      <div class="spoken">${guard([drawing], () => linesOf(drawing).map((line) => html`<p>${line}</p>`))}</div>
    </div>
    <div class="foot" ${label({ tap: dialog.onPrintLabelTap })}>
      <div class="acts">
        <button class="btn" key="attachment">${icon('share')} ${dialog.text(texts.share)}</button>
        <button class="btn main" key="print">${dialog.text(texts.print)}</button>
      </div>
    </div>`;
};

/** What was tapped stays under the finger while the paper grows or shrinks. */
function keepPlace({ clientX, clientY, currentTarget, detail }: MouseEvent): void {
  // A key of the keyboard points nowhere.
  if (detail === 0) return;
  const paper = currentTarget as HTMLElement;
  const before = paper.getBoundingClientRect();
  const resized = new ResizeObserver(() => {
    const after = paper.getBoundingClientRect();
    const growth = after.width / before.width;
    if (growth === 1) return;
    resized.disconnect();
    paper.parentElement?.scrollBy(
      after.left + (clientX - before.left) * growth - clientX,
      after.top + (clientY - before.top) * growth - clientY,
    );
  });
  resized.observe(paper);
}

declare global {
  interface Screens {
    'core-print': PrintController;
  }
}

export default screen({
  type: 'print',
  controller: PrintController,
  view: printView,
  titlebar: {
    title: texts.title,
    hideMenuCls: true,
  },
});
