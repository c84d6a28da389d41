/** Where new versions of the app are published: the packages, and the addresses that the deployment file names. */
import { createHash } from 'node:crypto';
import { strToU8, zipSync } from 'fflate';

/** Without it the service answers nobody. */
export const UPDATE_KEY = '3f1c2a54-7f0e-4c58-9a0b-52d1c9e7b6aa';

export const updateAddresses = (origin: string) => ({
  KyUpdateUrl: `${origin}/KyUpdate/api/`,
  KyUpdateKey: UPDATE_KEY,
  KyGeneralUrl: `${origin}/KyGeneral.svc/`,
});

/** The content of the app in this version, as devices with a shell take it. */
export function packageOf(version: string) {
  const files = {
    'index.html': strToU8(`<!doctype html><title>Tolka ${version}</title>`),
    'version.json': strToU8(JSON.stringify({ AppPackageVersionNumber: `2.6.${version}` })),
  };
  const content = zipSync(files, { mtime: new Date(2026, 2, 1) }) as Uint8Array<ArrayBuffer>;
  return { content, hash: createHash('sha256').update(content).digest('hex') };
}
