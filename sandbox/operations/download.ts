/** Master data and pictures on their way to a device. */
import { mediaFile } from '../demo/media.ts';
import { fileResponse, operations } from '../operation.ts';
import { dataStream, schemaStream } from '../packages.ts';

export default operations(({ masterData, packageFor, preparationSteps }) => {
  /** How often the package of each synchronisation was asked for. */
  const asked = new Map<string, number>();

  return {
    DatabaseSchema: () => new Response(schemaStream()),
    FullDownloadJS: async (_, owner) => new Response(dataStream(await masterData(owner))),

    SyncDownload: async ({ syncguid = '' }, owner) => {
      // Counts the earlier requests, not this one. With two preparation steps the answers are 0 %,
      // 50 % and then Finished.
      const steps = asked.get(syncguid) ?? 0;
      asked.set(syncguid, steps + 1);
      if (steps < preparationSteps) {
        return {
          success: true,
          Status: 'None',
          StatusProgress: Math.round((100 * steps) / preparationSteps),
        };
      }
      // Awaited before Finished is told, so a package that can't be made fails here and not at the
      // later fetch.
      await packageFor(owner);
      return { success: true, Status: 'Finished', StatusProgress: 100 };
    },
    // The count includes the request that was told Finished: with two steps it is 3 after that,
    // and 3 > 2 opens the stream. A device that asks sooner, or with an unknown syncguid, gets a
    // 404.
    GetSyncStream: async ({ syncguid = '' }, owner) =>
      (asked.get(syncguid) ?? 0) > preparationSteps
        ? fileResponse(await packageFor(owner), 'application/zip')
        : new Response('No such package', { status: 404 }),

    GetMedia: ({ typeid = '', key1 = '' }) => {
      const content = mediaFile(typeid, key1);
      return content ? fileResponse(content, 'image/png') : new Response('No such file', { status: 404 });
    },
  };
});
