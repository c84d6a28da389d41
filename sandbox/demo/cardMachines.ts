/** The card machines on the counter, and how machines can be reached. */
import {
  bfrdSpanMachine,
  bfrdSpanMachineConnectionMode,
  type SpanMachine,
} from '../../src/data/tables/cardMachines.ts';
import { rows } from '../data.ts';
import { demo } from './demo.ts';

/**
 * Fills in a whole row from what differs between machines. The number must be a single digit, as
 * it completes the last group of twelve in the ID.
 */
const machine = (
  number: number,
  SpanMachineDescription: string,
  more: Partial<SpanMachine> & { by: object },
): SpanMachine => {
  // Taken out so that it does not end up as a field of the row; it is stored as JSON text instead.
  const { by, ...own } = more;
  // The machine's own values come last so that they win over the defaults: machine 3 turns
  // SpanMachineIsActive from 1 to 0.
  return {
    SpanMachineID: `5c000000-0000-4000-8000-00000000000${number}`,
    SpanMachineDescription,
    SpanMachineDeviceNumber: `GV-${700 + number}`,
    SpanMachineDeviceModel: 'P400',
    SpanMachineIsActive: 1,
    SpanMachineConnectionModeID: 1,
    SpanMachineConnectionModeParamJsonValue: JSON.stringify(by),
    SpanMachineIsDefault: 0,
    ...own,
  };
};

const params = (...names: string[]): string => JSON.stringify({ params: names.map((name) => ({ name })) });

/**
 * The keys in each machine's "by" match the parameter names of its connection mode, so change both
 * together. Roles other than cashier get the modes but an empty list of machines.
 */
export default demo(({ role }) => [
  rows(bfrdSpanMachineConnectionMode, [
    { SpanMachineConnectionModeID: 1, SpanMachineConnectionModeParamJson: params('IPAddress', 'Port') },
    {
      SpanMachineConnectionModeID: 2,
      SpanMachineConnectionModeParamJson: params('Port', 'Rate', 'Parity', 'DataBits', 'StopBits'),
    },
  ]),
  rows(
    bfrdSpanMachine,
    role === 'cashier'
      ? [
          machine(1, 'Counter 1', {
            SpanMachineIsDefault: 1,
            by: { IPAddress: '192.168.1.40', Port: '5000' },
          }),
          machine(2, 'Counter 2', { by: { IPAddress: '192.168.1.41', Port: '5000' } }),
          machine(3, 'Old machine', {
            SpanMachineDeviceModel: 'VX 820',
            SpanMachineIsActive: 0,
            SpanMachineConnectionModeID: 2,
            by: { Port: 'COM3', Rate: '9600', Parity: 'None', DataBits: '8', StopBits: '1' },
          }),
        ]
      : [],
  ),
]);
