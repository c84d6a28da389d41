/** A rate or a share of so many percent, such as 12.5, beside other figures: "12.5%", in this order in Arabic too. */
import { html, type TemplateResult } from 'lit';
import type { ScreenController } from '../../core/screens/ScreenController.ts';

export const rate = ({ utils }: ScreenController, percent: number): TemplateResult =>
  html`<bdi class="rate" dir="ltr">${utils.percentText(percent / 100)}</bdi>`;
