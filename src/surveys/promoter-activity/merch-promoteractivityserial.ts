/** The serials of a product that a visitor takes, scanned one by one. Leaving it changes nothing. */
import { html, type TemplateResult } from 'lit';
import { ScreenController } from '../../core/screens/ScreenController.ts';
import type { DialogConfig } from '../../core/screens/ScreenStack.ts';
import { screen } from '../../core/screens/screen.ts';
import type { PromotedItem } from '../../data/tables/promoterActivity.ts';
import { icon } from '../../kit/icon.ts';
import { type KeyTap, label } from '../../kit/label.ts';
import { list, type RecordTap } from '../../kit/list.ts';
import { code } from '../../kit/number.ts';
import { blank } from '../../kit/parts.ts';
import { serialRow } from '../../ui/serials/SerialsView.ts';
import texts from './texts.ts';

interface SerialsConfig extends DialogConfig {
  item: PromotedItem;
  /** How many pieces he takes. */
  ItemQty: number;
  serials: readonly string[];
}

/**
 * An object around each serial gives its row an identity of its own, by which
 * `onSerialListItemTap` finds the one to remove.
 */
interface Serial {
  ItemBatch: string;
}

class PromoterActivitySerialController extends ScreenController<SerialsConfig, readonly string[]> {
  serials: readonly Serial[] = [];

  initPanel({ item, serials }: SerialsConfig): void {
    // Builds a new list, so that scanning and removing here leave the config's serials as they
    // were.
    this.serials = serials.map((ItemBatch) => ({ ItemBatch }));
    this.titlebar = { title: this.lan(item, 'ItemName') };
  }

  async onAddSerialLabelItemTap({ key }: KeyTap): Promise<void> {
    if (key === 'DeleteAll') this.serials = [];
    if (key !== 'addSerial') return;
    // With 3 pieces, the scanner opens while 0 to 2 serials are listed; from 3 on the message
    // appears instead.
    if (this.serials.length < this.config.ItemQty) await this.device.showBarcodeScanner();
    else await this.core.showMessage('ExceedSerial');
  }

  /** A scanner in the hand may read more than there are pieces: the survey says so before it is saved. */
  readBarcode(ItemBatch: string): unknown {
    // Serials must differ within the list. The comparison is exact, so 'a1' and 'A1' count as two;
    // one that is there already is reported and not added again.
    if (this.serials.some((serial) => serial.ItemBatch === ItemBatch))
      return this.core.showMessage('ItemBatchExists', [ItemBatch]);
    // Appended at the end of a new array, so the result keeps the order of scanning.
    this.serials = [...this.serials, { ItemBatch }];
    return undefined;
  }

  onSerialListItemTap({ key, record }: RecordTap<Serial>): void {
    // Compares objects, not texts: `record` has to be the very object from `serials`, as a copy of
    // it would remove nothing.
    if (key === 'delete') this.serials = this.serials.filter((serial) => serial !== record);
  }

  onConfirmLabelTap({ key }: KeyTap): void {
    // Unwraps the serials to plain texts again. Their number is not compared with `ItemQty` here,
    // so fewer, more or none can be handed back.
    if (key === 'ok') this.close(this.serials.map(({ ItemBatch }) => ItemBatch));
    if (key === 'cancel') this.close();
  }
}

/**
 * The two rows of buttons have separate tap handlers: the upper one changes the list, the lower
 * one closes the dialog. The count reads '2 / 3' when two of three pieces have a serial.
 */
const serialsView = (dialog: PromoterActivitySerialController): TemplateResult => html`
  <div class="sum"><span>${dialog.text(texts.serials)}</span><b>${dialog.serials.length} / ${dialog.config.ItemQty}</b></div>
  <div class="picks">${list({
    rows: dialog.serials,
    row: ({ ItemBatch }) =>
      serialRow({
        key: 'serial',
        name: code(ItemBatch),
        keys: [{ key: 'delete', icon: 'delete', text: dialog.text('remove') }],
      }),
    tap: dialog.onSerialListItemTap,
    blank: blank('scan', dialog.text(texts.noSerials)),
  })}</div>
  <div class="acts" ${label({ tap: dialog.onAddSerialLabelItemTap })}>
    <button class="btn" key="DeleteAll" ?disabled=${dialog.serials.length === 0} aria-label=${dialog.text(texts.removeAll)}>
      ${icon('delete')}</button>
    <button class="btn" key="addSerial">${icon('scan')}${dialog.text(texts.scan)}</button>
  </div>
  <div class="acts" ${label({ tap: dialog.onConfirmLabelTap })}>
    <button class="btn" key="cancel">${dialog.text('cancel')}</button>
    <button class="btn main" key="ok">${dialog.text('confirm')}</button>
  </div>`;

declare global {
  interface Screens {
    'merch-promoteractivityserial': PromoterActivitySerialController;
  }
}

export default screen({
  type: 'promoteractivityserial',
  controller: PromoterActivitySerialController,
  view: serialsView,
});
