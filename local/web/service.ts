import type { Service } from '@/local/service';
import { registerHostedPages } from './hostedPages';

export const web: Service = {
  register: (hosts, context) => registerHostedPages(hosts.web, context),
};
