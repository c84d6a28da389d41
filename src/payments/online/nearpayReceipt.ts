/** The receipt of a phone that takes cards, as it stands with the payment: without the objects within it. */

type Value = string | number | boolean | null | undefined;
/**
 * Either language may be missing without the other.
 */
type Words = { arabic?: Value; english?: Value };
type Labelled = { label?: Words; value?: Value };

/**
 * Values are unknown until flatReceipt casts them; nothing checks their shape at run time.
 */
export interface NearpayReceipt {
  [name: string]: unknown;
  is_approved?: boolean;
}

/** Fields that are taken as they are. */
const PLAIN =
  'start_date start_time card_scheme_sponsor tid system_trace_audit_number pos_software_version_number retrieval_reference_number';
/**
 * Kept apart from the other groups so that these fields land between the transaction type and the
 * amounts.
 */
const CARD = 'pan card_expiration';
const STATE = 'is_approved is_refunded is_reversed';
const END = 'end_date end_time';
/**
 * The line breaks are part of this text, so it must be split at white space of any length, not at
 * single spaces.
 */
const DETAILS = `entry_mode action_code application_identifier terminal_verification_result
  transaction_state_information cardholder_verfication_result cryptogram_information_data application_cryptogram kernel_id
  payment_account_reference pan_suffix qr_code transaction_uuid customer_reference_number`;

/** What lies in an object that the receipt lacks is null. */
export function flatReceipt(receipt: NearpayReceipt): Record<string, Value> {
  // Copies without conversion: a name that the receipt lacks still gets its key, with undefined as
  // the value.
  const plain = (names: string) =>
    Object.fromEntries(names.split(/\s+/).map((name) => [name, receipt[name] as Value]));
  // `words('currency', { english: 'SAR' })` gives currency_english 'SAR' and currency_arabic
  // undefined. Without the object both are null.
  const words = (name: string, of: unknown): Record<string, Value> => ({
    [`${name}_arabic`]: of ? (of as Words).arabic : null,
    [`${name}_english`]: of ? (of as Words).english : null,
  });
  // Label and value fail separately: an object with a value but no label keeps the value and gets
  // null for both label texts.
  const labelled = (name: string) => {
    const of = receipt[name] as Labelled | undefined;
    return { ...words(`${name}_label`, of?.label), [`${name}_value`]: of ? of.value : null };
  };
  // These three objects do not fit the helper for labelled values, so their ids and codes are
  // picked by hand, with the same null when the object is missing.
  const merchant = receipt.merchant as
    | { id?: Value; name?: Words; address?: Words; category_code?: Value }
    | undefined;
  const scheme = receipt.card_scheme as { name?: Words } | undefined;
  const kind = receipt.transaction_type as { id?: Value; name?: Words } | undefined;
  // Spreads run from top to bottom, so a name used twice would take its later value.
  return {
    id: receipt.id as Value,
    merchant_id: merchant ? merchant.id : null,
    ...words('merchant_name', merchant?.name),
    ...words('merchant_address', merchant?.address),
    merchant_category_code: merchant ? merchant.category_code : null,
    ...plain(PLAIN),
    ...words('card_scheme_name', scheme?.name),
    ...words('transaction_type_name', kind?.name),
    transaction_type_id: kind ? kind.id : null,
    ...plain(CARD),
    ...labelled('amount_authorized'),
    ...labelled('amount_other'),
    ...words('currency', receipt.currency),
    ...words('status_message', receipt.status_message),
    ...plain(STATE),
    ...labelled('approval_code'),
    ...words('verification_method', receipt.verification_method),
    ...plain(END),
    ...words('thanks_message', receipt.thanks_message),
    ...words('save_receipt_message', receipt.save_receipt_message),
    ...plain(DETAILS),
  };
}
