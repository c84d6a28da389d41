/** Where SQLite's files lie: in the browser's private file storage, or as blocks in memory. */
export interface DatabaseFiles {
  /** The name under which SQLite finds them. */
  readonly vfs: string;
  /** What stands before their names there. */
  readonly folder: string;
  /** How a transaction can be undone on these files. */
  readonly journal: 'TRUNCATE' | 'MEMORY';
  names(): string[];
  /** Writes a whole file. What was written of a file that fails half-way is gone. */
  create(name: string, content: AsyncIterable<Uint8Array<ArrayBuffer>>): Promise<void>;
  read(name: string): Blob;
  delete(name: string): void;
  /** A commit has ended: answers once it is durable. When it fails, the files are as they were before the commit. */
  save(): Promise<void>;
  /** False when the browser's data were deleted in the meantime. What is written then goes nowhere, and can be read all the same. */
  areThere(): Promise<boolean>;
  /** Lets go of the files, so that another window can open them. */
  close(): void;
}
