/** The company's logo on its white plate; the app's own sign until the company has sent one. */
import { html, type TemplateResult } from 'lit';

export const companyLogo = (logo?: string | null): TemplateResult =>
  logo
    ? html`<img class="mark" src=${/^(?:data|https?):/.test(logo) ? logo : `data:image/png;base64,${logo}`} alt="" />`
    : html`<svg class="mark" viewBox="0 0 48 48" stroke-linecap="round" aria-hidden="true">
        <path d="M12 13h24M24 13v12" /><circle cx="24" cy="31" r="5.5" />
      </svg>`;
