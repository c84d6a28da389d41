/** How a browser prints files, shows them, and hands them to other apps. */
import { inTime } from '../../base/async.ts';

/** All browsers on iPhones and iPads have the same engine, with its own rules for printing and storage. */
export const isIOS = (): boolean =>
  /iP(hone|ad|od)/.test(navigator.userAgent) ||
  // These tablets call themselves desktops, none of which has a touchscreen.
  (/^Mac/.test(navigator.platform) && navigator.maxTouchPoints > 1);

/** Phones show no PDF files inside a page, and some browsers let nobody print them there. */
export async function print(pdf: Blob): Promise<boolean> {
  // Of a document in a frame, iPhones print the first page only.
  if (!navigator.pdfViewerEnabled || isIOS()) return false;
  return printInFrame(pdf).then(
    () => true,
    () => false,
  );
}

/** How long a browser may take to show a document in a frame, in milliseconds. Some never say that they have. */
const FRAME_TIME = 10_000;

/** The dialog reads the document for as long as it is open, so the frame stays until the next one. */
async function printInFrame(pdf: Blob): Promise<void> {
  const old = document.querySelector<HTMLIFrameElement>('iframe[name=print]');
  if (old) URL.revokeObjectURL(old.src);
  old?.remove();
  const frame = document.createElement('iframe');
  frame.name = 'print';
  // Browsers do not print what has no place on the page.
  frame.style.cssText = 'position: fixed; visibility: hidden';
  frame.src = URL.createObjectURL(pdf);
  const loaded = new Promise((resolve) => frame.addEventListener('load', resolve, { once: true }));
  document.body.append(frame);
  await inTime(loaded, FRAME_TIME, 'The document was not shown');
  frame.contentWindow!.print();
}

/** Where a browser cannot hand over files, it downloads them. */
export async function share(file: File): Promise<boolean> {
  if (navigator.userActivation?.isActive === false) return false;
  const content = { files: [file], title: file.name };
  if (navigator.canShare?.(content)) {
    try {
      await navigator.share(content);
      return true;
    } catch (error) {
      // The user has thought better of it.
      if ((error as Error).name === 'AbortError') return true;
    }
  }
  follow(file, (link) => {
    link.download = file.name;
  });
  return true;
}

/** In a tab of its own, where the browser knows the kind. Others, and PDF files on most phones, are downloaded: the device opens those. */
export async function open(file: File): Promise<void> {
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
