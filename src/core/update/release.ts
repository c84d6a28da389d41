/** What this build is called. The build also writes it beside the app, for those who update devices. */
export const release = {
  hhVersion: '2.6.0',
  hhBuild: '2.6.613',
  /** The number of the package that brings this content to devices. */
  AppPackageVersionNumber: '2.6.613',
  AppPackageReleaseDate: '2026-03-01',
  /** The whole number by which the update service knows the content, and how often that was published. */
  js: 613,
  publish: 1,
  /** The native part that it was made for. */
  native: '2.7.634',
} as const;
