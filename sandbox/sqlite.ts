/** The same database engine as on the device, in memory. A database comes from a file's bytes and goes back to them. */
import sqlite3InitModule, { type Database, type Sqlite3Static } from '@sqlite.org/sqlite-wasm';
import { Connection } from '../src/platform/storage/Connection.ts';

let engine: Promise<Sqlite3Static> | undefined;
function loadEngine(): Promise<Sqlite3Static> {
  engine ??= sqlite3InitModule();
  return engine;
}

export async function openDatabase(file?: Uint8Array): Promise<Database> {
  const { capi, oo1, wasm } = await loadEngine();
  const database = new oo1.DB(':memory:');
  if (file) {
    const flags = capi.SQLITE_DESERIALIZE_FREEONCLOSE | capi.SQLITE_DESERIALIZE_RESIZEABLE;
    const memory = wasm.allocFromTypedArray(file);
    database.checkRc(
      capi.sqlite3_deserialize(database.pointer!, 'main', memory, file.byteLength, file.byteLength, flags),
    );
  }
  return database;
}

export async function fileOf(database: Database): Promise<Uint8Array<ArrayBuffer>> {
  const { capi } = await loadEngine();
  return new Uint8Array(capi.sqlite3_js_db_export(database));
}

let made = 0;

/** The file of a new database. The device's own connection fills it, since that is the fast one. */
export async function makeDatabase(fill: (connection: Connection) => void): Promise<Uint8Array<ArrayBuffer>> {
  const sqlite3 = await loadEngine();
  // Two connections to the same name share one database in memory, which lives until both are closed.
  const place = { filename: `/made-${++made}`, vfs: 'memdb' };
  const database = new sqlite3.oo1.DB(place);
  const connection = new Connection(sqlite3, place.filename, place.vfs);
  try {
    fill(connection);
    return await fileOf(database);
  } finally {
    connection.close();
    database.close();
  }
}
