/** The device as the platform describes it, and the few things it does on its own. */
export interface DeviceInfo {
  deviceType: 'Desktop' | 'Tablet' | 'Phone';
  /** "Android", "iOS", "Web", or "None" in a browser without private file storage, which takes the text streams. */
  platform: string;
  model: string;
  version: string;
  manufacturer: string;
  /** The platform's own identifier; a browser has none. */
  identifier?: string;
  width(): number;
  height(): number;
  onBattery(listener: (level: number) => void): void;
  onOrientationChange(listener: () => void): void;
  /** The hardware back key, or the browser's back. */
  onBackKey(listener: () => void): void;
  copyText(text: string): Promise<boolean>;
  /** Speech to text; nothing where the device cannot. */
  listen(language: string): Promise<string | undefined>;
}
