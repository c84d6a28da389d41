export * from '../../base/dates.ts';
