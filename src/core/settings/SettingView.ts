/** Draws the settings: what can be set in rows, below it what is only asked about, and the test print under the thumb. */
import { html, nothing, type TemplateResult } from 'lit';
import { formatAddress } from '../../data/device/sendBluetooth.ts';
import { type IconName, icon } from '../../kit/icon.ts';
import { label } from '../../kit/label.ts';
import { code } from '../../kit/number.ts';
import { fact, scale } from '../../kit/parts.ts';
import { languageTabs } from '../login/face.ts';
import { newVersionStrip } from '../update/newVersionStrip.ts';
import type { SettingController } from './SettingController.ts';
import texts from './texts.ts';

/**
 * One entry of the table in `texts.ts`, with its translations.
 */
type Text = (typeof texts)[keyof typeof texts];
/**
 * The value may be a text, a number, a template or undefined, as for the user before his data is
 * loaded.
 */
type Fact = readonly [name: Text, value: unknown];

/**
 * Body and foot hand their taps to the same method, which tells them apart by `key`. A key written
 * here therefore needs its case in `onSettingLabelTap`, except those of the language tabs, which
 * `languageOfKey` recognises first.
 */
export function settingView(screen: SettingController): TemplateResult {
  const { core, printer } = screen;
  // `UrlTimeout` is kept in milliseconds: its default of 30,000 is divided by 1000 and shown as
  // "30 s". Without a printer the test button is disabled and the printer's section is left out.
  return html`
    <div class="body" ${label({ tap: screen.onSettingLabelTap })}>
      ${newVersionStrip(screen)}
      ${row(screen, 'printer', 'print', texts.printer, printerLine(screen), screen.mayChoosePrinter)}
      ${screen.findsPrinter ? row(screen, 'findPrinter', 'search', texts.findPrinter) : nothing}
      ${row(screen, 'ChangePass', 'key', texts.password)}
      ${versionRow(screen)}
      ${section(screen, texts.device, true, deviceFacts(screen), deviceNumber(screen))}
      ${printer ? section(screen, texts.aboutPrinter, false, printerFacts(screen)) : nothing}
      ${section(screen, texts.more, false, [
        [texts.user, screen.loginUserData && screen.lan(screen.loginUserData, 'HHUserDesc')],
        [texts.owner, screen.owner && screen.lan(screen.owner, 'OwnerDesc')],
        [texts.patience, screen.text(texts.seconds, core.getIntSetting('UrlTimeout', 30_000) / 1000)],
      ])}
    </div>
    <footer class="foot" ${label({ tap: screen.onSettingLabelTap })}>
      <div help="language">${languageTabs(screen)}</div>
      <button class="btn main" key="testPrint" ?disabled=${!printer}>${icon('print')} ${screen.text(texts.testPrint)}</button>
    </footer>`;
}

/** Something to set, with what it is now. What the company decides alone cannot be tapped. */
function row(
  screen: SettingController,
  key: string,
  iconName: IconName,
  name: Text | string,
  now?: string,
  isOpen = true,
): TemplateResult {
  // The arrow promises that a tap leads on, so a closed row has none. An undefined or empty `now`
  // leaves out the second text.
  const content = html`${icon(iconName, 'lead')}<span class="name">${screen.text(name)}</span>
    ${isOpen ? icon('next', 'end') : nothing}
    ${now ? html`<span class="meta">${now}</span>` : nothing}`;
  // Only the button carries the key. A closed row is a plain `div`, so that no tap on it can start
  // the action.
  return isOpen
    ? html`<button class="row" key=${key}>${content}</button>`
    : html`<div class="row">${content}</div>`;
}

/**
 * The printer is looked up in the loaded list by the `PrinterID` setting; when that names none of
 * them, the row says that the company has given none yet.
 */
const printerLine = (screen: SettingController): string =>
  screen.printer ? screen.lan(screen.printer, 'PrinterDesc') : screen.text(texts.noPrinter);

/**
 * Has three forms: closed, open to a tap that looks for a version, or showing the progress of a
 * download.
 */
function versionRow(screen: SettingController): TemplateResult {
  const { hhVersion, update } = screen.core;
  const name = screen.text(texts.version, hhVersion);
  // With a version ready, or on a device where none is looked for, a tap would have nothing to
  // find, so the row only names the running version.
  if (update.isReady || !update.isLookedFor)
    return row(screen, 'version', 'newVersion', name, undefined, false);
  if (!update.isFetching) return row(screen, 'version', 'newVersion', name, screen.text(texts.look));
  const text = screen.text(texts.fetching);
  // Has no key, so a second look cannot be started from here while one is being fetched. The
  // `status` role lets screen readers announce the change.
  return html`<div class="row" role="status">
    ${icon('newVersion', 'lead')}<span class="name">${name}</span><span class="meta">${text}</span>
    ${scale(text)}
  </div>`;
}

/**
 * A part that folds. `isOpen` is only how it starts: lit writes the attribute again only when the
 * value passed changes, so a section that the user has folded or unfolded stays so when the screen
 * is redrawn. `more` comes above the facts, and lit draws nothing for it when it is undefined.
 */
function section(
  screen: SettingController,
  name: Text,
  isOpen: boolean,
  facts: readonly Fact[],
  more?: TemplateResult,
): TemplateResult {
  return html`<details ?open=${isOpen}>
    <summary class="row">${icon('next', 'lead')}<b class="name">${screen.text(name)}</b></summary>
    ${more}
    <div class="pack">
      <dl class="facts fields">${facts.map(([title, value]) => fact(screen.text(title), value))}</dl>
    </div>
  </details>`;
}

/** The company asks for it over the phone, or wants it in a message. */
const deviceNumber = (screen: SettingController): TemplateResult =>
  html`<button class="row" key="copy">
    ${icon(screen.isCopied ? 'check' : 'copy', 'lead')}
    <span class="name" role="status">${screen.text(screen.isCopied ? texts.copied : texts.deviceNumber)}</span>
    <span class="meta">${code(screen.device.getDeviceId())}</span>
  </button>`;

/**
 * On a desktop the update is read from the setting `KyUpdateVersion`, elsewhere from the installed
 * update as its version and label. Both this and the native part may be undefined.
 */
function deviceFacts({ app, core, device }: SettingController): readonly Fact[] {
  const { installed } = core.update;
  const update =
    core.deviceType === 'Desktop'
      ? core.getSetting('KyUpdateVersion')
      : installed && `${installed.appVersion} ${installed.label}`;
  return [
    [texts.model, device.getDeviceModel()],
    [texts.platform, `${device.getDevicePlatform()} ${device.getDeviceVersion()}`],
    [texts.build, code(core.hhBuild)],
    [texts.update, update],
    [texts.shell, app.platform.device.shell?.version],
  ];
}

/**
 * `settingView` asks for these only when there is a printer; the check also assures the compiler
 * of it. Each `&&` keeps an empty or null field away from `code` and `formatAddress`.
 */
function printerFacts({ printer }: SettingController): readonly Fact[] {
  if (!printer) return [];
  const { PrinterBTAddress, PrinterClassName, PrinterDotPerInch, PrinterPinCode, PrinterSerialNo } = printer;
  return [
    [texts.printerClass, PrinterClassName],
    [texts.address, PrinterBTAddress && code(formatAddress(PrinterBTAddress))],
    [texts.pinCode, PrinterPinCode && code(PrinterPinCode)],
    [texts.serial, PrinterSerialNo && code(PrinterSerialNo)],
    [texts.resolution, PrinterDotPerInch],
  ];
}
