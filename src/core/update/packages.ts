/** Packages with new versions. What is in them will run, so none is used that is not exactly what was published. */
import { unzipSync } from 'fflate';
import type { App } from '../../app.ts';
import { hash256 } from '../../base/encodings.ts';
import { percentOf } from '../../data/outcomes.ts';

interface PublishedPackage {
  fileUrl: string | undefined;
  fileName: string;
  /** Its SHA-256 in hexadecimal digits. */
  hash: string | undefined;
}

export async function fetchPackage(app: App, { fileName, fileUrl, hash }: PublishedPackage): Promise<void> {
  const { core, device } = app;
  // It may lie here since an update that was not completed.
  if (await isPublished(app, fileName, hash)) return;
  if (!fileUrl) throw new Error('There is no such package');
  const fetched = await device.downloadFile({
    fileUrl,
    fileName,
    onProgress: ({ loaded, total }) => {
      if (total) core.setMask('DownloadingVersion', [percentOf(loaded, total)]);
    },
  });
  if (!fetched.ok) throw new Error(fetched.message);
  if (await isPublished(app, fileName, hash)) return;
  await device.deleteFile({ fileName });
  throw new Error('The package is not the one that was published');
}

async function isPublished({ platform }: App, fileName: string, hash = ''): Promise<boolean> {
  const content = await platform.storage.files.read(fileName);
  return content !== undefined && (await hash256(content, 2)) === hash.toLowerCase();
}

export async function unpack({ platform }: App, fileName: string, folder: string): Promise<void> {
  const { files } = platform.storage;
  const entries = Object.entries(unzipSync((await files.read(fileName))!)).map(
    ([name, content]) => [`${folder}/${name}`, content] as const,
  );
  if (entries.some(([name]) => name.split(/[/\\]/).includes('..')))
    throw new Error('The package reaches out of its folder');
  for (const [name, content] of entries) if (!name.endsWith('/')) await files.write(name, content);
}
