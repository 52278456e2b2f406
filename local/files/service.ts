import type { Service } from '@/local/service';

export const files: Service = {
  register: ({ api }, context) => context.files.serve(api),
};
