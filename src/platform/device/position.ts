/** One reading of where the device is; nothing when it does not know, or may not tell. */
export const readPosition = (): Promise<{ latitude: number; longitude: number } | undefined> =>
  new Promise((resolve) => {
    const geolocation = globalThis.navigator?.geolocation;
    if (!geolocation) return resolve(undefined);
    geolocation.getCurrentPosition(
      ({ coords: { latitude, longitude } }) => resolve({ latitude, longitude }),
      () => resolve(undefined),
      { enableHighAccuracy: true, timeout: 10_000 },
    );
  });
