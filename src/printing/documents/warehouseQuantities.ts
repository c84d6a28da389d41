/** What a warehouse holds, as a list on the screen shows it: `lines` with their `StoreItemQty`, and the warehouse's name as `SourceName`. */
import { goodsLine, people, vanOf } from '../goods.ts';
import type { NamedItem } from '../lines.ts';
import { printedDocument } from '../printedDocument.ts';

export default printedDocument({
  codes: ['WAREHOUSEQTY'],
  layout: 14,
  needs: ['WarehouseQtyHeader'],
  async read({ app, tx, lines, SourceName }) {
    const { core } = app;
    const van = await vanOf(app, tx);
    return {
      WarehouseQtyHeader: [
        {
          ...(await people(app, tx, 'OwnerName')),
          PrintDate: core.getDate(),
          VanNumber: van && core.lan(van, 'VanDesc'),
          SourceName,
        },
      ],
      WarehouseQtyDetail: (lines as (NamedItem & { StoreItemQty: number })[]).map((line) =>
        goodsLine(app, { ...line, ItemQtyInt: line.StoreItemQty }),
      ),
    };
  },
  log: { saved: 'warehouseQuantities' },
});
