/** Papers that are no documents: the route, what customers owe, and how a day went. */
import {
  below,
  type Cell,
  day,
  field,
  money,
  type Part,
  type Row,
  row,
  rule,
  say,
  type Words,
} from './design.ts';
import {
  company,
  compared,
  fact,
  feed,
  quantities,
  report,
  signatures,
  small,
  sum,
  title,
  total,
  VALUE,
} from './parts.ts';

/**
 * The order is English, Arabic, French. It has to match the language numbers 0, 1 and 2 that
 * papers.ts hands to design, here and in the other lists of words below.
 */
const SALESMAN: Words = ['Salesman', 'البائع', 'Vendeur'];
const SUPERVISOR: Words = ['Supervisor', 'المشرف', 'Superviseur'];
const CUSTOMERS: Words = ['Customers', 'العملاء', 'Clients'];

/**
 * Closes the papers that nobody signs. Those that end with signatures() get the same feed from
 * there and must not add this part as well, or the paper would run out twice as far.
 */
const end: Part = { rows: [feed] };

// Customers -----------------------------------------------------------------------------------------------------------

const route: Part[] = [
  ...report(
    ["Today's route", 'مسار اليوم', 'Tournée du jour'],
    fact(SALESMAN, field('TodayRouteHeader.OwnerDescLan', small)),
    fact(CUSTOMERS, field('TodayRouteHeader.TotalTodayCustomer', small)),
    rule,
  ),
  {
    over: 'TodayRouteDetail',
    rows: [
      row(
        field('TodayRouteDetail.CustomerSequence', { width: 0.1 }),
        field('TodayRouteDetail.CustomerDescLan'),
      ),
      row(
        { width: 0.1 },
        field('TodayRouteDetail.GeoDescLan', small),
        field('TodayRouteDetail.CustomerMobile1', { ...small, align: 'end' }),
      ),
    ],
  },
  end,
];

/**
 * Without facts the head ends with the rule that report() draws below the print date, so the list
 * can follow at once. Papers that pass facts add a rule of their own where they want one after
 * them.
 */
const inactive: Part[] = [
  ...report(['Inactive customers', 'عملاء غير نشطين', 'Clients inactifs']),
  {
    over: 'CustomerInactive',
    rows: [
      row(
        field('CustomerInactive.CustomerNumber', { width: 0.25 }),
        field('CustomerInactive.CustomerDescLan'),
      ),
    ],
  },
  end,
];

/**
 * Each invoice takes two rows: the customer over the full width, then number, due date and open
 * amount below the three headings. The total is a part of its own without `over`, so that it
 * stands once below the list and not under each invoice. It is read from a field of the same
 * table; nothing is added up here.
 */
const outstanding: Part[] = [
  ...report(['Outstanding invoices', 'الفواتير المستحقة', 'Factures impayées']),
  {
    over: 'OutstandingInvoiceTable',
    heading: [
      row(
        say(['Invoice', 'الفاتورة', 'Facture'], small),
        say(['Due', 'الاستحقاق', 'Échéance'], { ...small, align: 'center' }),
        say(['Open', 'المتبقي', 'Reste dû'], { ...small, align: 'figure' }),
      ),
    ],
    rows: [
      below(0.2, row(field('OutstandingInvoiceTable.CustomerDescLan'))),
      row(
        field('OutstandingInvoiceTable.InvoiceNumber', small),
        day('OutstandingInvoiceTable.InvoiceDueDate', { ...small, align: 'center' }),
        money('OutstandingInvoiceTable.RemainingVal'),
      ),
    ],
  },
  {
    rows: [
      rule,
      sum(
        ['Total', 'الإجمالي', 'Total'],
        money('OutstandingInvoiceTable.TotalRemainingVal', { bold: true, size: 'total' }),
      ),
    ],
  },
  end,
];

/**
 * The opening balance belongs to the head and so comes once, before the transactions. In the
 * second row of each transaction the empty cell holds the place of the first column. Both amounts
 * take 0.34 of the width, which leaves it 0.32; without it they would no longer stand below their
 * headings.
 */
const statement: Part[] = [
  ...report(
    ['Account statement', 'كشف حساب', 'Relevé de compte'],
    row(field('CustomerCreditTransaction.CustomerNameLan', { bold: true, size: 'strong' })),
    fact(['From', 'من', 'Du'], field('CustomerCreditTransaction.FromDate', small)),
    fact(['Until', 'إلى', 'Au'], field('CustomerCreditTransaction.ToDate', small)),
    sum(
      ['Opening balance', 'الرصيد الافتتاحي', 'Solde initial'],
      money('CustomerCreditTransaction.OpeningBalance'),
    ),
    rule,
  ),
  {
    over: 'CustomerCreditTransaction',
    heading: [
      row(
        say(['Document', 'المستند', 'Document'], small),
        say(['Amount', 'المبلغ', 'Montant'], { ...small, align: 'figure', width: VALUE }),
        say(['Balance', 'الرصيد', 'Solde'], { ...small, align: 'figure', width: VALUE }),
      ),
    ],
    rows: [
      below(
        0.2,
        row(
          field('CustomerCreditTransaction.DocumentNumber'),
          field('CustomerCreditTransaction.DocumentDate', { ...small, align: 'end' }),
        ),
      ),
      row(
        {},
        money('CustomerCreditTransaction.TotalAmount', { width: VALUE }),
        money('CustomerCreditTransaction.RunningTotal', { bold: true, width: VALUE }),
      ),
    ],
  },
  end,
];

// The day ---------------------------------------------------------------------------------------------------------------

const COVERAGE = 'CoverageSummaryHeader';
/**
 * Its width has to stay the same as that of the empty cell which `counted` puts in where there is
 * no share.
 */
const share = (name: string): Cell => ({
  ...field(`${COVERAGE}.${name}`),
  format: '0%',
  width: 0.2,
  align: 'figure',
});
/**
 * A line of name, count and share. The last two take 0.2 each, so the name has 0.6. Where no share
 * is given, as for the planned visits, an empty cell of the same width keeps the count in its
 * column instead of letting it move to the edge.
 */
const counted = (name: Words, count: string, part?: string): Row =>
  row(
    say(name),
    field(`${COVERAGE}.${count}`, { align: 'figure', width: 0.2 }),
    part ? share(part) : { width: 0.2 },
  );

/**
 * The counts are passed to report() as facts, since they come once for the whole day. Only the
 * second part runs over a table, with a customer's name and below it the kind of voucher and its
 * value. Its heading is a bare rule that sets the list apart from the counts.
 */
const coverage: Part[] = [
  ...report(
    ['Visits of the day', 'زيارات اليوم', 'Visites du jour'],
    fact(SALESMAN, field(`${COVERAGE}.OwnerNameLan`, small)),
    fact(SUPERVISOR, field(`${COVERAGE}.SupervisorNameLan`, small)),
    rule,
    counted(['Planned', 'المخطط', 'Prévues'], 'TargetVisit'),
    counted(['Visited', 'تمت زيارتهم', 'Visités'], 'Achieved', 'Coverage'),
    counted(['Have bought', 'اشتروا', 'Ont acheté'], 'Productive', 'ProductivityPer'),
    counted(['On the route', 'ضمن المسار', 'Sur la tournée'], 'InRoutePro', 'InRouteProPer'),
    counted(['Off the route', 'خارج المسار', 'Hors tournée'], 'OutRoutePro', 'OutRouteProPer'),
    counted(['Still to visit', 'المتبقي', 'Restants'], 'Remaining'),
  ),
  {
    over: 'CoverageSummaryDetail',
    heading: [rule],
    rows: [
      below(0.2, row(field('CoverageSummaryDetail.CustomerNameLan'))),
      sum(field('CoverageSummaryDetail.VoucherType', small), money('CoverageSummaryDetail.VoucherValue')),
    ],
  },
  end,
];

const SUMMARY = 'TodaySummaryHeader';
/**
 * A line of name, number and amount. They take 0.14 and 0.34, so the name has 0.52. Amounts that
 * come without a number, such as cash and cheques, get an empty cell in its place. VALUE is also
 * the width that `sum` uses, so these amounts end below those of `result`.
 */
const ofDay = (name: Words, value: string, count?: string): Row =>
  row(
    say(name),
    count ? field(`${SUMMARY}.${count}`, { align: 'figure', width: 0.14 }) : { width: 0.14 },
    money(`${SUMMARY}.${value}`, { width: VALUE }),
  );
/**
 * Only the amount is marked bold here, because `sum` copies that to the name.
 */
const result = (name: Words, value: string): Row => sum(name, money(`${SUMMARY}.${value}`, { bold: true }));

/**
 * The amounts, net sales and increase of debts included, are read from the summary as they are, so
 * a line added here needs a field that the data already has. The quantities per item follow in a
 * part over another table, where `compared` sets the three columns as figures and only the net one
 * is bold.
 */
const daySummary: Part[] = [
  ...report(
    ['Summary of the day', 'ملخص اليوم', 'Résumé de la journée'],
    fact(SALESMAN, field(`${SUMMARY}.OwnerNameLan`, small)),
    rule,
    ofDay(
      ['Cash invoices', 'فواتير نقدية', 'Factures au comptant'],
      'TotalCashInvoiceValue',
      'TotalNumberOfCashInvoices',
    ),
    ofDay(
      ['On credit', 'فواتير آجلة', 'Factures à crédit'],
      'TotalCreditInvoiceValue',
      'TotalNumberOfCreditInvoices',
    ),
    ofDay(['Returns', 'المرتجعات', 'Retours'], 'TotalReturnValue', 'TotalNumberOfReturns'),
    result(['Net sales', 'صافي المبيعات', 'Ventes nettes'], 'NetSales'),
    rule,
    ofDay(
      ["Paid for today's", 'مدفوع لفواتير اليوم', 'Payé du jour'],
      'TodayReceiptsTotalVal',
      'TotalNumberOfCollectionReceiptsTodayInvoice',
    ),
    ofDay(
      ['Paid for earlier', 'مدفوع لفواتير سابقة', 'Payé, antérieur'],
      'PrevReceiptsTotalVal',
      'TotalNumberOfCollectionReceiptsPrevInvoice',
    ),
    ofDay(['Cash', 'نقدًا', 'Espèces'], 'TotalEarnedCash'),
    ofDay(['Cheques', 'شيكات', 'Chèques'], 'TotalEarnedChecks'),
    ofDay(['Other', 'أخرى', 'Autres'], 'TotalEarnedOtherTypes'),
    result(['Received', 'المقبوض', 'Encaissé'], 'TotalEarnedValue'),
    result(['More owed than before', 'زيادة الديون', 'Hausse des créances'], 'CreditIncrement'),
  ),
  compared(
    'netSoldQty',
    [['Sold', 'مباع', 'Vendu'], field('netSoldQty.TotalSoldQtyStr')],
    [['Back', 'مرتجع', 'Retour'], field('netSoldQty.totalReturnedQtyStr')],
    [['Net', 'الصافي', 'Net'], field('netSoldQty.NetSoldQtyStr', { bold: true })],
  ),
  end,
];

const CASH = 'CashOnHandData';
/**
 * Like `ofDay`, but on the cash table and with a number that has to be given, so it needs no empty
 * cell. The widths are the same.
 */
const held = (name: Words, count: string, value: string): Row =>
  row(
    say(name),
    field(`${CASH}.${count}`, { align: 'figure', width: 0.14 }),
    money(`${CASH}.${value}`, { width: VALUE }),
  );

/**
 * This paper has a number, so it uses title() where the others use report(). title() joins its
 * words into field names: WorkingDay with Number gives WorkingDayNumber, and with CloseDate it
 * gives WorkingDayCloseDate. The figures come from three tables in one part without `over`, each
 * shown once. signatures() gets no picture, so both sides have empty room to sign by hand.
 */
const workingDay: Part[] = [
  company,
  title('CloseWorkingDayHeader', 'WorkingDay', {
    date: 'CloseDate',
    name: ['Close of the day', 'إغلاق اليوم', 'Fermeture de la journée'],
  }),
  {
    rows: [
      rule,
      sum(['Sales', 'المبيعات', 'Ventes'], money('SalesData.TodaySales')),
      sum(['Returns', 'المرتجعات', 'Retours'], money('SalesData.TodayReturn')),
      sum(
        ['Net sales', 'صافي المبيعات', 'Ventes nettes'],
        money('SalesData.TodayTotalNetSales', { bold: true }),
      ),
      rule,
      held(['Cash', 'نقدًا', 'Espèces'], 'CashCount', 'TotalCashValue'),
      held(['Cheques', 'شيكات', 'Chèques'], 'CheckCount', 'TotalCheckValue'),
      held(['Credit cards', 'بطاقات ائتمان', 'Cartes de crédit'], 'CreditCardCount', 'TotalCreditCardValue'),
      held(['Terminal', 'جهاز الدفع', 'Terminal'], 'SpanMachineCount', 'TotalSpanMachineValue'),
      held(['Other', 'أخرى', 'Autres'], 'TotalOthersCount', 'TotalOthersValue'),
      rule,
      sum(['In hand', 'بحوزته', 'En main'], money(`${CASH}.TotalCashOnHand`, { bold: true, size: 'total' })),
      sum(['Counted', 'المعدود', 'Compté'], money('CloseWorkingDayHeader.WorkingDayCloseAmount')),
      sum(['Difference', 'الفرق', 'Écart'], money('CloseWorkingDayHeader.WorkingDayCloseDifferenceAmount')),
      row(field('CloseWorkingDayHeader.WorkingDayNote', { ...small, lines: 2 })),
    ],
  },
  signatures(),
];

/** Gifts come to no amount. */
const ifCash = (word: string) => `Iif(IsNull([FoilRedeemValue], 0) = 0, '', '${word}')`;
/**
 * Replaces the usual name in total(). A value of null counts as 0 and gives an empty name, while
 * 150 gives "Total". Only the name depends on this; the amount beside it is passed on as it is.
 */
const cashTotal: Cell = {
  ...field('FoilRedeem.CashTotal'),
  expression: [ifCash('Total'), ifCash('الإجمالي'), ifCash('Total')],
};

/** What a technician gets for his loyalty: cash, or goods. */
const redemption: Part[] = [
  company,
  title('FoilRedeem', 'FoilRedeem', { name: ['Loyalty reward', 'مكافأة الولاء', 'Prime de fidélité'] }),
  { rows: [rule, row(field('FoilRedeem.CustomerNameLan', { bold: true, size: 'strong' }))] },
  quantities('FoilRedeemItem', field('FoilRedeemItem.ItemQty')),
  { rows: total('FoilRedeem', 'FoilRedeemValue', cashTotal) },
  signatures(),
];

/**
 * The keys are the numbers by which the app asks for a paper. They have to differ from those of
 * sales, orders, payment and stock too, because layoutsOf puts all five together and throws on a
 * number that comes twice. A number that `pages` has as well is replaced by that page for
 * companies that print on pages.
 */
export const reports: Record<number, readonly Part[]> = {
  7: coverage,
  15: route,
  38: outstanding,
  39: inactive,
  41: statement,
  57: redemption,
  210: workingDay,
  215: daySummary,
};
