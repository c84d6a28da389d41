/*
 * Saves a technician under either an ID already on the device or a new one, with a random name and
 * mobile number.
 */
import { techniciansOf } from '../../../src/core/product/technicians.ts';
import { saveTechnician } from '../../../src/loyalty/technicians/technicians.ts';
import { Approvals } from '../../../src/ui/access-card/Approvals.ts';
import { documentKind } from '../documentKind.ts';

/** A technician who is registered, or one from before whose name has changed. */
export default documentKind(
  async (app, random) => {
    const known = await app.data.transaction((tx) =>
      techniciansOf(tx, app.core.getIntSetting('VisitCustomerID', 0)),
    );
    // About half of the time a known ID is used again. With nobody known, pick gives undefined and
    // the expression falls through to a new UUID, so there is always an ID.
    const ReferenceUserID =
      (random.isOnceIn(2) && random.pick(known)?.ReferenceUserID) || crypto.randomUUID();
    const values = {
      ReferenceUserID,
      UserID: null,
      isNew: true,
      name: `Technician ${random.below(99)}`,
      mobile: '',
      UserNumber: null,
      FoilStaffTypeID: 1,
      UserIsHold: 0 as const,
      CustomerUserPictureId: null,
    };
    return saveTechnician(app, values, `9665${random.below(99_999_999)}`, new Approvals(app));
  },
  undefined,
  { changesEarlier: 1 },
);
