/** How a feature draws what the general message box asks for it. */
import { html, nothing, type TemplateResult } from 'lit';
import type { ScreenController } from '../screens/ScreenController.ts';
import type { NewMessageBoxController } from './core-newmessagebox.ts';

/**
 * What dialogs show that are drawn by the feature that opens them, such as the general message box. A template is a view
 * with a name, and stands beside the texts of its feature:
 *
 *   templates({
 *     RedemptionProcess: (box: NewMessageBoxController<Coupons>) =>
 *       question(box, ['button1', 'button2'], [box.LabelData.Coupons]),
 *   });
 */
type Template<Dialog extends ScreenController> = (dialog: Dialog) => TemplateResult;

const known = new Map<string, Template<never>>();

export function templates(table: Readonly<Record<string, Template<never>>>): void {
  for (const [name, template] of Object.entries(table)) known.set(name, template);
}

export function drawTemplate(name: string, dialog: ScreenController): TemplateResult {
  const template = known.get(name) as Template<ScreenController> | undefined;
  if (!template) throw new Error(`There is no template "${name}"`);
  return template(dialog);
}

/**
 * The usual form: a heading, where wanted a few words more, and the keys. The words are texts under the template's name, as those
 * of any message: `RedemptionProcess`, `RedemptionProcess.more` and for each key its caption, `RedemptionProcess.button2`. The
 * main key comes last. What else is asked stands in between: see `questionEntries.ts`. A template whose words vary gives their name.
 */
export function question(
  box: NewMessageBoxController,
  keys: readonly string[],
  params: readonly unknown[] = [],
  entries: unknown = nothing,
  name = box.config.tplMessage,
): TemplateResult {
  const { core } = box;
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
