/**
 * Sync packages are ZIP archives with one file inside. Browsers unpack gzip on their own, checksum included, and a ZIP
 * entry is the same compressed data with another wrapping. So only the wrapping is exchanged here.
 */
const END_OF_DIRECTORY = 0x06054b50;
const DIRECTORY_ENTRY = 0x02014b50;
const LOCAL_HEADER = 0x04034b50;
const END_SIZE = 22;
const STORED = 0;
const DEFLATED = 8;
const GZIP_HEADER = Uint8Array.of(0x1f, 0x8b, DEFLATED, 0, 0, 0, 0, 0, 0, 255);
const GZIP_TRAILER_SIZE = 8;

type Bytes = Uint8Array<ArrayBuffer>;

const viewOf = async (blob: Blob, start: number, end?: number) =>
  new DataView(await blob.slice(start, end).arrayBuffer());

/** The content of the only file inside. Reading fails on data that is cut off or damaged. */
export async function unzip(archive: Blob): Promise<ReadableStream<Bytes>> {
  const { method, checksum, compressedSize, size, headerAt } = await findEntry(archive);
  const header = await viewOf(archive, headerAt, headerAt + 30);
  if (header.getUint32(0, true) !== LOCAL_HEADER) throw new Error('No file where the archive says');
  const start = headerAt + 30 + header.getUint16(26, true) + header.getUint16(28, true);
  const data = archive.slice(start, start + compressedSize);

  const trailer = new DataView(new ArrayBuffer(GZIP_TRAILER_SIZE));
  trailer.setUint32(0, checksum, true);
  trailer.setUint32(4, size, true);
  const deflated = method === STORED ? storedBlocks(data) : [data];
  const gzip = new Blob([GZIP_HEADER, ...deflated, trailer]);
  return gzip.stream().pipeThrough(new DecompressionStream('gzip')) as ReadableStream<Bytes>;
}

async function findEntry(archive: Blob) {
  // The directory's end is the last thing in the archive, but for a comment of up to 64 KB.
  const tailAt = Math.max(0, archive.size - END_SIZE - 0xffff);
  const tail = await viewOf(archive, tailAt);
  let end = tail.byteLength - END_SIZE;
  while (end >= 0 && tail.getUint32(end, true) !== END_OF_DIRECTORY) end--;
  if (end < 0) throw new Error('Not an archive, or not all of it');
  if (tail.getUint16(end + 10, true) !== 1) throw new Error('An archive with one file was expected');

  const entryAt = tail.getUint32(end + 16, true);
  const entry = await viewOf(archive, entryAt, entryAt + 46);
  const method = entry.getUint16(10, true);
  if (entry.getUint32(0, true) !== DIRECTORY_ENTRY || (method !== STORED && method !== DEFLATED)) {
    throw new Error('An archive of an unknown kind');
  }
  return {
    method,
    checksum: entry.getUint32(16, true),
    compressedSize: entry.getUint32(20, true),
    size: entry.getUint32(24, true),
    headerAt: entry.getUint32(42, true),
  };
}

/** Data that was not compressed, in the form in which compressed data carries it. */
function storedBlocks(data: Blob): BlobPart[] {
  const parts: BlobPart[] = [];
  for (let at = 0; at < data.size || at === 0; at += 0xffff) {
    const length = Math.min(0xffff, data.size - at);
    const header = new DataView(new ArrayBuffer(5));
    header.setUint8(0, at + length >= data.size ? 1 : 0);
    header.setUint16(1, length, true);
    header.setUint16(3, ~length, true);
    parts.push(header, data.slice(at, at + length));
  }
  return parts;
}

/** An archive with one file. */
export async function zip(name: string, content: Blob): Promise<Blob> {
  const gzip = await new Response(content.stream().pipeThrough(new CompressionStream('gzip'))).blob();
  const data = gzip.slice(GZIP_HEADER.length, gzip.size - GZIP_TRAILER_SIZE);
  const checksum = (await viewOf(gzip, gzip.size - GZIP_TRAILER_SIZE)).getUint32(0, true);
  const fileName = new TextEncoder().encode(name);

  // Both headers tell the same, from the needed version to the length of the name.
  const described = (view: DataView, at: number) => {
    view.setUint16(at, 20, true);
    view.setUint16(at + 4, DEFLATED, true);
    view.setUint16(at + 8, 0x21, true);
    view.setUint32(at + 10, checksum, true);
    view.setUint32(at + 14, data.size, true);
    view.setUint32(at + 18, content.size, true);
    view.setUint16(at + 22, fileName.length, true);
  };
  const header = new DataView(new ArrayBuffer(30));
  header.setUint32(0, LOCAL_HEADER, true);
  described(header, 4);
  const entry = new DataView(new ArrayBuffer(46));
  entry.setUint32(0, DIRECTORY_ENTRY, true);
  entry.setUint16(4, 20, true);
  described(entry, 6);
  const end = new DataView(new ArrayBuffer(END_SIZE));
  end.setUint32(0, END_OF_DIRECTORY, true);
  end.setUint16(8, 1, true);
  end.setUint16(10, 1, true);
  end.setUint32(12, entry.byteLength + fileName.length, true);
  end.setUint32(16, header.byteLength + fileName.length + data.size, true);
  return new Blob([header, fileName, data, entry, fileName, end]);
}
