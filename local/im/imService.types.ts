import type { createImService } from './imService';

export type ImService = ReturnType<typeof createImService>;
