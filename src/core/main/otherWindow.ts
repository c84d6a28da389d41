/**
 * Said in place of the app while another window works with its data. Only the browser's language is known here: the
 * settings lie with the data.
 */
import { html, render } from 'lit';
import type { Translations } from '../../base/texts.ts';
import { icon } from '../../kit/icon.ts';

/**
 * Each list holds English, Arabic and French in that order. `showOtherWindow` picks by position,
 * so a text added here must keep it.
 */
const TEXTS = {
  title: [
    'The app is open in another window',
    'التطبيق مفتوح في نافذة أخرى',
    "L'application est ouverte dans une autre fenêtre",
  ],
  more: [
    'Only one window at a time can work, so that nothing gets mixed up. What was saved there is here too.',
    'يمكن العمل في نافذة واحدة فقط في كل مرة حتى لا تختلط البيانات. كل ما حُفظ هناك موجود هنا أيضًا.',
    'Une seule fenêtre travaille à la fois, pour que rien ne se mélange. Ce qui y est enregistré se trouve aussi ici.',
  ],
  takeOver: ['Go on here', 'المتابعة هنا', 'Continuer ici'],
} satisfies Record<string, Translations>;

export function showOtherWindow(element: HTMLElement, takeOver: () => void): void {
  // The region is cut off, so 'fr-CA' becomes 'fr' and gives index 2. A language without texts
  // here, such as 'de-DE', gives 0 and is answered in English.
  const language = navigator.language.slice(0, 2);
  const index = language === 'ar' ? 1 : language === 'fr' ? 2 : 0;
  element.className = 'app';
  // Language and direction come from the same index as the texts, so Arabic is both announced as
  // Arabic and laid out from right to left.
  element.lang = ['en', 'ar', 'fr'][index]!;
  element.dir = index === 1 ? 'rtl' : 'ltr';
  render(
    html`<div class="screen">
      <div class="body blank">${icon('copy')}<h2>${TEXTS.title[index]}</h2><p class="quiet">${TEXTS.more[index]}</p></div>
      <footer class="foot"><button class="btn main" @click=${takeOver}>${TEXTS.takeOver[index]}</button></footer>
    </div>`,
    element,
  );
}
