import type { Service } from '@/local/service';

export const rooms: Service = {
  register: ({ api }, { roomsHost }) => roomsHost.register(api),
};
