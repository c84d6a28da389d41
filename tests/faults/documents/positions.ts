/*
 * Stores one GPS position with the device's time and then has the positions sent, without a
 * document or a number.
 */
import { toTolkaString } from '../../../src/base/dates.ts';
import { sendPositions } from '../../../src/data/device/PositionLog.ts';
import { documentKind } from '../documentKind.ts';

/** Each is sent at once, besides the other work. */
export default documentKind(async (app, random) => {
  // Whole degrees from 0 to 89 and from 0 to 179.
  const place = { Latitude: random.below(90), Longitude: random.below(180) };
  const position = { GpsLogDate: toTolkaString(app.core.getDate()), HHUserID: '1', ...place };
  await app.data.transaction((tx) =>
    tx.insertData({ bfruGpsLog: [{ ...position, Accuracy: null, GpsFullInfo: '{}' }] }),
  );
  // The transaction is awaited first, so the new row is stored before the sending starts.
  await sendPositions(app);
});
