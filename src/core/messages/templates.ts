/**
 * What dialogs show that are drawn by the feature that opens them, such as the general message box. A template is a view
 * with a name, and stands beside the texts of its feature:
 *
 *   templates({
 *     RedemptionProcess: (box: NewMessageBoxController<Coupons>) =>
 *       question(box, ['button1', 'button2'], [box.LabelData.Coupons]),
 *   });
 */
import type { TemplateResult } from 'lit';
import type { ScreenController } from '../screens/ScreenController.ts';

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
