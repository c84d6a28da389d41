/** The app and its user, and the working day around the visits. */
import { type LogText, steps } from '../LogSteps.ts';

/**
 * Steps of the day reuse one builder for start and end, so a change in fields alters both. A speed
 * meter reading is stored as text beside the van's ID, which is "-1" when unset, and an empty note
 * becomes null. Breaks store their start and expected end as text, and of the code only whether it
 * was a barcode.
 */
const kinds = steps(({ step, fields, app }) => ({
  onStartApplication: step(1, () => {
    const { device } = app;
    // The number joins platform, model and version with underscores, in that order. The versions
    // may be spread after the device ID because they do not contain the first character field.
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
  /** Of wrong passwords the log also says whose they are. */
  onWrongTries: step(314, (kind: 'approval' | 'password', wrong: number, userId?: number) => ({
    HHLogCustomCharField1: kind,
    HHLogCustomCharField2: userId === undefined ? null : String(userId),
    HHLogCustomIntField1: wrong,
  })),

  /** Kinds are "fullSync", "fullUpload", "DownloadExceptions" and "ConfirmAutoLoad". */
  onFinishSync: step(71, (kind: string, flag: 0 | 1, note?: LogText) => ({
    HHLogCustomCharField1: kind,
    ...fields.versions,
    HHLogCustomIntField1: 1,
    HHLogCustomIntField2: flag,
    HHLogTransNumber: note,
    HHLogTransType: app.core.getIntSetting('menuLevel', 1),
  })),
  onEODSync: step(313, (kind: string) => ({ HHLogCustomCharField1: kind })),

  // The working day -------------------------------------------------------------------------------------------------

  onStartSpeedMeter: step(12, fields.speedMeter),
  onEndSpeedMeter: step(34, fields.speedMeter),
  onStartLaunchBreak: step(320, fields.launchBreak),
  onEndLaunchBreak: step(321, fields.launchBreak),
  onClockIn: step(322, fields.allowedByCode),
  onClockOut: step(323, fields.allowedByCode),
  onOpenWorkingDay: step(324, fields.workingDay),
  onCloseWorkingDay: step(325, fields.workingDay),
}));
export default kinds;

/**
 * Merges the inferred steps into LogSteps at compile time, so their names and arguments are
 * written once, in the object above.
 */
declare module '../LogSteps.ts' {
  interface LogSteps extends ReturnType<typeof kinds> {}
}
