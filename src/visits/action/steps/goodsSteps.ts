/**
 * Goods that are sold, ordered and returned, what was changed in these documents with a right of its own, and the van's stock.
 */
import type { Moment } from '../../../base/dates.ts';
import { type LogDocument, type LogFlag, type LogText, steps } from '../LogSteps.ts';

const kinds = steps(({ step, fields }) => ({
  onConfirmOrderTaking: step(18, fields.savedValue),
  onConfirmInvoice: step(55, fields.savedValue),
  onConfirmReturn: step(58, fields.savedValue),
  onConfirmGiftIssue: step(156, fields.savedValue),
  onConfirmReturnRequest: step(
    340,
    (type: number, number: string, total: number, date: Moment, isNew: LogFlag) =>
      fields.savedValue(total, type, number, date, isNew),
  ),
  onConfirmMerchDistribution: step(341, fields.savedNumber),
  onConfirmSalesOut: step(342, fields.savedNumber),
  onCreatePOD: step(343, fields.savedNumber),
  onCreateRTV: step(344, fields.savedNumber),
  /** Whoever is visited, it is about the customer of the document. */
  onCancelVoucher: step(345, (customerId: number | null, value: number, ...document: LogDocument) => ({
    ...fields.customerDocument(customerId ?? 0, ...document),
    HHLogCustomIntField2: 1,
    HHLogCustomNumField: value,
  })),
  onCancelReturnRequest: step(346, fields.savedDocument),

  onChangeBonusQty: step(350, fields.restrictedChange),
  onChangeCashDiscount: step(351, fields.restrictedChange),
  onChangeClassDiscount: step(352, fields.restrictedChange),
  onChangeExtraCharge: step(353, fields.restrictedChange),
  onChangeTax: step(354, fields.restrictedChange),
  onChangeOrderItemPrice: step(355, fields.restrictedChange),
  onChangeReturnItemPrice: step(356, fields.restrictedChange),
  onExeedWHQty: step(357, fields.restrictedChange),
  OnDecreasePromotion: step(358, (number: string, type: number, customerId = Number(fields.visitCustomer)) =>
    fields.customerDocument(customerId, type, number, null),
  ),

  onConfirmRTVRequest: step(360, fields.customerDocument),
  onRejectRTVRequest: step(361, fields.customerDocument),
  onRejectDelivery: step(362, fields.customerDocument),
  onSendBackDelivery: step(363, fields.customerDocument),
  onRejectGift: step(
    364,
    (customerId: number, orderType: number, orderNumber: string, orderDate: Moment, acCode: LogText | 0) => ({
      ...fields.customerDocument(customerId, orderType, orderNumber, orderDate),
      HHLogACCode: acCode || null,
    }),
  ),
  /** A delivery note became an invoice. */
  onConfirmConvertDN: step(
    365,
    (
      noteType: number,
      noteNumber: string,
      date: Moment,
      invoiceNumber: string,
      invoiceType: number,
      customerId: number,
    ) => ({
      ...fields.customerDocument(customerId, noteType, noteNumber, date),
      HHLogCustomCharField2: invoiceNumber,
      HHLogCustomIntField1: invoiceType,
    }),
  ),

  // The van's stock and the warehouse -------------------------------------------------------------------------------

  /** Stock was taken, which the end of the day may ask for. */
  onConfirmStocktaking: step(65, fields.document),
  ConfirmStockRequest: step(380, fields.savedNumber),
  DeleteStockRequest: step(381, (ownerId: number) => ({ HHLogCustomIntField1: ownerId })),
  CreateAutoLoadUnloadOrder: step(382, fields.automaticLoad),
  DeleteAutoLoadUnLoad: step(383, fields.automaticLoad),
  SendBackAutoLoadUnLoad: step(384, fields.automaticLoad),
  onCancelStockVoucher: step(385, fields.document),
  onCancelSTD: step(386, fields.document),
  /** Goods were loaded or unloaded: the kind of the document tells. */
  ConfirmLoad: step(387, fields.document),
  /** A load that a warehouse had asked for was answered; or he has asked to unload. */
  ConfirmLoadRequest: step(388, fields.document),
}));
export default kinds;

declare module '../LogSteps.ts' {
  interface LogSteps extends ReturnType<typeof kinds> {}
}
