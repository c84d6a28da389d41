/*
 * Draws the unsent and sent pictures as two tabs, with the tiles and keys of the list in `shown`
 * below them. It keeps no state of its own: the controller supplies the lists and the chosen tab,
 * and taps go back to it through the handlers on the pack and the foot. The send key needs the
 * unsent tab and at least one picture there.
 */
import { html, nothing, type TemplateResult } from 'lit';
import { icon } from '../../kit/icon.ts';
import { label } from '../../kit/label.ts';
import { tabs } from '../../kit/parts.ts';
import type { EmergencyPicturesController } from './EmergencyPicturesController.ts';
import texts from './texts.ts';

export function emergencyPicturesView(screen: EmergencyPicturesController): TemplateResult {
  const { chosen, sent, shown, unsent } = screen;
  const isSent = chosen === 'SendImage';
  // Three unsent pictures give `To send (3)`; an empty list leaves the bare text.
  const name = (text: string, count: number) => (count > 0 ? `${text} (${count})` : text);
  return html`
    <div class="body">
      <div class="pack" ${label({ tap: screen.onViewTap })}>
        ${tabs(screen.text(texts.title), chosen, [
          { key: 'UnSentImage', text: name(screen.text(texts.toSend), unsent.pictures.length) },
          { key: 'SendImage', text: name(screen.text(texts.sent), sent.pictures.length) },
        ])}
      </div>
      ${shown.tiles()}
    </div>
    <footer class="foot" ${label({ tap: screen.onFootTap })}><div class="acts">
      ${shown.keys()}
      ${
        isSent || unsent.pictures.length === 0
          ? nothing
          : html`<button class="btn main" key="DoSendImage">${icon('up')}${screen.text(texts.sendNow)}</button>`
      }
    </div></footer>`;
}
