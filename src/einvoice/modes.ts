/** Who numbers, signs and clears e-invoices, by `ZatcaIntegrationModeID`. */
import type { App } from '../app.ts';

export const Integration = { own: 1, gateway: 2, jordan: 3 } as const;

/**
 * A missing setting or mode counts as own, so isJordan and isByGateway are then both false.
 */
export const modeOf = ({ tolka }: App): number =>
  tolka.zatcaSetting?.ZatcaIntegrationModeID ?? Integration.own;
export const isJordan = (app: App): boolean => modeOf(app) === Integration.jordan;
export const isByGateway = (app: App): boolean => modeOf(app) === Integration.gateway;
