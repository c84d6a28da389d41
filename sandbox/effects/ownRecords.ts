/** What was entered among the records of the company, such as notes, tasks and working days, as it was sent last. */
import { withColumns } from '../data.ts';
import { effect } from '../effect.ts';
import type { Uploaded } from '../records.ts';
import { tables } from '../tables.ts';

const FIRST_ID = 1_001;

export default effect((data, { uploaded }) => {
  for (const { among: known, key, name } of tables) {
    if (!known) continue;
    const records = (data.get(known.name) ?? []) as Uploaded[];
    data.set(known.name, records);
    const keys = [key, known.key].map((names) => names.filter((column) => column in known.columns));
    for (const [index, sent] of uploaded(name).entries()) {
      const record = withColumns<Uploaded>(known, sent);
      const earlier = records.find((one) =>
        keys.some((names) => names.length > 0 && names.every((column) => one[column] === sent[column])),
      );
      for (const column of known.key) record[column] ??= earlier?.[column] ?? FIRST_ID + index;
      if (earlier) Object.assign(earlier, record);
      else records.push(record);
    }
  }
});
