import { html, type TemplateResult } from 'lit';
import { screen } from '../../core/screens/screen.ts';
import { label } from '../../kit/label.ts';
import {
  answerCode,
  askedView,
  codeField,
  decisionKeys,
  parameterFields,
  typedCode,
} from '../answer/answerParts.ts';
import { AccessCardGeneratorController } from './AccessCardGeneratorController.ts';

function accessCardGeneratorView(screen: AccessCardGeneratorController): TemplateResult {
  const { generator, request } = screen;
  if (!request) return typedCode(screen, generator);
  return html`<div class="body"><div class="pack">
      ${askedView(screen, generator)} ${parameterFields(screen, generator)}
      ${codeField(screen, generator, true)} ${answerCode(screen, generator)}
    </div></div>
    <footer class="foot" ${label({ tap: screen.onDecisionLabelTap })}>${decisionKeys(screen)}</footer>`;
}

declare global {
  interface Screens {
    'supervisor-accesscardgenerator': AccessCardGeneratorController;
  }
}

export default screen({
  type: 'accesscardgenerator',
  controller: AccessCardGeneratorController,
  view: accessCardGeneratorView,
  titlebar: { title: 'accessCardGeneration' },
});
