/**
 * For a scan that several records answer to, such as places in a shop: asks which one is meant.
 *
 *   const meant = await showMultiBarcode(this.app, { rows: found, valueField: 'LocationID', displayField: 'LocationDesc' });
 */
import type { App } from '../../app.ts';
import type { MenuListOptions } from '../../core/messages/Messages.ts';
import texts from './texts.ts';

/** Nothing when the record that was chosen before is meant again: there is nothing to do then. */
export async function showMultiBarcode<Row extends object>(
  { core }: App,
  options: MenuListOptions<Row>,
): Promise<Row | undefined> {
  const { value, valueField } = options;
  const row = await core.showMenuList({ title: core.getText(texts.whichOne), ...options });
  return row && (value === undefined || row[valueField] !== value) ? row : undefined;
}
