/** What a company prints for itself: it lies among the files that it has received. */
import { operations, received } from '../operation.ts';

export default operations(({ now, records }) => ({
  ExportPrintDatasetFile: async ({ voutypename, filedata }, owner) => {
    if (!voutypename || !filedata) return { success: false, messageCode: 'InvalidData' };
    const name = `${voutypename}-${now().getTime()}.xml`;
    await (await records).keep(owner.id, name, new TextEncoder().encode(filedata));
    return received();
  },
}));
