/** The face of the company, which the screens around the sign-in share: its logo, the languages, and what lies behind its name. */
import { html, type SVGTemplateResult, svg, type TemplateResult } from 'lit';
import type { Language } from '../locale/Locale.ts';
import type { ScreenController } from '../screens/ScreenController.ts';
import texts from './texts.ts';

/** The company's logo on its white plate; the app's own sign until the company has sent one. */
export const companyLogo = (logo?: string | null): TemplateResult =>
  logo
    ? html`<img class="mark" src=${/^(?:data|https?):/.test(logo) ? logo : `data:image/png;base64,${logo}`} alt="" />`
    : html`<svg class="mark" viewBox="0 0 48 48" stroke-linecap="round" aria-hidden="true">
        <path d="M12 13h24M24 13v12" /><circle cx="24" cy="31" r="5.5" />
      </svg>`;

/** Every language by its own name, so that it can be found from any other. */
const LANGUAGES: { key: string; code: Language; name: string }[] = [
  { key: 'english', code: 'en', name: 'English' },
  { key: 'arabic', code: 'ar', name: 'العربية' },
  { key: 'Francies', code: 'fr', name: 'Français' },
];

/** The language that a tap on this key asks for. */
export const languageOfKey = (tapped: string): Language | undefined =>
  LANGUAGES.find(({ key }) => key === tapped)?.code;

/** The choice of the language, where nobody is signed in yet. */
export const languageTabs = (screen: ScreenController): TemplateResult =>
  html`<div class="tabs" role="group" aria-label=${screen.text(texts.language)}>
    ${LANGUAGES.map(
      ({ key, code, name }) =>
        html`<button type="button" key=${key} lang=${code} aria-pressed=${screen.core.LangCode === code}>${name}</button>`,
    )}
  </div>`;

const street = svg`
  <path opacity=".05" d="M0 470V250h130v-70h90v120h60V130h110v150h50V210h90v90h70V170h90v300z"/>
  <path opacity=".08" d="M100 470V330h210v140z"/><path opacity=".1" d="M108 330h194l14 36H94z"/>
  <path opacity=".2" d="M410 436v-84c0-7 6-13 13-13h121v97zm142-74h39c7 0 12 3 16 9l23 33v32h-78z"/>
  <circle opacity=".35" cx="454" cy="440" r="18"/><circle opacity=".35" cx="586" cy="440" r="18"/>
  <path opacity=".14" d="M0 458h800v42H0z"/>`;

const hills = svg`
  <circle opacity=".06" cx="610" cy="150" r="64"/>
  <path opacity=".05" d="M0 330c120-110 240-120 360-40s260 60 440-70v280H0z"/>
  <path opacity=".07" d="M0 400c160-90 300-60 420-20s240 10 380-60v180H0z"/>
  <path opacity=".1" d="M0 460c200-60 420-40 800-20v60H0z"/>
  <path opacity=".14" d="M300 500c30-40 130-46 120-76s-90-30-60-56c16-14 50-18 70-28-30 20-50 24-44 38 10 20 100 22 104 56 3 26-50 40-70 66z"/>
  <path opacity=".12" d="M150 420v-50m-24 0a24 38 0 0 1 48 0 24 30 0 0 1-48 0zm-50 64v-40m-18 0a18 30 0 0 1 36 0 18 24 0 0 1-36 0z" stroke="#000" stroke-width="5"/>`;

const shelves = svg`
  <path opacity=".12" d="M40 60h12v440H40zM394 60h12v440h-12zM748 60h12v440h-12zM40 196h720v12H40zM40 336h720v12H40zM40 476h720v12H40z"/>
  <path opacity=".07" d="M70 116h90v80H70zM170 96h70v100h-70zM262 136h110v60H262zM424 106h120v90H424zM556 136h60v60h-60zM640 86h90v110h-90z
    M70 246h130v90H70zM212 276h80v60h-80zM304 236h70v100h-70zM424 266h80v70h-80zM516 246h100v90H516zM630 276h100v60H630z
    M70 386h80v90H70zM162 406h110v70H162zM284 376h90v100h-90zM424 396h130v80H424zM566 376h70v100h-70zM648 416h82v60h-82z"/>`;

const scenes = [street, hills, shelves];

/** What lies behind the company's name where there is room: three quiet scenes of the trade in darker tones. */
export const scenesBehind = (shown: number): SVGTemplateResult[] =>
  scenes.map(
    (scene, index) => svg`<svg class="scene turn ${index + 1 === shown ? 'on' : ''}" viewBox="0 0 800 500"
      preserveAspectRatio="xMidYMax slice" aria-hidden="true">${scene}</svg>`,
  );
