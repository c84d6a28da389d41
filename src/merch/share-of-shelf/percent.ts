/** A share as people read it: with as many decimals as it has, two at most. */
import type { TemplateResult } from 'lit';
import { round } from '../../core/utils/numbers.ts';
import type { UtilsController } from '../../core/utils/UtilsController.ts';
import { num } from '../../kit/number.ts';

export function percentText(utils: UtilsController, share: number): string {
  const rounded = round(share, 2);
  return utils.numberText(rounded, String(rounded).split('.')[1]?.length ?? 0);
}
export const percent = (utils: UtilsController, share: number): TemplateResult =>
  num(percentText(utils, share), '%');
