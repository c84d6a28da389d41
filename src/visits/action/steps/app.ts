/** The app and its user. */
import { steps } from '../LogSteps.ts';
import type { Text } from '../StepFields.ts';

/**
 * Steps without details return an empty object. For wrong tries only a missing userId becomes
 * null, so user 0 is stored as "0". The end of a sync takes its type from the menuLevel setting,
 * or 1 if that is unset.
 */
const kinds = steps(({ step, fields, app }) => ({
  onStartApplication: step(1, () => {
    const { device } = app;
    // The spread versions fill character fields 2 to 4 and the number field, so they leave the
    // device ID alone. Platform "Web", model "X1" and version "12" give the number "Web_X1_12".
    return {
      HHLogCustomCharField1: device.getDeviceId(),
      ...fields.versions,
      HHLogTransNumber: [device.getDevicePlatform(), device.getDeviceModel(), device.getDeviceVersion()].join(
        '_',
      ),
    };
  }),
  onLogout: step(311, () => ({})),
  onChangePassword: step(312, () => ({})),
  /** Of a password, whose it is. */
  onWrongTries: step(314, (kind: 'approval' | 'password', wrong: number, userId?: number) => ({
    HHLogCustomCharField1: kind,
    HHLogCustomCharField2: userId === undefined ? null : String(userId),
    HHLogCustomIntField1: wrong,
  })),

  /** Kinds are "fullSync", "fullUpload", "DownloadExceptions" and "ConfirmAutoLoad". */
  onFinishSync: step(71, (kind: string, flag: 0 | 1, note?: Text) => ({
    HHLogCustomCharField1: kind,
    ...fields.versions,
    HHLogCustomIntField1: 1,
    HHLogCustomIntField2: flag,
    HHLogTransNumber: note,
    HHLogTransType: app.core.getIntSetting('menuLevel', 1),
  })),
  onEODSync: step(313, (kind: string) => ({ HHLogCustomCharField1: kind })),
}));
export default kinds;

declare module '../LogSteps.ts' {
  interface LogSteps extends ReturnType<typeof kinds> {}
}
