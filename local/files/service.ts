import { fileMigrations } from './fileStore';
import type { Service } from '@/local/service';

export const files: Service = {
  migrations: fileMigrations,
  register: ({ api }, context) => context.files.serve(api),
};
