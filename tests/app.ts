/**
 * The app as its users have it, for tests: a device in memory, the practice company as its service, and a screen that
 * is tapped and read.
 *
 *   const t = await startTestApp({ user: 'salesman' });
 *   await t.tap('VisitCustomer', 'Corner Market');
 *   expect(t.shown()).toContain('Corner Market');
 *   expect(await t.rows('SELECT CustomerID FROM bfruVisit')).toHaveLength(1);
 *
 * Every action ends when the app is quiet. Time stands still until an action or `wait` lets it pass.
 */
