/**
 * Each file in this folder has the rows of one subject:
 *
 *   export default demo(({ days }) => [rows(bfrdTask, [{ TaskID: 1, TaskDate: days.at(-1, 9) }])]);
 */
import type { TableRows } from '../data.ts';
import type { Days } from './days.ts';
import type { Role } from './owners.ts';

/** Whose device is to be filled, on which day. */
export interface Device {
  role: Role;
  dbVersion: string;
  days: Days;
}

export type Demo = (device: Device) => TableRows[] | Promise<TableRows[]>;

export const demo = (tables: Demo) => tables;
