/** The usual form of what the general message box asks: a heading, where wanted a few words more, and the keys. */
import { html, nothing, type TemplateResult } from 'lit';
import type { NewMessageBoxController } from './core-newmessagebox.ts';

/**
 * The words are texts under the template's name, as those of any message: `RedemptionProcess`, `RedemptionProcess.more`
 * and for each key its caption, `RedemptionProcess.button2`. The main key comes last. What else is asked stands in
 * between: see `entries.ts`.
 */
export function question(
  box: NewMessageBoxController,
  keys: readonly string[],
  params: readonly unknown[] = [],
  entries: unknown = nothing,
): TemplateResult {
  const { core, config } = box;
  const name = config.tplMessage;
  const more = core.locale.getMore(name, params);
  const caption = (key: string): string =>
    core.locale.findText(`${name}.${key}`) ?? box.text(key === 'ok' ? 'OK' : key);
  return html`<h2>${box.text(name, ...params)}</h2>
    ${more ? html`<p class="lines">${more}</p>` : nothing}
    ${entries}
    <div class="acts">
      ${keys.map((key, index) => {
        const isMain = index === keys.length - 1;
        return html`<button type="button" class="btn ${isMain ? 'main' : ''}" key=${key} ?submitButton=${isMain}>${caption(key)}</button>`;
      })}
    </div>`;
}
