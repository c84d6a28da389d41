import { readFileSync } from 'node:fs';
import { defineConfig, type Plugin } from 'vite';
import { VitePWA } from 'vite-plugin-pwa';
import { release } from './src/core/update/release.ts';

/** What those read who bring new versions to devices, and the terms of what is not ours. */
const versionFiles: Plugin = {
  name: 'version-files',
  generateBundle() {
    const { AppPackageReleaseDate, AppPackageVersionNumber, js, native, publish } = release;
    const add = (fileName: string, source: string) => this.emitFile({ type: 'asset', fileName, source });
    add('version.json', JSON.stringify({ AppPackageVersionNumber, AppPackageReleaseDate }));
    add('KyUpdateVersion.txt', `js:${js}  publish:${publish}  native:${native}`);
    // It may be passed on with its notice only.
    add('licenses/saxon-js.txt', readFileSync('node_modules/saxon-js/LICENSE.txt', 'utf8'));
  },
};

/**
 * What is needed together is one file, with everything that it takes: a phone is faster with one than with seventy small ones.
 * A module goes to the first file that wants it.
 */
const files = [
  { name: 'start', tags: ['$initial' as const] },
  { name: 'login', test: /(core-login|tolka-home)\.ts$/ },
  { name: 'day', test: /(homeBlocks|tolka-startjourney|tolka-customerlist|core-menulist)\.ts$/ },
  { name: 'sale', test: /sales-invoice\.ts$/ },
];

export default defineConfig({
  build: {
    // The oldest browsers that the README promises.
    target: ['chrome111', 'firefox121', 'safari17.4'],
    rolldownOptions: { output: { codeSplitting: { groups: files } } },
  },
  worker: { format: 'es' },
  // Views are templates: of the package's base class for elements nothing is used.
  resolve: { alias: [{ find: /^lit$/, replacement: 'lit/html.js' }] },
  // The engine finds its .wasm file beside its own module.
  optimizeDeps: { exclude: ['@sqlite.org/sqlite-wasm'] },
  plugins: [
    versionFiles,
    VitePWA({
      // A new version is stored beside the one in use and takes over when the app is next started: nothing is
      // reloaded or replaced under the user's hands.
      registerType: 'prompt',
      // The app registers it, when its first screen is there.
      injectRegister: null,
      manifest: {
        name: 'Tolka',
        short_name: 'Tolka',
        description: 'Sales, collections, stock and shop checks on the road, with or without a network.',
        id: '/',
        start_url: '/',
        display: 'standalone',
        theme_color: '#0078b9',
        background_color: '#0078b9',
        icons: [
          { src: 'icon.svg', sizes: 'any', type: 'image/svg+xml' },
          { src: 'icon-192.png', sizes: '192x192', type: 'image/png' },
          { src: 'icon-512.png', sizes: '512x512', type: 'image/png' },
          { src: 'icon-maskable-512.png', sizes: '512x512', type: 'image/png', purpose: 'maskable' },
        ],
      },
      includeManifestIcons: false,
      workbox: {
        // The app has one address. Others belong to the server.
        navigateFallbackAllowlist: [/^\/(\?|$)/],
        globPatterns: ['**/*.{html,js,css,wasm,svg,png,ttf,woff2}'],
        maximumFileSizeToCacheInBytes: 8_000_000,
        // The very first visit is served from the store as well, so that the network may go away at any moment.
        clientsClaim: true,
        cleanupOutdatedCaches: true,
        runtimeCaching: [
          {
            // Streets seen once are there without a network; the first thing to go when the device is full.
            urlPattern: /^https?:.*\/\d+\/\d+\/\d+(@2x)?\.(png|jpe?g|webp|svg)(\?|$)/,
            handler: 'CacheFirst',
            options: {
              cacheName: 'map',
              cacheableResponse: { statuses: [200] },
              expiration: { maxEntries: 2000, maxAgeSeconds: 60 * 24 * 60 * 60, purgeOnQuotaError: true },
            },
          },
        ],
      },
    }),
  ],
});
