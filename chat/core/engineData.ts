export { useEngineData } from '@/foundation/chat/useEngineData';
