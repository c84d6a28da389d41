/** Serves the built app as a web server of the company would: compressed, and with the headers that each file needs. */
import { createHash } from 'node:crypto';
import { readFile } from 'node:fs/promises';
import { extname, join, sep } from 'node:path';
import { promisify } from 'node:util';
import { brotliCompress, constants, gzip } from 'node:zlib';
import type { MiddlewareHandler } from 'hono';

const TYPES: Record<string, string> = {
  '.html': 'text/html; charset=utf-8',
  '.js': 'text/javascript; charset=utf-8',
  '.mjs': 'text/javascript; charset=utf-8',
  '.css': 'text/css; charset=utf-8',
  '.json': 'application/json; charset=utf-8',
  '.webmanifest': 'application/manifest+json; charset=utf-8',
  '.svg': 'image/svg+xml',
  '.txt': 'text/plain; charset=utf-8',
  '.wasm': 'application/wasm',
  '.png': 'image/png',
  '.ico': 'image/x-icon',
  '.ttf': 'font/ttf',
  '.woff2': 'font/woff2',
};
const ALREADY_COMPRESSED = new Set(['.png', '.ico', '.woff2']);

const encoders: Record<string, (content: Buffer) => Promise<Buffer>> = {
  br: (content) => promisify(brotliCompress)(content, { params: { [constants.BROTLI_PARAM_QUALITY]: 5 } }),
  gzip: (content) => promisify(gzip)(content),
};

const POLICY = /http-equiv="Content-Security-Policy"\s+content="([^"]+)"/;

/** The page says itself what it may load. Only a header can say that no other page may show the app inside its own. */
const policyOf = (page: Buffer): string =>
  [POLICY.exec(page.toString())?.[1], "frame-ancestors 'none'"].filter(Boolean).join('; ');

/** Answers for the files of the folder; leaves every other path to who comes next. */
export function site(folder: string): MiddlewareHandler {
  /** Compressed files by their content, so that a new build is served as soon as it is there. */
  const compressed = new Map<string, Promise<Buffer>>();

  return async (c, next) => {
    const path = c.req.path === '/' ? '/index.html' : c.req.path;
    const file = join(folder, path);
    const content = file.startsWith(folder + sep) ? await readFile(file).catch(() => undefined) : undefined;
    if (!content) return next();

    const type = extname(file);
    const etag = `W/"${createHash('sha1').update(content).digest('base64url')}"`;
    const headers: Record<string, string> = {
      'Content-Type': TYPES[type] ?? 'application/octet-stream',
      // Files below assets/ carry a hash in their names. All others may change with every build, the service worker too.
      'Cache-Control': path.startsWith('/assets/') ? 'public, max-age=31536000, immutable' : 'no-cache',
      ETag: etag,
      Vary: 'Accept-Encoding',
      'X-Content-Type-Options': 'nosniff',
    };
    if (type === '.html') headers['Content-Security-Policy'] = policyOf(content);
    if (c.req.header('If-None-Match') === etag) return c.body(null, 304, headers);

    const accepted = c.req.header('Accept-Encoding') ?? '';
    const encoding = Object.keys(encoders).find((name) => accepted.includes(name));
    let body: Buffer = content;
    if (encoding && !ALREADY_COMPRESSED.has(type)) {
      const key = encoding + etag;
      if (!compressed.has(key)) compressed.set(key, encoders[encoding]!(content));
      body = await compressed.get(key)!;
      headers['Content-Encoding'] = encoding;
    }
    headers['Content-Length'] = String(body.length);
    return c.body(new Uint8Array(body), 200, headers);
  };
}
