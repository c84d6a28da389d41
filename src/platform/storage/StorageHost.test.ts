import { expect, test } from 'vitest';
import { memoryStorage } from './memoryStorage.ts';

test('files that are written at the same time keep what is theirs', async () => {
  const { files } = await memoryStorage();
  const names = ['images/shelf', 'images/shelf_', 'media/plan'];
  await Promise.all(names.map((name) => files.write(name, `This is ${name}`)));
  for (const name of names) expect(new TextDecoder().decode(await files.read(name))).toBe(`This is ${name}`);
});
