/** Two salesmen of one company with their phones, for tests. */
import { createCompany } from '../../../sandbox/company.ts';
import type { CompanyData } from '../../../sandbox/data.ts';
import { demoData } from '../../../sandbox/demo/index.ts';
import type { Role } from '../../../sandbox/demo/owners.ts';
import { startTestApp, type TestApp } from '../../../tests/app.ts';

export type Phones = { sami: TestApp; omar: TestApp };

export async function two(
  settings: Record<string, string | number> = {},
  /** What the company has known of each of them before. */
  fill: (data: CompanyData, role: Role) => void = () => {},
): Promise<Phones> {
  const company = createCompany({
    async data(role, ...deployment) {
      const data = await demoData(role, ...deployment);
      fill(data, role);
      return data;
    },
  });
  for (const [code, value] of Object.entries(settings)) company.setSetting(code, value);
  const phone = (user: string, role: 'salesman' | 'colleague') =>
    startTestApp({ user, role, company, device: { identifier: `${user}-phone` } });
  return { sami: await phone('sami', 'salesman'), omar: await phone('omar', 'colleague') };
}

/** Both apps are killed, and started again. */
export async function killBoth({ omar, sami }: Phones): Promise<void> {
  for (const phone of [sami, omar]) await phone.stop();
  for (const phone of [sami, omar]) await phone.start();
  await sami.signIn('sami');
  await omar.signIn('omar');
}
