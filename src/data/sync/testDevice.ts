/**
 * A device without a screen, for tests of what travels between it and the practice company:
 *
 *   const device = await TestDevice.start();
 *   await device.save({ bfruGpsLog: [position] });
 *   await device.app.sync.fullUpload();
 *   expect(await device.company.uploaded('bfruGpsLog')).toHaveLength(1);
 */
import { onTestFinished } from 'vitest';
import { type Company, createCompany } from '../../../sandbox/company.ts';
import { App } from '../../app.ts';
import { testPhone } from '../../platform/device/standIns.ts';
import { MemoryDisk, memoryStorage } from '../../platform/storage/memoryStorage.ts';
import type { SaveObject } from '../database/Transaction.ts';
import type { SqlValue } from '../sql.ts';

interface Options {
  company?: Company;
  disk?: MemoryDisk;
  /** False for a browser without private file storage. */
  hasFiles?: boolean;
  /** What the platform calls it. An empty one for a browser, which has no name for it. */
  identifier?: string;
}

/** What a killed app would leave behind. */
export interface KilledMoment {
  disk: MemoryDisk;
  /** What the company had received by then. */
  received: Parameters<typeof fetch>[];
}

export class TestDevice {
  app!: App;
  disk: MemoryDisk;
  company: Company;
  /** The requests since the last look, as "host operation". */
  requests: string[] = [];
  #hasFiles: boolean;
  #identifier: string;

  constructor({
    company = createCompany(),
    disk = new MemoryDisk(),
    hasFiles = true,
    identifier = 'device-1',
  }: Options = {}) {
    this.company = company;
    this.disk = disk;
    this.#hasFiles = hasFiles;
    this.#identifier = identifier;
  }

  static async start(options?: Options): Promise<TestDevice> {
    const device = new TestDevice(options);
    await device.start();
    return device;
  }

  async start(): Promise<void> {
    const storage = await memoryStorage(this.disk, this.#hasFiles);
    // All tests of a process share the memory of one engine.
    onTestFinished(() => void storage.closeDatabase().catch(() => {}));
    this.app = new App({
      storage,
      device: { ...testPhone, ...(this.#identifier && { identifier: this.#identifier }) },
      fetch: (input, init) => this.#fetch(input, init),
    });
    await this.app.data.checkDatabaseStructure();
    if (!this.app.core.getSetting('url1')) this.app.core.setSetting('url1', 'http://company');
  }

  /** The device as it was when the app was killed now. */
  async restart(): Promise<void> {
    const dead = this.app;
    this.disk = new MemoryDisk(this.disk);
    await this.start();
    await dead.data.close();
  }

  save(rows: SaveObject): Promise<void> {
    return this.app.data.transaction((tx) => tx.insertData(rows));
  }

  rows<Row = Record<string, SqlValue>>(sql: string, ...params: SqlValue[]): Promise<Row[]> {
    return this.app.data.transaction((tx) => tx.getData<Row, SqlValue[]>({ text: sql }, ...params));
  }

  /** Records what a killed app would leave behind: after each request from now on, and each thing that is written. */
  recordMoments(): KilledMoment[] {
    const moments: KilledMoment[] = [];
    const received: KilledMoment['received'] = [];
    const { disk } = this;
    const { platform } = this.app;
    const record = () => moments.push({ disk: new MemoryDisk(disk), received: [...received] });
    const { fetch } = platform;
    platform.fetch = async (...request) => {
      const response = await fetch(...request);
      received.push(request);
      record();
      return response;
    };
    disk.save = async (changes) => {
      await MemoryDisk.prototype.save.call(disk, changes);
      record();
    };
    return moments;
  }

  #fetch: typeof fetch = (input, init) => {
    const address = new URL(String(input), 'http://company');
    const { host, pathname } = address;
    this.requests.push(`${host} ${pathname.split('/').at(-1)}`);
    if (host === 'dead') return Promise.reject(new TypeError('fetch failed'));
    return this.company.fetch(address, init);
  };
}

/** Positions are the plainest rows that a device makes. */
export const positions = (count: number, from = 0, GpsFullInfo = 'x'): SaveObject => ({
  bfruGpsLog: Array.from({ length: count }, (_, i) => ({
    GpsLogDate: `202601010000${String(from + i).padStart(5, '0')}`,
    HHUserID: '1',
    Latitude: 31.9,
    Longitude: 35.9,
    Accuracy: null,
    GpsFullInfo,
  })),
});
