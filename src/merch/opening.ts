/** What has to be in order before a check of a customer's shop begins, from top to bottom. Its row in `shopChecks.ts` says which of it matters. */
import type { App } from '../app.ts';
import { toTolkaString } from '../base/dates.ts';
import type { NumberedVoucher } from '../core/numbering/numbering.ts';
import { RESTRICTIONS } from '../core/product/restrictions.ts';
import { isOutOfRoute, objectionTo } from '../documents/heldBack.ts';
import type { AnyCheck, Objection } from '../ui/asking/agree.ts';
import { type ShopCheckCode, shopCheckOf } from './shopChecks.ts';

interface Begun {
  app: App;
  code: ShopCheckCode;
  customer: { CustomerID: number };
  /** The number that it will get. */
  vou: NumberedVoucher;
}

export const opening: readonly AnyCheck<Begun>[] = [isOnRoute, isNotHeldBack, isPermitted];

async function isOnRoute({ app, code, customer }: Begun): Promise<Objection | undefined> {
  if (!shopCheckOf(code).isForRoute) return undefined;
  const known = await app.data.transaction((tx) => app.customer.getCustomer(tx, customer.CustomerID));
  return isOutOfRoute(app.tolka, known);
}

async function isNotHeldBack({ app, code, customer, vou }: Begun): Promise<Objection | undefined> {
  const { heldBack } = shopCheckOf(code);
  if (!heldBack) return undefined;
  const now = toTolkaString(app.core.getDate());
  const restrictions = await app.data.transaction((tx) => tx.getData(RESTRICTIONS, customer.CustomerID, now));
  const objection = objectionTo(heldBack, restrictions, app.tolka);
  return objection && { ...objection, details: { ACCustomField5: vou.VouTypeID } };
}

/** The values of a permission that hold a check up. */
const NEVER = 2;
const WITH_APPROVAL = 3;

function isPermitted({ app, code, customer }: Begun): Objection | undefined {
  const { permission } = shopCheckOf(code);
  if (!permission) return undefined;
  const { approval, refusal, setting } = permission;
  const value = app.tolka.getCustomerSetting(setting, customer.CustomerID, 1);
  if (value === NEVER) return { message: refusal };
  return value === WITH_APPROVAL
    ? { message: approval, approval, details: { reasons: 'ifWanted' } }
    : undefined;
}
