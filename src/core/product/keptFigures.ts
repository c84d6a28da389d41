/**
 * Key figures as the company has told them last: they are there without a network, too. Those of another salesman, who had the device
 * before, are not.
 */
import type { App } from '../../app.ts';

interface Kept {
  kpiName: string;
  ownerId: number;
  data: unknown;
}

export const keepFigures = ({ core, data }: App, kpiName: string, figures: unknown): Promise<void> => {
  const kept: Kept = { kpiName, ownerId: core.getIntSetting('ownerId', 0), data: figures };
  return data.objects.put('KpiStore', kept);
};

export async function keptFigures({ core, data }: App, kpiName: string): Promise<unknown> {
  const kept = await data.objects.get<Kept>('KpiStore', kpiName);
  return kept?.ownerId === core.getIntSetting('ownerId', 0) ? kept.data : undefined;
}
