/** A label carries one coupon, or a list of several: `[{"coupons":[{"coupon_serial":"C1"}]}]`. */
export function couponCodes(scan: string): string[] {
  if (!scan.includes('[{')) return [scan];
  try {
    const sheets = JSON.parse(scan) as { coupons?: { coupon_serial?: string | number }[] }[];
    return sheets.flatMap(({ coupons = [] }) => coupons.map((one) => String(one.coupon_serial ?? '')));
  } catch {
    return [];
  }
}
