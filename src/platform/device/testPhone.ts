/** A phone's browser as tests need it: nothing happens on the device unless a test makes it. */
import type { DeviceInfo } from './DeviceInfo.ts';

export const testPhone: DeviceInfo = {
  deviceType: 'Phone',
  platform: 'Web',
  model: 'Test phone',
  version: '14',
  manufacturer: 'Nobody',
  isOnline: () => true,
  onNetworkChange: () => {},
  onBattery: () => {},
  onOrientationChange: () => {},
  onBackKey: () => {},
  navigate: async () => true,
  openCamera: async () => undefined,
  chooseFile: async () => undefined,
  // Writes down what it was asked for: nobody here can look at pictures.
  scalePicture: async (picture, { width, height, quality }) =>
    new Blob([picture, width ? ` in ${width}×${height}` : '', ` at ${quality}`], { type: 'image/jpeg' }),
  restart: () => {},
  copyText: async () => true,
  listen: async () => undefined,
};
