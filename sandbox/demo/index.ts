/** The master data of a food distributor, as one of its devices receives it: what the files beside this one have. */
import { type CompanyData, companyData } from '../data.ts';
import { defaultsIn } from '../folder.ts';
import { daysFrom } from './days.ts';
import type { Demo } from './demo.ts';
import type { Role } from './owners.ts';

const subjects = await defaultsIn<Demo>(new URL('./', import.meta.url));

export async function demoData(role: Role, dbVersion: string, today: Date): Promise<CompanyData> {
  const device = { role, dbVersion, days: daysFrom(today) };
  const tables = await Promise.all(subjects.map((subject) => subject(device)));
  return companyData(tables.flat());
}
