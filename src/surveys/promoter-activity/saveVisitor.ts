/*
 * Writes one visitor's survey as a document: first the survey row, then its items, serials and
 * pictures. After these it demands what the action for a created survey returns, and marks the
 * menu entry as finished. It all runs in the callback of `tolka.saveDocument`, sharing its `tx`
 * and `save`.
 */
import type { App } from '../../app.ts';
import { isValidLocation } from '../../base/geoPoint.ts';
import { MenuState } from '../../core/menu/menuEntries.ts';
import { madeInVisit } from '../../core/product/saveDocument.ts';
import {
  bfruPromoterActivitySurvey,
  bfruPromoterActivitySurveyItem,
  bfruPromoterActivitySurveyPicture,
  bfruPromoterActivitySurveySerial,
} from '../../data/tables/promoterActivity.ts';
import type { VisitorSurvey } from './VisitorSurvey.ts';

/** Saves what was noted of a visitor. */
export const saveVisitor = ({ action, core, device, menu, tolka }: App, visitor: VisitorSurvey) =>
  tolka.saveDocument(async (tx, save) => {
    const { items, pictures, serials, survey } = visitor.rows;
    const { latitude, longitude } = device.lastPosition;
    const isKnown = isValidLocation(latitude, longitude);
    // The order of the spreads matters: `survey` overrides the fields of the visit, and the
    // customer, date and position below override both. An invalid position is stored as null in
    // both columns.
    await save.insert(bfruPromoterActivitySurvey, [
      {
        ...madeInVisit(save),
        ...survey,
        CustomerID: core.getIntSetting('VisitCustomerID', 0),
        PromoterActivitySurveyDate: save.date,
        Latitude: isKnown ? latitude : null,
        Longitude: isKnown ? longitude : null,
      },
    ]);
    await save.insert(bfruPromoterActivitySurveyItem, items);
    await save.insert(bfruPromoterActivitySurveySerial, serials);
    await save.insert(bfruPromoterActivitySurveyPicture, pictures);
    const { PromoterActivityID, PromoterActivityStateID } = survey;
    await save.demand(
      action.onCreatePromoterActivitySurvey(tx, String(PromoterActivityID), String(PromoterActivityStateID)),
    );
    menu.storeOperationState(tx, 'merch-promoteractivity', MenuState.Finished);
    return true as const;
  });
