/** What a warehouse holds, as a list on the screen shows it: `lines` with their `StoreItemQty`, and the warehouse's name as `SourceName`. */
import { inAll } from '../headers.ts';
import { type NamedItem, namesOf, unitText } from '../lines.ts';
import { printedDocument } from '../printedDocument.ts';
import { vanOf } from './vanStock.ts';

export default printedDocument({
  codes: ['WAREHOUSEQTY'],
  layout: 14,
  needs: ['WarehouseQtyHeader'],
  async read({ app, tx, lines, SourceName }) {
    const { core, tolka } = app;
    const owner = await tolka.getOwner(tx);
    const van = await vanOf(tx, core.getIntSetting('VanID', 0));
    return {
      WarehouseQtyHeader: [
        {
          OwnerName: owner?.OwnerDescLan1,
          ...inAll('OwnerName', (n) => owner?.[`OwnerDescLan${n}`]),
          PrintDate: core.getDate(),
          VanNumber: van && core.lan(van, 'VanDesc'),
          SourceName,
        },
      ],
      WarehouseQtyDetail: (lines as (NamedItem & { StoreItemQty: number })[]).map((line) => ({
        ...line,
        ...namesOf(app, line),
        ItemQtyInt: line.StoreItemQty,
        ItemQty: unitText(app, line, line.StoreItemQty),
      })),
    };
  },
  log: { saved: 'warehouseQuantities' },
});
