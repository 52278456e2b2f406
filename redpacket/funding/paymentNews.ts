import { createStore } from '@/foundation/flow/store';
import type { Funding } from './fundingRecords';

/** The payment that is being reported, or has just been refused for good. Its chat shows what becomes of it. */
export const paymentNews = createStore<{ funding: Funding; isRefused: boolean } | null>(null);
