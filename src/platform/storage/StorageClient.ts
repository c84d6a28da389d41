/** The app's end of its storage. The other end, `StorageHost.ts`, is in a worker or in the same thread. */
import { addRows, isPacked, type SelectedRow } from './packedRows.ts';
import type { Files, Records, Storage } from './Storage.ts';
import type { StorageHost } from './StorageHost.ts';
import { inLargeParts, partsOf } from './streams.ts';

export interface StorageStart {
  hasFiles: boolean;
  settings: Map<string, string>;
}

export const storageClient = (
  host: StorageHost,
  { hasFiles, settings }: StorageStart,
  records: Records,
): Storage => ({
  hasFiles,
  settings,
  async run(steps) {
    // One array for each step, made before the call because parts of a result may arrive while the
    // host still works. With two steps, a part for step 1 goes to `rows[1]`, whatever has come for
    // step 0.
    const rows = steps.map((): SelectedRow[] => []);
    const answers = await host.run(steps, (step, part) => addRows(rows[step]!, part));
    // A packed answer is added to the rows that came before it for the same step; any other answer
    // is passed on as it is.
    return answers.map((answer, step) => (isPacked(answer) ? addRows(rows[step]!, answer) : answer));
  },
  commit: (changes) => host.commit(changes),
  rollback: () => host.rollback(),
  closeDatabase: () => host.closeDatabase(),
  importPackage: (fileName, options) => host.importPackage(fileName, options),
  exportPackage: (fileName, rows, secrets) => host.exportPackage(fileName, rows, secrets),
  files: filesOf(host),
  records,
  isThere: () => host.isThere(),
  close: () => host.close(),
});

const filesOf = (host: StorageHost): Files => ({
  async write(fileName, content) {
    const writer = await host.createFile(fileName);
    try {
      for await (const part of inLargeParts(bytesOf(content))) await host.appendToFile(writer, part);
    } catch (error) {
      await host.cancelFile(writer);
      throw error;
    }
    // Outside the `try`: the host forgets the writer's number once it is asked to finish, so
    // cancelling after a failed finish would find no writer.
    await host.finishFile(writer);
  },
  async read(fileName) {
    const content = await host.openFile(fileName);
    // A missing file comes through as the value that the host gave for it. A file without content
    // is still a Blob, and gives an array of length 0.
    return content && new Uint8Array(await content.arrayBuffer());
  },
  delete: (fileName) => host.deleteFile(fileName),
  copy: (from, to) => host.copyFile(from, to),
  list: (folder) => host.listFiles(folder),
});

async function* bytesOf(content: Parameters<Files['write']>[1]): AsyncGenerator<Uint8Array> {
  if (typeof content === 'string') yield new TextEncoder().encode(content);
  else if (content instanceof Uint8Array) yield content;
  else yield* partsOf(content);
}
