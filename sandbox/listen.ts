/** The practice company has open doors, and switches to break its service. So only this machine can reach it. */
import { type ServerType, serve } from '@hono/node-server';
import type { Company } from './company.ts';

/** Port 0 stands for any that is free. */
export const listen = ({ app }: Pick<Company, 'app'>, port = 0): ServerType =>
  serve({ fetch: app.fetch, port, hostname: '127.0.0.1' });
