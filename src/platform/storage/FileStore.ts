/** Where files lie, below the app's data folder. Pictures, media and packages; the databases have their own place. */
export interface FileStore {
  open(fileName: string): Promise<Blob | undefined>;
  /** An earlier file of this name stays until the new one is finished. */
  create(fileName: string): Promise<FileWriter>;
  /** Deleting a file that does not exist succeeds. */
  delete(fileName: string): Promise<void>;
  /** The names of the files in a folder, without the folder. */
  list(folder: string): Promise<string[]>;
}

export interface FileWriter {
  /** The part may be changed afterwards. */
  write(part: Uint8Array<ArrayBuffer>): void;
  finish(): Promise<void>;
  cancel(): Promise<void>;
}

/**
 * Files as records of a key-value store: a map in tests, IndexedDB in a browser without private file storage. They are stored as
 * bytes, since private windows of Safari take no Blob. Earlier versions have stored Blobs.
 */
export interface FileRecords {
  get(fileName: string): Promise<ArrayBuffer | Blob | undefined>;
  set(fileName: string, content: ArrayBuffer): Promise<void>;
  delete(fileName: string): Promise<void>;
  keys(): Promise<string[]>;
}

export const filesIn = (records: FileRecords): FileStore => ({
  async open(fileName) {
    const content = await records.get(fileName);
    return content && new Blob([content]);
  },
  async create(fileName) {
    const parts: Uint8Array<ArrayBuffer>[] = [];
    return {
      write: (part) => parts.push(part.slice()),
      finish: async () => records.set(fileName, await new Blob(parts).arrayBuffer()),
      cancel: async () => {},
    };
  },
  delete: (fileName) => records.delete(fileName),
  async list(folder) {
    const names = (await records.keys()).filter((name) => name.startsWith(`${folder}/`));
    return names.map((name) => name.slice(folder.length + 1));
  },
});
