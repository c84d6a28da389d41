/** A place for the company's engineers, opened by an entry of the menu. Nothing stands there yet. */
import { html } from 'lit';
import { messages } from '../../base/translations.ts';
import { ScreenController } from '../../core/screens/ScreenController.ts';
import { screen } from '../../core/screens/screen.ts';

messages({ DeveloperTool: ['Developer tool', 'أداة المطوّر', 'Outil de développement'] });

export class DeveloperToolController extends ScreenController {}

declare global {
  interface Screens {
    'core-developertool': DeveloperToolController;
  }
}

export default screen({
  type: 'developertool',
  controller: DeveloperToolController,
  view: () => html`<div class="body" style="background: #e4e4e4">
    <div id="developerToolLabel"></div>
    <div id="developerToolControlLabel"></div>
    <div id="developerToolFooterLabel"></div>
  </div>`,
  titlebar: { title: 'DeveloperTool' },
});
