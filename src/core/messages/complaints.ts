/** What the tax authority has found in e-invoices, and its text for the clipboard, with which the office can help. */

export interface Complaint {
  code: string;
  message: string;
}

interface Complaints {
  errorMessages?: readonly Complaint[];
  warningMessages?: readonly Complaint[];
}

/** Of one e-invoice, or of several. */
export interface ReportedComplaints extends Complaints {
  data?: readonly { zatca: { validationResults: Complaints } }[];
}

/** The complaints that a copy key stands for, such as "warningCopy", or "MultiErrorCopy_1" for the second e-invoice. */
export function complaintsOf(key: string, reported: ReportedComplaints): readonly Complaint[] | undefined {
  const [name = '', index] = key.split('_');
  const list = { errorcopy: 'errorMessages', warningcopy: 'warningMessages' } as const;
  const of = list[name.replace('Multi', '').toLowerCase() as keyof typeof list];
  if (!of) return undefined;
  const source = index === undefined ? reported : reported.data?.[Number(index)]?.zatca.validationResults;
  return source?.[of] ?? [];
}

export const complaintsText = (complaints: readonly Complaint[]): string =>
  complaints.map(({ code, message }) => ` code: ${code} \n Error: ${message} \n`).join('');
