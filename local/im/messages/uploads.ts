import type { FastifyInstance } from 'fastify';
import { LARGEST_FILE, type FileStore } from '@/local/files/fileStore';
import { ImError } from '@/local/im/imError';
import type { ImService } from '@/local/im/imService.types';

/** Uploads of files for messages, with the credentials of the chat connection. */
export async function registerUploads(
  server: FastifyInstance,
  files: FileStore,
  im: Pick<ImService, 'authenticate' | 'sdkAppId'>,
) {
  await server.register(async (scope) => {
    scope.removeAllContentTypeParsers();
    // The bytes flow straight to the disk.
    scope.addContentTypeParser('*', (_request, payload, done) => done(null, payload));
    scope.post<{ Querystring: { name?: string } }>('/im/files', async (request, reply) => {
      const [userId = '', userSig = ''] = (request.headers.authorization ?? '')
        .replace(/^Bearer /, '')
        .split(':');
      try {
        im.authenticate({ sdkAppId: im.sdkAppId, userId, userSig });
      } catch (error) {
        if (!(error instanceof ImError)) throw error;
        return reply.code(401).send({ code: error.code, message: error.message });
      }
      // Refused before the file is sent: if the connection just broke, the phone would try again and again.
      const size = Number(request.headers['content-length']) || 0;
      if (size > LARGEST_FILE) {
        return reply.code(413).send({ code: 413, message: 'This file is too large' });
      }
      const { name } = request.query;
      return files.keep(request.raw, request.headers['content-type'], {
        name,
        owner: userId,
        size,
      });
    });
  });
}
