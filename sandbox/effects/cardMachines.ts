/** Card machines as they were set up on a counter. */
import {
  bfrdSpanMachine,
  type ChangedSpanMachine,
  type SpanMachine,
} from '../../src/data/tables/cardMachines.ts';
import { tableOf, withColumns } from '../data.ts';
import { effect } from '../effect.ts';

export default effect((data, { uploaded }) => {
  const machines = tableOf<SpanMachine>(data, 'bfrdSpanMachine');
  for (const changed of uploaded<ChangedSpanMachine>('bfruSpanMachine')) {
    const machine = withColumns<SpanMachine>(bfrdSpanMachine, changed);
    // A known machine is overwritten in place and a new one is pushed, so a second upload with the
    // same `SpanMachineID` updates the row instead of doubling it, and the later upload wins.
    const known = machines.find(({ SpanMachineID }) => SpanMachineID === machine.SpanMachineID);
    if (known) Object.assign(known, machine);
    else machines.push(machine);
  }
});
