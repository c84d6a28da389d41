/** An order is spoken: the device writes it down, and the company says which goods were meant. */
import { messages } from '../../../base/translations.ts';
import { asRows } from '../../../data/sync/asRows.ts';
import { int, type Row, type Table } from '../../../data/tables/table.ts';
import { enterOrderQuantity } from '../../model/entries/orderQuantity.ts';
import { linesOfItems } from '../../model/offerItems.ts';
import { isAsQuoted } from '../../model/sources/quotedOrder.ts';
import { BulkAsker } from '../asking/BulkAsker.ts';
import { offers } from '../list/offeredLines.ts';
import type { VoucherAction } from '../VoucherPage.ts';
import type { VoucherScreen } from '../VoucherScreen.ts';

export const spokenOrder: VoucherAction = {
  key: 'Record',
  icon: 'microphone',
  text: ['Speak', 'تحدّث', 'Dicter'],
  isOffered: ({ voucher }) => voucher.kind.isOrder && !isAsQuoted(voucher),
  async tap(screen) {
    const { core, device, sync } = screen;
    const SpeechText = await device.identifySpeech();
    // Without any text nothing is sent, and the tap ends with no message.
    if (!SpeechText) return;
    const standard = ['hhVersion'] as const;
    const asked = await core.busy('Loading', () =>
      sync.request<{ data: unknown }>('GetRecordingDetails', { SpeechText }, { standard }),
    );
    // A diverted request ends here without a message; any other failure is told as the server not
    // being available. The column table `lines` stands further down, which works because a tap
    // comes only after the module has loaded.
    if (asked.ok) await fillOrderDetails(screen, asRows(lines, asked.reply.data, ['ItemID', 'OrderItemQty']));
    else if (asked.reason !== 'diverted') await core.showMessage('ServerNotAvailable');
  },
};

/** The quantities are in smallest units; of what is ordered by the piece, in pieces. */
const lines = { columns: { ItemID: int, OrderItemQty: int } };

type SpokenLine = Row<Table<(typeof lines)['columns']>>;

/** What was said comes on top of what is there. */
async function fillOrderDetails(screen: VoucherScreen, spoken: readonly SpokenLine[]): Promise<void> {
  const { core, itemList, keypad, voucher } = screen;
  const asker = new BulkAsker(screen);
  const ids = spoken.map(({ ItemID }) => ItemID);
  // This has to come before the lookup below, which finds a line by its item and drops the item
  // when there is none.
  if (itemList.isSearched) itemList.bring(await linesOfItems(screen, ids));
  // Items without a line, or not on offer, fall out here. An item named twice stays in twice, in
  // the order spoken.
  const known = spoken.flatMap(({ ItemID, OrderItemQty }) => {
    const line = voucher.line(ItemID);
    return line && offers(screen, line) ? [{ line, quantity: OrderItemQty }] : [];
  });
  if (known.length === 0) return core.showMessage('NothingUnderstood');
  // One after the other, since each pass reads the quantity that the last one left: with 5 on the
  // line, 3 and then 2 of the same item are entered as 8 and then 10.
  for (const { line, quantity } of known) {
    const use = line.IsCWItem ? 'ItemCWQty' : 'ItemQty';
    await enterOrderQuantity({ ...screen.entry(line, line.Order[use] + quantity), use }, asker);
  }
  // The first item understood; there is one, as an empty list has returned above.
  keypad.seek = { record: known[0]!.line };
  // One asker serves all the entries, so it tells only after the last of them.
  await asker.tell();
}

messages({
  NothingUnderstood: ['No item was understood', 'لم يُفهم أي صنف', "Aucun article n'a été compris"],
  'NothingUnderstood.more': [
    'Say how many, and the name: two cartons of still water.',
    'قل الكمية ثم الاسم: كرتونان مياه شرب.',
    "Dites combien, puis le nom : deux cartons d'eau plate.",
  ],
});
