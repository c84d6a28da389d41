/** The choice of the language, where nobody is signed in yet. */
import { html, type TemplateResult } from 'lit';
import type { Language } from '../locale/Locale.ts';
import type { ScreenController } from '../screens/ScreenController.ts';
import texts from './texts.ts';

/** Every language by its own name, so that it can be found from any other. */
const LANGUAGES: { key: string; code: Language; name: string }[] = [
  { key: 'english', code: 'en', name: 'English' },
  { key: 'arabic', code: 'ar', name: 'العربية' },
  { key: 'Francies', code: 'fr', name: 'Français' },
];

/** The language that a tap on this key asks for. */
export const languageOfKey = (tapped: string): Language | undefined =>
  LANGUAGES.find(({ key }) => key === tapped)?.code;

export const languageTabs = (screen: ScreenController): TemplateResult =>
  html`<div class="tabs" role="group" aria-label=${screen.text(texts.language)}>
    ${LANGUAGES.map(
      ({ key, code, name }) =>
        html`<button type="button" key=${key} lang=${code} aria-pressed=${screen.core.LangCode === code}>${name}</button>`,
    )}
  </div>`;
