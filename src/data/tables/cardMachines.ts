/** Card machines that stand on a counter, and how it speaks to them. */
import { bit, dateTime, guid, int, type Row, table, text } from './table.ts';

const machine = {
  SpanMachineID: guid,
  SpanMachineDescription: text,
  SpanMachineDeviceNumber: text.null,
  SpanMachineDeviceModel: text.null,
  SpanMachineIsActive: bit,
  /** 1 over the network, 2 over a serial port. */
  SpanMachineConnectionModeID: int,
  /** The values of its parameters by their names, as JSON. */
  SpanMachineConnectionModeParamJsonValue: text,
};

export const bfrdSpanMachine = table('bfrdSpanMachine', { ...machine, SpanMachineIsDefault: bit });
export type SpanMachine = Row<typeof bfrdSpanMachine>;

/** One that was set up or changed on this device, as it was saved last. */
export const bfruSpanMachine = table(
  'bfruSpanMachine',
  { ...machine, SpanMachineCreationDate: dateTime, SpanMachineIsDefault: bit },
  ['SpanMachineID'],
  { among: bfrdSpanMachine },
);
export type ChangedSpanMachine = Row<typeof bfruSpanMachine>;

export const bfrdSpanMachineConnectionMode = table('bfrdSpanMachineConnectionMode', {
  SpanMachineConnectionModeID: int,
  /** What it has to know, as JSON: `{"params":[{"name":"Port"}]}`. */
  SpanMachineConnectionModeParamJson: text.null,
});
export type SpanMachineConnectionMode = Row<typeof bfrdSpanMachineConnectionMode>;
