/** What is said in place of the app. Only the browser's language is known here: the settings lie with the data. */
import { html, render } from 'lit';
import type { Translations } from '../../base/translations.ts';
import { type IconName, icon } from '../../kit/icon.ts';
import { deviceLanguage, LANGUAGES } from '../locale/Locale.ts';

/**
 * Each list holds English, Arabic and French in this order, and the index of the language picks
 * from it: 1 gives the Arabic title, explanation and key alike. A text put in another order would
 * show the wrong language. As `satisfies` keeps the literal keys, callers can name only the
 * notices that stand here.
 */
const TEXTS = {
  otherWindow: {
    icon: 'copy',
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
    go: ['Go on here', 'المتابعة هنا', 'Continuer ici'],
  },
  notStarted: {
    icon: 'stop',
    title: ['The app could not start', 'تعذّر تشغيل التطبيق', "L'application n'a pas pu démarrer"],
    more: [
      'It did not get at its data on this device. Make room if the device is full, leave a private window, and try again.',
      'لم يتمكن من الوصول إلى بياناته على هذا الجهاز. وفّر مساحة إذا كان الجهاز ممتلئًا، واخرج من التصفح الخاص، ثم حاول مرة أخرى.',
      "Elle n'a pas accès à ses données sur cet appareil. Libérez de la place s'il est plein, quittez la navigation privée et réessayez.",
    ],
    go: ['Try again', 'إعادة المحاولة', 'Réessayer'],
  },
} satisfies Record<string, { icon: IconName } & Record<'title' | 'more' | 'go', Translations>>;

/**
 * Fills the element with one notice and a single key. What the key does is left to the caller's
 * `onTap`; nothing here closes the notice.
 */
export function showInPlaceOfApp(element: HTMLElement, what: keyof typeof TEXTS, onTap: () => void): void {
  // Without a language from the device the notice is in English.
  const language = deviceLanguage() ?? 'en';
  const { LangDir, index } = LANGUAGES[language];
  const { icon: name, title, more, go } = TEXTS[what];
  // This replaces all classes the element had, not just adds one.
  element.className = 'app';
  element.lang = language;
  // Language and direction are set on this element alone, so Arabic is laid out and read aloud
  // rightly within it.
  element.dir = LangDir.toLowerCase();
  render(
    html`<div class="screen">
      <div class="body blank">${icon(name)}<h2>${title[index]}</h2><p class="quiet">${more[index]}</p></div>
      <footer class="foot"><button class="btn main" @click=${onTap}>${go[index]}</button></footer>
    </div>`,
    element,
  );
}
