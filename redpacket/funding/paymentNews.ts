import { createStore } from '@/foundation/flow/store';

interface PaymentNews {
  funding: {
    redpacketId: string;
    /** The card that its chat shows meanwhile, and which chat that is. */
    card?: string;
    conversationID?: string;
  };
  isRefused: boolean;
}

/** The payment that is being reported, or has just been refused for good. Its chat shows what becomes of it. */
export const paymentNews = createStore<PaymentNews | null>(null);
