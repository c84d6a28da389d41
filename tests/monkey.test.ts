import { test } from 'vitest';
import type { Role } from '../sandbox/demo/owners.ts';
import { letLoose } from './monkey/Monkey.ts';

// To search for longer: STEPS=5000 npx vitest run monkey. To repeat a failure: SEED=… and ROLE=… with what it names.
const { STEPS = '60', SEED = '1', ROLE, LIVES = '1' } = process.env;
const roles: Role[] = ['salesman', 'merchandiser', 'supervisor', 'storekeeper', 'cashier'];

test.each(roles.filter((role) => !ROLE || role === ROLE))(
  'whatever a %s taps, the app goes on and loses nothing',
  async (role) => {
    for (let life = 0; life < Number(LIVES); life++) await letLoose(role, Number(SEED) + life, Number(STEPS));
  },
  3_600_000,
);
