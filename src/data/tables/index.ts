/**
 * The definitions of both databases. Each file beside this one holds the tables of one subject and is found by being
 * there. A new table or column needs nothing but its own line.
 */
import { catalogue, type Subject } from './catalogue.ts';

const subjects = import.meta.glob<Subject>(['./*.ts', '!./index.ts', '!./*.test.ts'], { eager: true });

export const { tables, indexes, secrets, sealedColumns, tableByName, version } = catalogue(
  Object.values(subjects),
);

/** The tables of the device's own database, which no download replaces: table → column → its full SQL type. */
export const localTables: Readonly<Record<string, Readonly<Record<string, string>>>> = {
  // Rows made on the device that were deleted there. The company may have them, and has to be told.
  DeletedRow: {
    Id: 'INTEGER PRIMARY KEY',
    TableName: 'TEXT',
    RowId: 'INTEGER',
    Content: 'TEXT',
    _IsUploaded: 'INTEGER DEFAULT 0',
    _OwnerID: 'INTEGER',
    _DeviceID: 'TEXT',
    _Saves: 'TEXT',
    // 1: one who had the device before has made it. The company gets it as he has left it.
    IsOfColleague: 'INTEGER DEFAULT 0',
  },
};
