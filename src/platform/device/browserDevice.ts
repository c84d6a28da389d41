/** What a browser tells of the device, and the few things it lets the app do there. */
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

export async function browserDevice(hasFiles: boolean): Promise<DeviceInfo> {
  const extras = navigator as Navigator & Extras;
  const details = await extras.userAgentData
    ?.getHighEntropyValues(['model', 'platformVersion'])
    .catch(() => undefined);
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
      const tell = () => listener(Math.round(battery.level * 100));
      tell();
      battery.addEventListener('levelchange', tell);
    },
    onOrientationChange: (listener) => screen.orientation?.addEventListener('change', listener),
    onBackKey(listener) {
      // There is always one more page to go back from, so that the key never leaves the app.
      history.pushState(null, '');
      addEventListener('popstate', () => {
        history.pushState(null, '');
        listener();
      });
    },
    onKeyboard: (listener) => watchKeyboard(listener),

    ...(navigator.geolocation ? { readPosition, watchPosition, isLocationOn } : {}),
    navigate,
    ...(extras.serial ? { bluetooth: webSerial(extras.serial) } : {}),
    opensOffline: () => isStored(navigator.serviceWorker),
    ...(navigator.serviceWorker ? { updates: serviceWorkerUpdates(navigator.serviceWorker) } : {}),
    openCamera,
    chooseFile,
    scalePicture,
    print,
    open,
    share,
    async keepAwake() {
      const lock = await navigator.wakeLock?.request('screen').catch(() => undefined);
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
  const side = isTouched ? Math.min(screen.width, screen.height) : innerWidth;
  if (side < TABLET) return 'Phone';
  return isTouched ? 'Tablet' : 'Desktop';
}

/** Phones show no PDF files inside a page, and some browsers let nobody print them there: then another app does. */
async function print(content: Blob): Promise<void> {
  const isPdf = content.type === 'application/pdf';
  try {
    if (!isPdf || navigator.pdfViewerEnabled) return await printInFrame(content);
  } catch (error) {
    if (!isPdf) throw error;
  }
  await share(new File([content], 'print.pdf', { type: content.type }));
}

/** The dialog reads the document for as long as it is open, so the frame stays until the next one. */
function printInFrame(content: Blob): Promise<void> {
  const old = document.querySelector<HTMLIFrameElement>('iframe[name=print]');
  if (old) URL.revokeObjectURL(old.src);
  old?.remove();
  const frame = document.createElement('iframe');
  frame.name = 'print';
  // Browsers do not print what has no place on the page.
  frame.style.cssText = 'position: fixed; visibility: hidden';
  frame.src = URL.createObjectURL(content);
  return new Promise((resolve, reject) => {
    frame.addEventListener('load', () => {
      try {
        frame.contentWindow?.print();
        resolve();
      } catch (error) {
        reject(error);
      }
    });
    document.body.append(frame);
  });
}

/** Where a browser cannot hand over files, it downloads them. */
async function share(file: File): Promise<void> {
  const content = { files: [file], title: file.name };
  try {
    if (navigator.canShare?.(content)) return await navigator.share(content);
  } catch (error) {
    // The user has thought better of it.
    if ((error as Error).name === 'AbortError') return;
  }
  follow(file, (link) => {
    link.download = file.name;
  });
}

/** In a tab of its own, where the browser knows the kind. Others, and PDF files on most phones, are downloaded: the device opens those. */
async function open(file: File): Promise<void> {
  const isShown = file.type === 'application/pdf' ? navigator.pdfViewerEnabled : file.type !== '';
  follow(file, (link) => {
    if (isShown) link.target = '_blank';
    else link.download = file.name;
  });
}

function follow(file: File, prepare: (link: HTMLAnchorElement) => void): void {
  const link = document.createElement('a');
  link.href = URL.createObjectURL(file);
  prepare(link);
  link.click();
  // A browser reads it as soon as it begins.
  setTimeout(() => URL.revokeObjectURL(link.href), DOWNLOAD_TIME);
}

/** In milliseconds. */
const DOWNLOAD_TIME = 60_000;

function listen(language: string): Promise<string | undefined> {
  const { SpeechRecognition, webkitSpeechRecognition } = window as unknown as Record<
    string,
    new () => Recognition
  >;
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
