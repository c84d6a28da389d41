/** Taps, types, scans and kills all over the app, with a service that lies and a device that is full now and then. */
import { test } from 'vitest';
import type { Role } from '../sandbox/demo/owners.ts';
import { letLoose } from './monkey/Monkey.ts';

// To search for longer: LIVES=20 STEPS=300 ROLE=supervisor npx vitest run monkey. To repeat a failure: SEED=… that it names.
const { STEPS = '60', SEED = '1', ROLE = 'salesman', LIVES = '1' } = process.env;

test(`whatever a ${ROLE} taps, the app goes on and loses nothing`, async () => {
  for (let life = 0; life < Number(LIVES); life++)
    await letLoose(ROLE as Role, Number(SEED) + life, Number(STEPS));
}, 3_600_000);
