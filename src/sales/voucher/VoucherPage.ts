/**
 * A page of the voucher screen. Each is a file in `pages/` with the name of its class, which has its state, its handlers and its view:
 *
 *   export default class SummaryPage extends VoucherPage { … }
 *
 *   declare global {
 *     interface VoucherPages {
 *       summary: SummaryPage;
 *     }
 *   }
 *
 * `screen.show('summary')` leads there, and the back key returns.
 */
import type { TemplateResult } from 'lit';
import type { Text } from '../../base/translations.ts';
import type { Titlebar } from '../../core/screens/screen.ts';
import type { Customer } from '../../data/tables/customers.ts';
import type { ScreenAction } from '../../documents/MoreKeys.ts';
import type { VoucherScreen } from './VoucherScreen.ts';

/** A rarer key of a page, besides its next step. */
export type VoucherAction = ScreenAction<VoucherScreen>;

/** Handlers are arrow functions, since the kit calls them on the screen. */
export abstract class VoucherPage {
  readonly screen: VoucherScreen;

  constructor(screen: VoucherScreen) {
    this.screen = screen;
  }

  abstract view(): TemplateResult;
  /** What the bar shows besides the kind of the voucher and its customer, or in their place. */
  titlebar(_named: Titlebar): Titlebar {
    return {};
  }
  text(text: Text | string, ...params: unknown[]): string {
    return this.screen.text(text, ...params);
  }

  /** New orders and requests come with a synchronisation. Answers whether it has ended well: else the user knows why. */
  protected async fetchDocuments(customer: Pick<Customer, 'IsConfirmed'> | undefined): Promise<boolean> {
    const { core, sync } = this.screen;
    // The company has none for customers whom it does not know yet.
    if (customer?.IsConfirmed === 0) {
      await core.showMessage('OperationNotAllowedForNewCustomers');
      return false;
    }
    const ended = await sync.fullSync({ IncludeMedia: 0, uploadImage: 0 });
    if (!ended.ok) await sync.explain(ended, { name: 'fetchDocuments' });
    return ended.ok;
  }

  // Members that a page offers when it wants to be asked.

  /** The voucher begins here, such as with the documents that it can be filled from. Its items come next. */
  comesFirst?(): boolean | Promise<boolean>;
  /** It is shown, but not when the back key returns to it. */
  open?(): unknown;
  /** The back key leads away from it. False when the user would rather stay. */
  confirmLeave?(): boolean | Promise<boolean>;
  /** Master data has been replaced. */
  reload?(): unknown;
  geTitlebarSearchData?(text: string): unknown;
  onTitlebarButtonTap?(key: string): unknown;
  readBarcode?(text: string): unknown;
  changeLanguage?(): unknown;
}
