/** The home of a warehouse keeper begins with who he is, and with the branch that he works for. */
import { html } from 'lit';
import { texts } from '../../../base/translations.ts';
import { JourneyLevel } from '../../../core/menu/menuEntries.ts';
import type { Company, Owner } from '../../../data/tables/owner.ts';
import type { HHUser } from '../../../data/tables/users.ts';
import { code } from '../../../kit/number.ts';
import { fact } from '../../../kit/parts.ts';
import { homeBlock } from '../HomeBlock.ts';

const words = texts({
  welcome: ['Welcome, {0}', 'أهلًا بك، {0}', 'Bienvenue, {0}'],
  branch: ['Branch', 'الفرع', 'Agence'],
  address: ['Address', 'العنوان', 'Adresse'],
  phone: ['Phone', 'الهاتف', 'Téléphone'],
  supervisor: ['Supervisor', 'المشرف', 'Superviseur'],
  number: ['Number', 'الرقم', 'Numéro'],
});

type Welcome = Partial<Company & Owner & HHUser>;

/** Of a field that several records have, the first one holds that fills it in: 0 and an empty text do not. */
export function mergeFilled(...records: (object | undefined)[]): Welcome {
  const merged: Record<string, unknown> = {};
  for (const [name, value] of records.flatMap((record) => Object.entries(record ?? {})))
    merged[name] ||= value;
  return merged;
}

export default homeBlock<Welcome>({
  name: 'welcome',
  apps: ['KyStore'],
  levels: [JourneyLevel.Company],
  read: async ({ tolka }, tx) =>
    mergeFilled(await tolka.getCompany(tx), await tolka.getOwner(tx), await tolka.getHHUser(tx)),
  view(home, welcome) {
    const { BranchAddress1, CompanyTel, OwnerRefNo } = welcome;
    return html`<section class="pack">
      <h2 class="head">${home.text(words.welcome, home.lan(welcome, 'HHUserDesc'))}</h2>
      <dl class="facts">
        ${fact(home.text(words.branch), home.lan(welcome, 'BranchDesc'))}
        ${fact(home.text(words.address), BranchAddress1)}
        ${fact(home.text(words.phone), CompanyTel && code(CompanyTel))}
        ${fact(home.text(words.supervisor), home.lan(welcome, 'SupervisorName'))}
        ${fact(home.text(words.number), OwnerRefNo && code(OwnerRefNo))}
      </dl>
    </section>`;
  },
});
