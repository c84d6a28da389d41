/*
 * Opens the waiting orders from the customer list and reads them in both views, with goods by
 * weight added to one order beforehand.
 */
import { expect, test } from 'vitest';
import { startTestApp } from '../../../tests/app.ts';

test('the route list tells what waits for a customer, order by order or item by item', async () => {
  const t = await startTestApp({ user: 'sami' });
  await t.startJourney();
  // By weight, on two lines: each has two that he pays for, and one free.
  await t.rows(`INSERT INTO bfrdDeliveryDetail (OrderType, OrderNumber, CustomerID, OrderStatusID, ItemID, OrderItemQty, OrderItemCWQty,
      OrderItemBonusCustomQty, OrderItemBonusCustomCWQty, OrderItemBonusTotalQty, OrderItemPrice, OrderItemExtraChargePer, OrderItemDiscountPer, OrderItemTaxPer)
    SELECT OrderType, OrderNumber, CustomerID, OrderStatusID, (SELECT ItemID FROM bfrdItem WHERE ItemNameLan1 = 'Whole chicken'),
      2200, 2, 1100, 1, 1100, 0.018, 0, 0, 0.15 FROM bfrdDeliveryDetail WHERE OrderNumber = 'ORD30001' LIMIT 2`);
  await t.open('tolka-customerlist');
  await t.tap('customer', 'Saj Corner Bakery');
  await t.tap('more');
  await t.tap('PendingOrders');
  expect(t.shown()).toMatch(/Saj Corner Bakery .* ORD30001 28\/02\/2026 .* ORD30003/);
  // Orders start closed, so their items show only after a tap on the order.
  expect(t.shown()).not.toContain('Still water');
  await t.tap('order', 'ORD30001');
  expect(t.shown()).toMatch(/ORD30001 .* Still water 600 ml 2 pk .* Sugar 1 kg 1 ct .* Whole chicken 6 pc/);
  // The 6 pieces are two lines of 2 paid and 1 free each.
  expect(t.shown()).toMatch(/ORD30001 28\/02\/2026 1 ct 2 pk 6 pc/);
  await t.tap('byItem');
  // Order ORD30001 alone has 2 packs; the third comes from another of his orders.
  expect(t.shown()).toMatch(/Still water 600 ml 3 pk/);
});
