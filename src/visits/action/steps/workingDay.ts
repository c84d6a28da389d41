/** The working day around the visits. */
import { steps } from '../LogSteps.ts';

/**
 * Start and end share one builder, so only the step number tells them apart. The codes passed for
 * breaks and clocking never reach the log, only 2 for a barcode or 1.
 */
const kinds = steps(({ step, fields }) => ({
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

declare module '../LogSteps.ts' {
  interface LogSteps extends ReturnType<typeof kinds> {}
}
