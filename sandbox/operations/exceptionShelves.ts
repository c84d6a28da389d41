/** The shelves that were looked at because of an exception, with their plans and the pictures of the work there. */
import type { UserTask } from '../../src/data/tables/exceptions.ts';
import type { Location, LocationPlanogram } from '../../src/data/tables/locations.ts';
import { tableOf } from '../data.ts';
import { mediaFile, PLAN } from '../demo/media.ts';
import { operations } from '../operation.ts';

/** Of each of the first shelves there is a picture of before, and one of after. */
const SHOWN = 2;

/**
 * Finds the task that belongs to a report and answers with the shelves, a plan picture for each
 * planogram and before-and-after pictures for the first shelves. The pictures are made from the
 * plan files in the demo media, encoded as base64, and carry the completion time of the task. The
 * shelves are given the task's target customer, whichever customer they had.
 */
export default operations(({ masterData }) => ({
  GetExceptionSurveyLocations: async ({ msreportid }, owner) => {
    const data = await masterData(owner);
    const task = tableOf<UserTask>(data, 'bfrdUserTask').find(
      ({ MSReportID }) => MSReportID !== null && MSReportID === Number(msreportid),
    );
    if (!task) return { success: false, messageCode: 'InvalidData' };
    const locations = tableOf<Location>(data, 'bfrdLocation');
    const picture = (LocationID: number, PictureID: string, plan: string, PictureNotes: string | null) => ({
      LocationID,
      PictureID,
      PictureTakeTime: task.TaskCompletedDate,
      PictureNotes,
      PictureRankID: null,
      PictureContent: Buffer.from(mediaFile(String(PLAN.type), plan)!).toString('base64'),
    });
    // The picture of before is the plan of the next shelf, so that it differs from the one after.
    // For shelves A, B and C, A shows B and then A, and B shows C and then B. With two shown, the
    // table therefore needs a third shelf, and a media file must exist under each number used.
    return {
      success: true,
      data: locations.map((location) => ({ ...location, CustomerID: task.TargetCustomerID })),
      data1: tableOf<LocationPlanogram>(data, 'bfrdLocationPlanogram').map(
        ({ LocationID, LocationPlanogramID: plan }) =>
          picture(LocationID, `plan-${plan}`, String(plan), null),
      ),
      data2: locations
        .slice(0, SHOWN)
        .flatMap(({ LocationID }, index) => [
          picture(
            LocationID,
            `report-${msreportid}-${LocationID}-1`,
            String(locations[index + 1]!.LocationID),
            'Before',
          ),
          picture(LocationID, `report-${msreportid}-${LocationID}-2`, String(LocationID), 'After'),
        ]),
    };
  },
}));
