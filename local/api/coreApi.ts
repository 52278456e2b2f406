import { finished } from 'node:stream/promises';
import cors from '@fastify/cors';
import multipart from '@fastify/multipart';
import type { FastifyInstance, FastifyRequest } from 'fastify';
import { ZodError } from 'zod';
import type { LocalSettings } from '@/local/settings';
import { isDiskFull } from '@/local/store/database';
import { Refusal } from './answers';
import { inFairShare, strangerAt } from './fairShare';
import { isCheapToParse, withoutBidiOverrides } from './json';
import { createCallerLimit } from './turns';

/** Characters of a request that are parsed at once; longer ones take their time from their caller's share. */
const QUICK = 2 * 1024;
/** Answers on their way to one caller: each fills the memory until it is read. No phone asks so much at once. */
const MOST_UNREAD = 30;
const LARGEST_PICTURE = 20 * 1024 * 1024;

const CLIENT_HEADERS = [
  'Authorization',
  'Content-Type',
  'Idempotency-Key',
  'X-App-Language',
  'X-Platform',
  'X-Device-Fingerprint',
  'x-app-name',
  'x-appeal-token',
];

/** Whether an upload has ended too early, in its form or with its connection: only the words of the error tell. */
const isTorn = (error: unknown) =>
  error instanceof Error && /^aborted$|unexpected end of multipart data/i.test(error.message);

/**
 * Prepares the core API for all services: CORS, JSON, uploads, fair turns for callers, and the form of refusals.
 * `callerOf` names whom a sign-in belongs to; undefined for one that nobody has.
 */
export async function prepareCoreApi(
  server: FastifyInstance,
  settings: LocalSettings,
  callerOf: (authorization: string) => string | undefined,
) {
  await server.register(cors, {
    origin: [settings.appOrigin, settings.webOrigin],
    allowedHeaders: CLIENT_HEADERS,
    methods: ['GET', 'POST', 'PUT', 'PATCH', 'DELETE'],
  });
  await server.register(multipart, {
    limits: { fileSize: LARGEST_PICTURE, files: 1, fields: 10, fieldSize: 10_000 },
  });
  // Some callers name JSON also where they send no body.
  const parseJson = server.getDefaultJsonParser('error', 'error');
  const callerFor = ({ headers: { authorization } }: FastifyRequest) =>
    authorization ? callerOf(authorization) : undefined;
  server.addContentTypeParser('application/json', { parseAs: 'string' }, (request, body, done) => {
    const text = String(body);
    const read = () => {
      if (text === '') done(null, undefined);
      else if (isCheapToParse(text)) parseJson(request, withoutBidiOverrides(text), done);
      else done(new Refusal(400, 'This has too many parts'));
    };
    if (text.length > QUICK) inFairShare(callerFor(request) ?? strangerAt(request.ip), read);
    else read();
  });
  const inLine = createCallerLimit(MOST_UNREAD);
  server.addHook('preHandler', (request, { raw: answer }, begin) => {
    const caller = callerFor(request);
    // With an invented sign-in for each request, somebody would have a fresh share every time.
    if (!caller) return inFairShare(strangerAt(request.ip), begin);
    void inLine(caller, async () => {
      await new Promise<void>((resolve) => {
        inFairShare(caller, () => {
          if (!answer.destroyed) begin();
          resolve();
        });
      });
      await finished(answer).catch(() => undefined);
    });
  });
  // Unread bytes, as of a refused upload, would hold up whatever the app asks next on this connection.
  server.addHook('onResponse', async ({ raw }) => void raw.unpipe().resume());
  server.setErrorHandler((error, request, reply) => {
    // Browsers would cache for good that something is gone (410), also for the next person.
    reply.header('Cache-Control', 'no-store');
    if (error instanceof Refusal) {
      const { status, details } = error;
      const message = error.wordsIn(request.headers['x-app-language']);
      return reply.code(status).send({ code: status, message, ...details });
    }
    if (error instanceof ZodError) {
      return reply
        .code(400)
        .send({ code: 400, message: error.issues.map((issue) => issue.message) });
    }
    if (isDiskFull(error)) {
      return reply.code(507).send({ code: 507, message: 'The disk of this server is full' });
    }
    const status = isTorn(error) ? 400 : ((error as { statusCode?: number }).statusCode ?? 500);
    if (status >= 500) console.error('[api]', error);
    const message = status >= 500 ? 'The service failed' : String((error as Error).message);
    return reply.code(status).send({ code: status, message });
  });
  server.setNotFoundHandler((_request, reply) =>
    reply.code(404).send({ code: 404, message: 'There is nothing at this address' }),
  );
}
