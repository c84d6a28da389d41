/** The colours that a note can have. Answers the number under which the note keeps its colour. */
import { html, type TemplateResult } from 'lit';
import { ScreenController } from '../../core/screens/ScreenController.ts';
import { screen } from '../../core/screens/screen.ts';
import { icon } from '../../kit/icon.ts';
import { type KeyTap, label } from '../../kit/label.ts';
import texts, { colors } from './texts.ts';

interface ColorPickerConfig {
  /**
   * A note may keep its colour as text or as a number, or have none.
   */
  RecordData: { HHNoteColor: string | number | null };
}

export class ColorPickerController extends ScreenController<ColorPickerConfig, string> {
  /**
   * The answer is the key of the tapped button, a colour's number as text, such as "3". A tap
   * without a key leaves the dialog open, and cancel closes it without an answer.
   */
  onColorPickerLabelTap({ key }: Pick<KeyTap, 'key'>): void {
    if (key === 'cancel') this.close();
    else if (key) this.close(key);
  }
}

function colorPickerView(dialog: ColorPickerController): TemplateResult {
  const { tolka } = dialog;
  // The note's value and each number on offer are turned into hex colours and compared as such, so
  // it does not matter here whether the note holds text or a number.
  const chosen = tolka.getHexColor(dialog.config.RecordData.HHNoteColor);
  // Numbers begin at 1 and the list at 0: Blue at index 0 has the key 1, Lilac at index 14 the key
  // 15.
  return html`<div class="colors" role="group" aria-label=${dialog.text(texts.title)} ${label({ tap: dialog.onColorPickerLabelTap })}>
      ${colors.map((name, index) => {
        const color = tolka.getHexColor(index + 1);
        const isChosen = color === chosen;
        return html`<button key=${index + 1} style=${`background: ${color}`} aria-pressed=${isChosen} aria-label=${dialog.text(name)}>
          ${isChosen ? icon('check') : ''}
        </button>`;
      })}
    </div>
    <div class="acts" ${label({ tap: dialog.onColorPickerLabelTap })}>
      <button class="btn" key="cancel">${dialog.text('cancel')}</button>
    </div>`;
}

declare global {
  interface Screens {
    'core-colorpicker': ColorPickerController;
  }
}

export default screen({
  type: 'colorpicker',
  controller: ColorPickerController,
  view: colorPickerView,
  titlebar: { title: texts.title },
});
