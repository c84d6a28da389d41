export * from '../../base/texts.ts';
