/**
 * A paper as it will be printed. From here it goes to the printer, or to somebody else as a PDF file. Documents come by
 * `app.printing`; a paper of a screen's own is opened with its data.
 */
import { html, type TemplateResult } from 'lit';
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
        style="--width: ${drawing.width}px"><div ${paperStrips(drawing)}></div></button>
      <div class="spoken">${linesOf(drawing).map((line) => html`<p>${line}</p>`)}</div>
    </div>
    <div class="foot" ${label({ tap: dialog.onPrintLabelTap })}>
      <button class="btn main" key="print">${icon('print')} ${dialog.text(texts.print)}</button>
    </div>`;
};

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
    option2: 'attachment',
    hideMenuCls: true,
  },
});
