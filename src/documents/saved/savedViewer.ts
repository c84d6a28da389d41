/**
 * The viewer behind the codes of all saved documents. Most codes say only what they are opened with:
 *
 *   interface ViewReceiptConfig { ReceiptType: number; ReceiptNumber: string }
 *   declare global { interface Screens { 'sales-viewreceipt': SavedViewerController<ViewReceiptConfig> } }
 *
 *   export default savedViewer<ViewReceiptConfig>({
 *     type: 'viewreceipt',
 *     title: texts.receipt,
 *     kind: receipts,
 *     named: ({ ReceiptNumber, ReceiptType }) => ({ VouTypeID: ReceiptType, VouNumber: ReceiptNumber }),
 *   });
 */
import type { App } from '../../app.ts';
import type { Text } from '../../base/translations.ts';
import type { DocumentName } from '../../core/product/posting.ts';
import { type ScreenDefinition, screen } from '../../core/screens/screen.ts';
import type { Gate } from './printGate.ts';
import { type Read, SavedViewerController } from './SavedViewerController.ts';
import type { SavedKind } from './savedKind.ts';
import { savedViewerView } from './savedViewerView.ts';

interface Viewer<Config extends object> {
  type: string;
  /** Until it is read. Then it has the name that the company gives it. */
  title: Text;
  kind: SavedKind;
  /** Which document it is opened with. */
  named: (config: Config) => DocumentName;
  gate?: Gate;
  sentAs?: string;
  /** What the company has said of one that the device does not have, if it is opened with that. */
  told?: (config: Config, app: App) => Read | Promise<Read | undefined> | undefined;
}

export const savedViewer = <Config extends object>({
  gate = 'row',
  kind,
  named,
  sentAs,
  title,
  told,
  type,
}: Viewer<Config>): ScreenDefinition =>
  screen({
    type,
    controller: class extends SavedViewerController<Config> {
      readonly kinds = [kind];
      override readonly gate = gate;
      override readonly sentAs = sentAs;
      readonly named = named;

      protected override async read(): Promise<Read | undefined> {
        return (await told?.(this.config, this.app)) ?? super.read();
      }
    },
    view: (viewer: SavedViewerController<Config>) => savedViewerView(viewer),
    titlebar: { title, option2: 'titlebarSearch' },
  });
