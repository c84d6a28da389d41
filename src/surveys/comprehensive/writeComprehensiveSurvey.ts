/** The rows of a comprehensive survey: those of all places, whatever is shown of them. */
import { namesFrom } from '../../base/names.ts';
import type { Picture } from '../../core/images/album.ts';
import type { NumberedVoucher } from '../../core/numbering/numbering.ts';
import { type DocumentSave, madeInVisit } from '../../core/product/saveDocument.ts';
import {
  bfruMSComprehensiveDetail,
  bfruMSComprehensiveHeader,
  bfruMSComprehensivePicturesData,
  type CompetitorCheck,
} from '../../data/tables/comprehensiveSurveys.ts';
import { bfruVoucherPicturesData } from '../../data/tables/visits.ts';
import { pictureRows } from '../../documents/pictures.ts';
import { type CheckAnswer, type ComprehensiveSurvey, Found } from './ComprehensiveSurvey.ts';

interface SavedSurvey {
  vou: NumberedVoucher;
  CustomerID: number;
  survey: ComprehensiveSurvey;
  note: string;
  /** Of the shop as a whole. */
  pictures: readonly Picture[];
}

/**
 * All four inserts go through the same save and carry the type and number of the voucher, which
 * tie the rows together.
 */
export async function writeComprehensiveSurvey(
  save: DocumentSave,
  { CustomerID, note, pictures, survey, vou }: SavedSurvey,
): Promise<void> {
  // YearID is taken out so that the spread below does not bring it into the rows; the rest says
  // who made them.
  const { YearID: _, ...madeBy } = madeInVisit(save);
  const name = { MSComprehensiveType: vou.VouTypeID, MSComprehensiveNumber: vou.VouNumber };
  const made = {
    ...name,
    ...madeBy,
    CustomerID,
    MSComprehensiveStatusID: 'A',
    MSComprehensiveDate: save.date,
    MSComprehensiveFiscDate: save.fiscDate,
  };
  // Entries of a pair and its answer, used twice: for the pictures and for the details.
  const { answered } = survey;
  // There is no filter on found here, so pictures of a pair that is still open are saved too,
  // although it gets no detail row.
  await save.insert(
    bfruMSComprehensivePicturesData,
    answered.flatMap(([pair, answer]) =>
      answer.pictures.map(({ PictureID, PictureNotes, PictureRankID, PictureTakeTime }) => ({
        ...name,
        ...pair,
        PictureID,
        HHUserID: madeBy.HHUserID,
        CustomerID,
        PictureTakeTime,
        PictureNotes,
        PictureRankID,
      })),
    ),
  );
  // One row for each reported check, or a single row without a check. A found pair with two
  // reported checks gives two rows with the same CompetitorIsExist; a missed one with none gives
  // one row with CheckID 0. Without that row the finding itself would be lost.
  await save.insert(
    bfruMSComprehensiveDetail,
    answered
      .filter(([, { found }]) => found !== Found.open)
      .flatMap(([pair, { found }]) => {
        const reported = survey.reported(pair);
        const lines = reported.length > 0 ? reported.map(checkColumns) : [NO_CHECK];
        return lines.map((line) => ({ ...made, ...pair, CompetitorIsExist: found, ...line }));
      }),
  );
  // An empty note is saved as null. The header is written even if no pair was answered.
  await save.insert(bfruMSComprehensiveHeader, [
    { ...made, MSComprehensiveSerial: vou.CurrentSerial, MSComprehensiveNote: note || null },
  ]);
  await save.insert(
    bfruVoucherPicturesData,
    pictureRows(vou, { HHUserID: madeBy.HHUserID, CustomerID }, pictures),
  );
}

/** It was found, or missed, and there was nothing else to say. */
const NO_CHECK = {
  CheckID: 0,
  CheckValueTypeID: 0,
  ChoiceID: 0,
  ChoiceVal: '',
  ChoiceNumVal: 0,
  ChoiceDescLan1: '',
  ChoiceDescLan2: '',
  ChoiceDescLan3: '',
  ChoiceDescLan4: '',
};

/**
 * Fills the same columns as NO_CHECK, so that detail rows have one shape whether or not a check
 * was reported. The names come from the check, under ChoiceDesc.
 */
const checkColumns = ([check, { ChoiceID, ChoiceVal }]: readonly [CompetitorCheck, CheckAnswer]) => ({
  CheckID: check.CheckID,
  CheckValueTypeID: check.CheckValueTypeID,
  ChoiceID,
  ChoiceVal,
  ChoiceNumVal: 0,
  ...namesFrom(check, 'CheckName', 'ChoiceDesc'),
});
