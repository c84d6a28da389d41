/** The results of checks: how they are saved, and found again on the same day. */
import type { App } from '../../app.ts';
import { dayNumber, toTolkaDate } from '../../base/dates.ts';
import type { DocumentSave } from '../../core/product/saveDocument.ts';
import type { Transaction } from '../../data/database/Transaction.ts';
import { isKnown, type Position } from '../../data/device/findPosition.ts';
import { sql } from '../../data/sql.ts';
import { isOwn } from '../../data/sync/upload/queries.ts';
import { bfruSupervisorSurveyResults, type SurveyResult } from '../../data/tables/supervisorSurveys.ts';
import { Entity, type RecordName, type RecordType, recordTypes, SurveyKind } from './recordTypes.ts';

type ResultValues = Pick<
  SurveyResult,
  | 'MainEntityValue'
  | 'CustomBit1'
  | 'CustomInt1'
  | 'CustomText1'
  | 'CustomDate1'
  | 'CustomNumeric1'
  | 'PictureID'
  | 'SurveyBatchDate'
>;

/** What was found. Dates that are left out are those of the save. */
export interface NewResult extends Partial<ResultValues & Pick<SurveyResult, '_IsPart'>> {
  record: RecordName;
}

type StoredResult = SurveyResult & { Id: number; isOpen: 0 | 1 };

/** In the order in which they were saved. Only those can be changed that the company cannot have received yet. */
const RESULTS = sql<StoredResult, [firstDay: number]>`
  SELECT *, _IsUploaded = 0 AND _OwnerID IS NULL AS isOpen
  FROM bfruSupervisorSurveyResults WHERE SurveyBatchDateInt >= ? AND ${isOwn()} ORDER BY Id`;

/** Pictures that the company wants one by one: the values of `SVPictureMode`. */
const SINGLE_PICTURES = [2, 4];
/** The value of `VanAuditMode` with which each audit is a new one. */
const EACH_AUDIT = 2;

const isPicture = ({ PictureID }: Partial<ResultValues>): boolean => !!PictureID;

/** Whether its results join those of the day, so that a new one replaces an earlier one that still waits for the upload. */
function isBatched({ tolka }: App, { survey }: RecordType, result: NewResult): boolean {
  if (survey === SurveyKind.none) return false;
  if (survey === SurveyKind.vans) return tolka.getSetting('VanAuditMode', 0) !== EACH_AUDIT;
  return !isPicture(result) || !SINGLE_PICTURES.includes(tolka.getSetting('SVPictureMode', 0));
}

/**
 * Saves all that was found in one go. What was found before on the same day, and waits for the upload, is corrected; pictures are added.
 * The results of one save never correct each other.
 */
export async function recordResults(
  app: App,
  tx: Transaction,
  save: DocumentSave,
  results: readonly NewResult[],
  position: Position,
): Promise<void> {
  const dayOf = ({ SurveyBatchDate = save.date }: NewResult): number =>
    dayNumber(toTolkaDate(SurveyBatchDate)!);
  const stored = await tx.getData(RESULTS, Math.min(...results.map(dayOf)));
  const { HHLogJourneyNo, HHLogVisitNo, HHUserID } = save.madeBy;
  const { VisitCustomerID } = app.action.getLogState(tx);
  const place = isKnown(position) ? position : undefined;

  const added: SurveyResult[] = [];
  for (const result of results) {
    const type = recordTypes[result.record];
    const ofDay = stored.filter(
      (one) => one.SurveyTypeID === type.survey && one.SurveyBatchDateInt === dayOf(result),
    );
    const isJoined = isBatched(app, type, result);
    const row: SurveyResult = {
      HHUserID,
      SurveyProcessID: ofDay[0]?.SurveyProcessID ?? crypto.randomUUID(),
      SurveyBatchID: (isJoined && ofDay[0]?.SurveyBatchID) || crypto.randomUUID(),
      SurveyRecordTypeID: type.id,
      SurveyTypeID: type.survey,
      CompanionOwnerID: 0,
      SurveyBatchCustomerID: VisitCustomerID,
      MainEntityID: entityOf(app, type),
      MainEntityValue: result.MainEntityValue ?? 0,
      HHLogJourneyNo,
      HHLogVisitNo,
      SurveyBatchRecordNote: '',
      CustomBit1: result.CustomBit1 ?? null,
      CustomInt1: result.CustomInt1 ?? 0,
      CustomText1: result.CustomText1 ?? '',
      CustomDate1: result.CustomDate1 ?? save.date,
      // Null is a figure that nobody knows.
      CustomNumeric1: result.CustomNumeric1 === undefined ? 0 : result.CustomNumeric1,
      PictureID: result.PictureID ?? null,
      SurveyBatchDate: result.SurveyBatchDate ?? save.date,
      SurveyBatchDateInt: dayOf(result),
      Longitude: place?.longitude ?? null,
      Latitude: place?.latitude ?? null,
      _IsPart: result._IsPart ?? null,
    };
    const before = ofDay.find((one) => one.isOpen && isSameMatter(one, row));
    if (isJoined && !isPicture(result) && before)
      await tx.updateData({ bfruSupervisorSurveyResults: [{ pk: { Id: before.Id }, dt: correction(row) }] });
    else added.push(row);
  }
  if (added.length > 0) await save.insert(bfruSupervisorSurveyResults, added);
}

/** Finishes checks without a new result, as when the last open salesman has left the team: what was found earlier today is all of it. */
export async function finishEarlier(app: App, tx: Transaction, names: readonly RecordName[]): Promise<void> {
  const today = {
    SurveyBatchDateInt: dayNumber(app.core.getDate()),
    SurveyBatchCustomerID: app.action.getLogState(tx).VisitCustomerID,
    HHUserID: app.core.getIntSetting('HHUserID', 0),
  };
  // An audit has no results of its own.
  const ids = names.map((name) => recordTypes[name === 'VanAudit' ? 'VanAuditCash' : name].id);
  const bfruSupervisorSurveyResults = ids.map((SurveyRecordTypeID) => ({
    pk: { SurveyRecordTypeID, ...today },
    dt: { _IsPart: 0 },
  }));
  await tx.updateData({ bfruSupervisorSurveyResults });
}

/** A corrected result stays where it belongs. */
const correction = ({ SurveyBatchID, SurveyProcessID, ...changed }: SurveyResult) => changed;

const isSameMatter = (one: SurveyResult, other: SurveyResult): boolean =>
  one.SurveyRecordTypeID === other.SurveyRecordTypeID &&
  one.SurveyBatchCustomerID === other.SurveyBatchCustomerID &&
  one.MainEntityID === other.MainEntityID &&
  one.MainEntityValue === other.MainEntityValue;

/** Where the company checks categories in place of items, the level of these makes another kind of each. */
const entityOf = ({ tolka }: App, { entity, mayBeCategory }: RecordType): number =>
  mayBeCategory ? entity + Math.max(0, tolka.getSetting('DistributionItemCategoryLevel', 0)) : entity;

/** A result of today, with the name of its kind. */
export type FoundToday = ResultValues & { record: RecordName };

/**
 * The last result of today for each question, item or salesman: at the visited customer, or of salesmen wherever that was. Pictures have
 * record types of their own.
 */
export async function foundToday(
  app: App,
  tx: Transaction,
  records: readonly RecordName[],
): Promise<FoundToday[]> {
  const today = dayNumber(app.core.getDate());
  const visited = app.core.getIntSetting('VisitCustomerID', 0);
  const stored = await tx.getData(RESULTS, today);
  const found = new Map<string, FoundToday>();
  for (const record of records) {
    const type = recordTypes[record];
    for (const row of stored) {
      const isHere = type.entity === Entity.salesman || row.SurveyBatchCustomerID === visited;
      if (row.SurveyRecordTypeID !== type.id || row.SurveyBatchDateInt !== today || !isHere) continue;
      found.set(`${record} ${row.MainEntityValue} ${row.PictureID}`, { ...row, record });
    }
  }
  return [...found.values()];
}
