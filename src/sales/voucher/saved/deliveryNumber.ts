/*
 * Starts confirming the reserved number through `core.run` and returns before that has ended.
 */
import { confirmNumber } from '../delivery/reservedNumber.ts';
import type { Follow } from '../save.ts';

/** Nobody waits for it. */
const confirmReserved: Follow = (screen) => {
  void screen.core.run(() => confirmNumber(screen));
};
export default confirmReserved;
