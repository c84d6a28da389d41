/**
 * When a customer was last visited, and his last documents, each of which opens with a tap. Who sells has such a block, and so have merchandisers,
 * with an indicator of their own.
 */
import { html, nothing, type TemplateResult } from 'lit';
import { type Text, texts } from '../../../base/translations.ts';
import { JourneyLevel } from '../../../core/menu/menuEntries.ts';
import { getCustomerDashboardValue, LAST_VISIT } from '../../../core/product/customerDashboard.ts';
import { PictureOf } from '../../../core/utils/recordPictures.ts';
import { sql } from '../../../data/sql.ts';
import { SmartKpiNumber } from '../../../data/tables/dashboard.ts';
import { type IconName, icon } from '../../../kit/icon.ts';
import { code } from '../../../kit/number.ts';
import type { HomeController } from '../../HomeController.ts';
import { type HomeBlock, homeBlock, SALES } from '../HomeBlock.ts';
import { canOpen, openLastVoucher } from './lastVoucher.ts';
import { type DocumentKind, type LastDocument, type LastWork, lastWork, MADE } from './lastWork.ts';

const words = texts({
  picture: ['Picture of the shop', 'صورة المتجر', 'Photo du magasin'],
  visit: ['Last visit', 'آخر زيارة', 'Dernière visite'],
  Invoice: ['Last invoice', 'آخر فاتورة', 'Dernière facture'],
  Order: ['Last order', 'آخر طلبية', 'Dernière commande'],
  Distribution: ['Last shop check', 'آخر فحص للمتجر', 'Dernier relevé'],
  Return: ['Last return', 'آخر مرتجع', 'Dernier retour'],
  Collection: ['Last collection', 'آخر تحصيل', 'Dernier encaissement'],
});

const ICONS: Record<DocumentKind, IconName> = {
  Invoice: 'invoice',
  Order: 'list',
  Distribution: 'shelf',
  Return: 'goodsBack',
  Collection: 'cash',
};

/** Whether the company has a picture of his shop. */
const HAS_PICTURE = sql<{ IsTrue: 0 | 1 }, [kind: number, customerId: string]>`
  SELECT EXISTS (SELECT 1 FROM bfrdMedia WHERE MediaTypeID = ? AND Key1ID = ?) AS IsTrue`;

interface Seen extends LastWork {
  /** The number by which his picture is found. */
  pictureId?: number | undefined;
  /** Who visited him, where it was a colleague. */
  visitedBy?: string | undefined;
}

/** A device need not hold the pictures of all shops: then the company shows it. */
async function showPicture(home: HomeController, { pictureId }: Seen): Promise<unknown> {
  const { core, device, utils, visited } = home;
  const named = { fieldName: 'CustomerThumbnail', mediaType: PictureOf.customer, mediaId: pictureId! };
  const file = utils.getImageURL(visited, named.fieldName, PictureOf.customer, pictureId);
  const size = { width: '100%', height: '100%' };
  if (await home.readFile(file.split('?', 1)[0]!))
    return core.addPanelModal('core-fullimage', { ...named, ...size, RecordData: visited! });
  if (!device.isOnline) return core.showMessage('ServerNotAvailable');
  const PictureID = utils.getOnlineRecordImage(PictureOf.customer, pictureId);
  return core.addPanelModal('core-fullimage', { ...size, isResource: true, PictureID });
}

function row(
  home: HomeController,
  lead: IconName,
  { date, key, meta, name }: { name: Text; date: string; meta?: unknown; key?: string | undefined },
): TemplateResult {
  const content = html`${icon(lead, 'lead')}<span class="name">${home.text(name)}</span>
    <span class="end">${home.utils.dayText(date)}</span>
    ${meta ? html`<span class="meta">${meta}</span>` : nothing}`;
  return key
    ? html`<button class="row" key=${key}>${content}</button>`
    : html`<div class="row">${content}</div>`;
}

const open = (home: HomeController, { documents }: Seen, { key }: { key: string }): unknown => {
  const document = documents.find((one) => one.key === key);
  return document && openLastVoucher(home, document);
};

const lastWorkBlock = ({ apps, kpi, name }: Pick<HomeBlock, 'apps' | 'name'> & { kpi: number }) =>
  homeBlock<Seen>({
    name,
    apps,
    kpi,
    levels: [JourneyLevel.Customer],
    async read(home, tx) {
      const { core, tolka, visited } = home;
      // Whoever comes to a counter is the same customer there.
      if (!visited || tolka.isOwnerType(tolka.POS)) return undefined;
      const told = await getCustomerDashboardValue(tx, visited.CustomerID);
      const made = await tx.getData(MADE, visited.CustomerID);
      const work = lastWork(told, made, tolka.getSmartKpiDetails(kpi)?.ParamJson);
      if (!work.visit && work.documents.length === 0) return undefined;
      const hasPicture = await tx.getRecord(HAS_PICTURE, PictureOf.customer, String(visited.CustomerID));
      const isOwn = work.visit?.ownerId === core.getIntSetting('ownerId', 0);
      return {
        ...work,
        pictureId: hasPicture?.IsTrue ? visited.CustomerID : undefined,
        visitedBy: isOwn ? undefined : home.lan(told, LAST_VISIT.userName),
      };
    },
    view: (home, { documents, pictureId, visit, visitedBy }) => html`<section>
      ${visit ? row(home, 'store', { name: words.visit, date: visit.date, meta: visitedBy }) : nothing}
      ${documents.map((one: LastDocument) => {
        const key = canOpen(one) ? one.key : undefined;
        return row(home, ICONS[one.kind], {
          name: words[one.kind],
          date: one.date,
          meta: code(one.number),
          key,
        });
      })}
      ${
        pictureId
          ? html`<button class="row" key="CustomerThumbnail">
              ${icon('camera', 'lead')}<span class="name">${home.text(words.picture)}</span>
            </button>`
          : nothing
      }
    </section>`,
    keys: {
      lastInvoice: open,
      lastOrder: open,
      lastReturn: open,
      lastCollection: open,
      CustomerThumbnail: showPicture,
    },
  });

export const last = lastWorkBlock({
  name: 'last',
  apps: [...SALES, 'KySupervisor'],
  kpi: SmartKpiNumber.LastSales,
});
export const merchLast = lastWorkBlock({
  name: 'merchLast',
  apps: ['KyMerchandising'],
  kpi: SmartKpiNumber.MerchLastSales,
});
