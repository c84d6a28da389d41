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

/** Files as records of a key-value store: a map in tests, IndexedDB in a browser without private file storage. */
export interface FileRecords {
  get(fileName: string): Promise<Blob | undefined>;
  set(fileName: string, content: Blob): Promise<void>;
  delete(fileName: string): Promise<void>;
  keys(): Promise<string[]>;
}

export const filesIn = (records: FileRecords): FileStore => ({
  open: (fileName) => records.get(fileName),
  async create(fileName) {
    const parts: Uint8Array<ArrayBuffer>[] = [];
    return {
      write: (part) => parts.push(part.slice()),
      finish: () => records.set(fileName, new Blob(parts)),
      cancel: async () => {},
    };
  },
  delete: (fileName) => records.delete(fileName),
  async list(folder) {
    const names = (await records.keys()).filter((name) => name.startsWith(`${folder}/`));
    return names.map((name) => name.slice(folder.length + 1));
  },
});
