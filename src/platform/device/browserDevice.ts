/** What a browser tells of the device, and the few things it lets the app do there. */
import { isIOS, open, print, share } from './browserFiles.ts';
import { isLocationOn, navigate, readPosition, watchPosition } from './browserPosition.ts';
import { chooseFile, openCamera, scalePicture } from './camera.ts';
import type { DeviceInfo } from './DeviceInfo.ts';
import { isStored, serviceWorkerUpdates } from './serviceWorker.ts';
import { watchKeyboard } from './watchKeyboard.ts';
import { type Serial, webSerial } from './webSerial.ts';

/** The shorter side of the smallest tablets, in pixels. */
const TABLET = 600;

/** What only some browsers have. It is not among the standard types. */
interface Extras {
  userAgentData?: {
    platform: string;
    getHighEntropyValues(hints: string[]): Promise<{ model?: string; platformVersion?: string }>;
  };
  getBattery?(): Promise<EventTarget & { level: number }>;
  serial?: Serial;
}

interface Recognition extends EventTarget {
  lang: string;
  start(): void;
}

/**
 * Asks for the details before it builds the answer, so model and version are fixed from then on.
 * Members that need a browser feature, such as `bluetooth` or `updates`, are left out where it is
 * missing, so a caller tests for the member itself.
 */
export async function browserDevice(hasFiles: boolean): Promise<DeviceInfo> {
  const extras = navigator as Navigator & Extras;
  // A browser without this interface gives undefined, and a refusal is turned into the same, so
  // neither keeps the device from being described.
  const details = await extras.userAgentData
    ?.getHighEntropyValues(['model', 'platformVersion'])
    .catch(() => undefined);
  // Shared by `protectData`, which sets it once the browser has answered, and `mayLoseData`, which
  // reads it at each call. Until then it is false.
  let mayLoseData = false;
  return {
    deviceType: deviceType(),
    platform: hasFiles ? 'Web' : 'None',
    model: details?.model || extras.userAgentData?.platform || navigator.platform,
    version: details?.platformVersion ?? '',
    // Firefox leaves it empty.
    manufacturer: navigator.vendor || 'Mozilla',

    isOnline: () => navigator.onLine,
    isInSight: () => !document.hidden,
    onNetworkChange(listener) {
      addEventListener('online', listener);
      addEventListener('offline', listener);
    },
    async onBattery(listener) {
      const battery = await extras.getBattery?.().catch(() => undefined);
      if (!battery) return;
      // The level is a fraction from 0 to 1. Rounding also clears what the multiplication leaves
      // behind: 0.57 becomes 56.99999999999999, then 57.
      const tell = () => listener(Math.round(battery.level * 100));
      // The event reports changes only, so the present level is told first.
      tell();
      battery.addEventListener('levelchange', tell);
    },
    onOrientationChange: (listener) => screen.orientation?.addEventListener('change', listener),
    onBackKey(listener) {
      // There is always one more page to go back from, so that the key never leaves the app.
      history.pushState(null, '');
      addEventListener('popstate', () => {
        // Going back has used up the entry on top. A new one comes before the listener is called,
        // so the next press is caught even when the listener throws.
        history.pushState(null, '');
        listener();
      });
    },
    onKeyboard: (listener) => watchKeyboard(listener),

    ...(navigator.geolocation ? { readPosition, watchPosition, isLocationOn } : {}),
    navigate,
    ...(extras.serial ? { bluetooth: webSerial(extras.serial) } : {}),
    opensOffline: () => isStored(navigator.serviceWorker),
    protectData() {
      const hear = (isProtected: boolean) => {
        mayLoseData = !isProtected;
      };
      navigator.storage?.persist?.().then(hear, () => hear(false));
    },
    mayLoseData: () => mayLoseData,
    forgetsSoon: isIOS() && !matchMedia('(display-mode: standalone)').matches,
    ...(navigator.serviceWorker ? { updates: serviceWorkerUpdates(navigator.serviceWorker) } : {}),
    openCamera,
    chooseFile,
    scalePicture,
    print,
    open,
    share,
    async keepAwake() {
      const lock = await navigator.wakeLock?.request('screen').catch(() => undefined);
      // Without a lock there is nothing to release, so the caller may call this in either case.
      return () => void lock?.release();
    },
    restart: () => location.reload(),
    copyText: (text) =>
      navigator.clipboard.writeText(text).then(
        () => true,
        () => false,
      ),
    listen,
  };
}

function deviceType(): DeviceInfo['deviceType'] {
  // Tablets of this maker call themselves so, and are held like phones.
  if (/^Mac/.test(navigator.platform)) return 'Phone';
  const isTouched = matchMedia('(pointer: coarse)').matches;
  // The shorter side of a touchscreen stays the same when the device is turned: 800 by 1280 gives
  // 800, a tablet. Without touch the window's width counts, so a window 500 wide passes for a
  // phone.
  const side = isTouched ? Math.min(screen.width, screen.height) : innerWidth;
  if (side < TABLET) return 'Phone';
  return isTouched ? 'Tablet' : 'Desktop';
}

function listen(language: string): Promise<string | undefined> {
  const { SpeechRecognition, webkitSpeechRecognition } = window as unknown as Record<
    string,
    new () => Recognition
  >;
  // Some browsers have it only under the prefixed name. Where both are missing the answer is
  // undefined, the same as when nothing was understood.
  const Recognizer = SpeechRecognition ?? webkitSpeechRecognition;
  if (!Recognizer) return Promise.resolve(undefined);
  return new Promise((resolve) => {
    const recognition = new Recognizer();
    recognition.lang = language;
    recognition.addEventListener('result', (event) => {
      const { results } = event as Event & { results: { transcript: string }[][] };
      resolve(results[0]?.[0]?.transcript);
    });
    // Comes last in any case; after a result it changes nothing.
    recognition.addEventListener('end', () => resolve(undefined));
    recognition.start();
  });
}
