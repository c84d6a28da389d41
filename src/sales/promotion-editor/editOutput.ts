/**
 * Asks what an output of a promotion gives: which of its items, and how much of each.
 *
 *   const promotionItemList = await editOutput(app, { asker, output, part: 'Invoice', voucher });
 *   if (promotionItemList) voucher.choose(output, { promotionItemList });
 *
 * The editors work on a copy: whoever leaves one has changed nothing.
 */
import type { App } from '../../app.ts';
import type { OutputItem } from '../promotions/engine/EarnedPromotion.ts';
import { editors } from './editors.ts';
import type { OutputEditorConfig } from './OutputEditorController.ts';

export const editOutput = (
  { core }: App,
  config: OutputEditorConfig,
): Promise<readonly OutputItem[] | undefined> =>
  core.addPanelModal(editors[config.output.ProType].code, { ...config, width: '100%', height: '100%' });
