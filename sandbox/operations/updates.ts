/** New versions of the app, for devices with a shell of their own. A browser finds them where the app comes from. */
import { fileResponse, operations } from '../operation.ts';
import { packageOf, UPDATE_KEY } from '../updates.ts';

/**
 * Answered as the version to install, and also the package sent when `GetPackage` is asked without
 * a version.
 */
const NEWEST = '614';

/**
 * Devices must send the shared key in the `Key` header; otherwise they get status 401 instead of
 * the answer.
 */
const ofService = (answer: object, { headers }: Request): Response =>
  headers.get('Key') === UPDATE_KEY ? Response.json(answer) : new Response('Unknown key', { status: 401 });

/**
 * Takes the origin from the request, so a device downloads from the same host and port it has just
 * reached.
 */
const addressOf = ({ url }: Request, version: string): string =>
  `${new URL(url).origin}/KyUpdate/api/Update/GetPackage?version=${version}`;

export default operations(() => ({
  GetApplicationVersion: ({ applicationversionid: version }, _owner, _file, request) => {
    // Without a version there is no package to describe, so the answer is an empty object.
    if (!version) return ofService({}, request);
    const { hash: VersionHash } = packageOf(version);
    const VersionUrl = addressOf(request, version);
    return ofService({ VersionUrl, VersionHash, VersionGuid: `package-${version}` }, request);
  },
  GetApplicationDeployment: (_fields, _owner, _file, request) =>
    ofService({ ApplicationVersionID: NEWEST }, request),
  GetPackage: ({ version = NEWEST }) => fileResponse(packageOf(version).content, 'application/zip'),

  GetPackageInfo: ({ labelversion: label }, _owner, _file, request) => {
    if (!label) return new Response();
    // Hash and size come from the same package, which `GetPackage` serves for this label.
    const { content, hash } = packageOf(label);
    return Response.json({
      appVersion: '2.6.0',
      description: '',
      blobUrl: addressOf(request, label),
      isMandatory: false,
      label,
      packageHash: hash,
      size: content.length,
    });
  },
}));
