/** The numbers under which prints are logged, one for each kind of paper. */
export const PRINTS = {
  todaysRoute: 7,
  coverageSummary: 37,

  orderDraft: 17,
  order: 19,
  priceQuotationDraft: 201,
  priceQuotation: 202,
  invoiceDraft: 300,
  invoice: 301,
  freeInvoiceDraft: 54,
  freeInvoice: 56,
  freeInvoiceDeliveryNoteDraft: 227,
  freeInvoiceDeliveryNote: 228,
  returnRequestDraft: 57,
  /** Also a return request. */
  return: 59,
  returnDeliveryNote: 230,
  proofOfDelivery: 208,
  returnToVendor: 205,
  distributionDraft: 236,
  distribution: 237,

  receiptDraft: 20,
  receipt: 22,
  advanceNoteDraft: 198,
  advanceNote: 199,
  creditNote: 223,
  discountCreditNote: 242,
  electronicPayments: 240,
  technicianRedemption: 224,

  manualLoadDraft: 50,
  loadOrder: 48,
  /** Also the draft of an unload request. */
  manualUnloadDraft: 53,
  unloadOrder: 52,
  /** Also a request to unload. */
  stockRequestDraft: 73,
  stockRequest: 74,
  stocktaking: 80,
  vanStock: 81,
  warehouseQuantities: 82,
  stockAdjustmentDraft: 221,
  stockAdjustment: 220,
  itemExchangeDraft: 209,
  itemExchange: 210,
  cashTransferDraft: 209,
  cashTransfer: 214,
  closeWorkingDay: 222,
} as const;

export type PrintActionID = (typeof PRINTS)[keyof typeof PRINTS];
