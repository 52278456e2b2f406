/*
 * Serves the assistant's routes: questions, support answers, chat history, uploads and shared
 * pages. The `api` routes find the account through `gate`, and its id keys the rate limits and the
 * stored chats. A question is stored before its answer starts; the pieces then go out as
 * server-sent events while their text is gathered for storing at the end. `underWay` and `newest`
 * live in this process's memory and link requests that run at the same time: one bounds their
 * number, the other decides whose answer is kept.
 */
import { Readable } from 'node:stream';
import type { FastifyRequest } from 'fastify';
import { z } from 'zod';
import { ok, Refusal } from '@/local/api/answers';
import { createRateLimit } from '@/local/api/rateLimit';
import { createTurns } from '@/local/api/turns';
import { createNews } from '@/local/discover/news';
import type { Service } from '@/local/service';
import { answerTo, withoutToolRequest } from './answers';
import { aiMigrations, createChats } from './chats';
import { LARGEST_ATTACHMENT } from './documents';
import { surelyFromHelp } from './help';
import {
  chatForm,
  editForm,
  LONGEST_ANSWER,
  pageQuery,
  readQuestion,
  sessionQuery,
  shareForm,
  type AnswerPiece,
} from './protocol';
import { createSharePages, goneSharePage } from './sharePage';

/** The id by which the app asks for the only model of this machine. */
const MODEL_ID = 30;
const MOST_AT_ONCE = 3;
/** Bytes of a chat in a request: more than is stored of one. */
const LARGEST_CHAT = 1.5 * 1024 * 1024;
const TYPES =
  /^(image\/(jpe?g|png)|application\/pdf|text\/(x-)?markdown|application\/x-markdown|text\/plain)$/;
const ENDINGS = /\.(jpe?g|png|pdf|md|markdown|txt)$/i;
const TOO_OFTEN = ['Too many questions. Wait a moment.', '提问太频繁，请稍后再试'] as const;

/** The questions that the app sends with a file when its user has written none. */
const FILE_ALONE = ['Please analyze the attachment', '请分析附件'];

const supportForm = z.object({ question: z.string().trim().min(1).max(1000) });

/**
 * JSON escapes line breaks, so a piece stays on one `data:` line and only the blank line at the
 * end closes the event.
 */
const sseFrame = (piece: AnswerPiece) => `event: message\ndata: ${JSON.stringify(piece)}\n\n`;
const SSE_END = 'event: end\ndata: [DONE]\n\n';

/** The assistant: streamed answers, the chats of each account, and pages of shared ones. */
export const ai: Service = {
  migrations: aiMigrations,
  register({ api, web }, { store, gate, accounts, files, settings, deeds }) {
    const chats = createChats(store);
    const news = createNews(store);
    // Chat and support questions draw on this same allowance, both under the account's id.
    const mayAsk = createRateLimit(40, 60_000);
    const mayUpload = createRateLimit(60, 600_000);
    // Each search reads all chats of the account.
    const maySearch = createRateLimit(60, 60_000);
    const mayShare = createRateLimit(30, 600_000);
    const inTurns = createTurns();
    const sendSharePage = createSharePages(chats.shared);
    const underWay = new Map<number, number>();
    /** By account and chat, the newest request: asked again, a question keeps the answer that its asker sees. */
    const newest = new Map<string, AbortController>();
    const long = (isAllowed: (account: string) => boolean) => ({
      bodyLimit: LARGEST_CHAT,
      // Before the body is read, which takes a while.
      onRequest: async (request: FastifyRequest) => {
        if (!isAllowed(String(gate.requireAccount(request).id))) throw new Refusal(429, TOO_OFTEN);
      },
    });
    accounts.onChanged(({ id, status }) => {
      if (status === 'deleted') chats.forget(id);
    });

    api.get('/user-api/model-config/models', (request) => {
      gate.requireAccount(request);
      const model_identifier = settings.ai ? settings.ai.model : 'vorna-help';
      return ok([{ id: MODEL_ID, display_name: 'Vorna AI', model_identifier, enabled: true }]);
    });

    api.post('/api/nest/chat', long(mayAsk), (request, reply) => {
      const { id: account, imUserId } = gate.requireAccount(request);
      const question = readQuestion(request.body);
      const running = underWay.get(account) ?? 0;
      if (running >= MOST_AT_ONCE) throw new Refusal(429, TOO_OFTEN);
      const { asked, id: chat } = question;
      const words = withoutToolRequest(asked.content).replace(/\s+/g, ' ').trim();
      const [file] = asked.experimental_attachments;
      // With a file, empty or stock words give way to the file's name: "请分析附件" sent with
      // report.pdf is titled "report.pdf". The stock words must match exactly, and only the first
      // file counts.
      const title = file && (!words || FILE_ALONE.includes(words)) ? file.name : words;
      // The app may leave out a message's id, so the one that `storeQuestion` returns ties the
      // answer and the deed to this question.
      const asking = chats.storeQuestion(account, chat, question.messages, title).at(-1)?.id ?? '';

      const gone = new AbortController();
      const place = `${account} ${chat}`;
      const answer = async function* () {
        let said = '';
        // Counted here and not when the request is accepted, because `finally` runs only if the
        // generator has begun. A stream closed before its first read would otherwise leave the
        // count raised for good.
        underWay.set(account, (underWay.get(account) ?? 0) + 1);
        newest.set(place, gone);
        try {
          const sources = { asker: imUserId, files, news };
          for await (const piece of answerTo(question, sources, settings.ai, gone.signal)) {
            // Leaving here skips the end mark and the deed, but `finally` still runs and may store
            // the part that came.
            if (gone.signal.aborted) return;
            if (piece.type === 'response') said += piece.data.content;
            yield sseFrame(piece);
            // The piece that crosses the limit is still sent whole. With 99,990 characters said, a
            // piece of 30 goes out, the stream ends as usual, and the first 100,000 characters are
            // stored.
            if (said.length > LONGEST_ANSWER) break;
          }
          yield SSE_END;
          // Only `response` pieces fill `said`, so an answer of thoughts or errors alone records
          // no deed.
          if (said) deeds.recordDeed(imUserId, 'assistant', asking);
        } finally {
          const left = (underWay.get(account) ?? 1) - 1;
          if (left > 0) underWay.set(account, left);
          else underWay.delete(account);
          // If request B asks in the same chat while A still runs, B's controller replaces A's.
          // When A ends, the entry isn't its own, so it neither removes it nor stores its text; B
          // does both when it ends.
          if (newest.get(place) === gone) {
            newest.delete(place);
            // A stopped answer is stored as far as it had come.
            chats.storeAnswer(account, chat, asking, said.slice(0, LONGEST_ANSWER));
          }
        }
      };
      const stream = Readable.from(answer(), { objectMode: false });
      // This fires after a complete answer too, when there is nothing left to stop. If the asker
      // leaves early, both calls matter: a generator that waits for a piece can't be closed until
      // that wait ends, which the signal is there to bring about, and destroying the stream then
      // lets its `finally` run.
      reply.raw.on('close', () => {
        gone.abort();
        stream.destroy();
      });
      return reply
        .header('Content-Type', 'text/event-stream; charset=utf-8')
        .header('Cache-Control', 'no-store')
        .send(stream);
    });

    api.post('/api/support/answer', (request) => {
      const { id } = gate.requireAccount(request);
      if (!mayAsk(String(id))) throw new Refusal(429, TOO_OFTEN);
      const { question } = supportForm.parse(request.body);
      // Any other header value, or none, means English, whereas a chat question falls back to
      // Chinese.
      const language = request.headers['x-app-language'] === 'zh' ? 'zh' : 'en';
      // Customer service writes plain text.
      return ok({ answer: surelyFromHelp(question, language)?.replaceAll('**', '') ?? null });
    });

    const page = (request: FastifyRequest) => {
      const { id } = gate.requireAccount(request);
      const { limit, q: words, starting_after: after } = pageQuery.parse(request.query);
      if (words && !maySearch(String(id))) throw new Refusal(429, TOO_OFTEN);
      // An unreadable cursor such as "abc" parses to NaN and becomes 0, not `undefined`, so it
      // isn't mistaken for a request without a cursor.
      const before = after === undefined ? undefined : Date.parse(after) || 0;
      return chats.list(id, { words, before, limit });
    };
    api.get('/api/nest/chat-history', page);
    api.get('/api/nest/chat-history/search', page);
    api.get<{ Params: { id: string } }>('/api/nest/chat-history/:id', (request, reply) => {
      const { id } = gate.requireAccount(request);
      return inTurns(String(id), reply, () => {
        const chat = chats.detail(id, request.params.id);
        if (!chat) throw new Refusal(404, ['This chat is gone', '该对话已不存在']);
        return chat;
      });
    });
    api.delete('/api/nest/chat/session', (request, reply) => {
      chats.remove(gate.requireAccount(request).id, sessionQuery.parse(request.query).id);
      return reply.code(204).send();
    });

    const missing = () => new Refusal(404, ['This message is gone', '该消息已不存在']);
    api.post<{ Params: { id: string } }>('/api/nest/chat/messages/:id/edit', (request, reply) => {
      const { id } = gate.requireAccount(request);
      // The new text is checked here though not stored: an empty one, or one above the question
      // limit, is refused before the app goes on to ask it.
      const { chatId } = editForm.parse(request.body);
      return inTurns(String(id), reply, () => {
        // Only checks the message: the question that follows brings the edit, and until then nothing is lost.
        if (!chats.hasQuestion(id, chatId, request.params.id)) throw missing();
        return { ok: true };
      });
    });
    api.delete<{ Params: { id: string } }>(
      '/api/nest/chat/messages/:id/trailing',
      (request, reply) => {
        const { id } = gate.requireAccount(request);
        const { chatId } = chatForm.parse(request.body);
        return inTurns(String(id), reply, () => {
          if (!chats.deleteTrailingMessages(id, chatId, request.params.id)) throw missing();
          reply.code(204);
        });
      },
    );

    api.post('/api/nest/files/upload', async (request) => {
      const { id, imUserId: owner } = gate.requireAccount(request);
      // The extra byte lets `files.keep`, which gets the true limit, tell a file that is too
      // large. Cut at the limit itself, such a file would look as if it just fitted.
      const part = await request.file({ limits: { fileSize: LARGEST_ATTACHMENT + 1 } });
      // Either the type or the ending is enough, so NOTES.MD sent as `application/octet-stream`
      // passes. A request without a file gets the same refusal, and neither case touches the
      // upload allowance.
      const isKnown = part && (TYPES.test(part.mimetype) || ENDINGS.test(part.filename));
      if (!isKnown) throw new Refusal(400, ['This kind of file can’t be read', '不支持这种文件']);
      if (!mayUpload(String(id))) throw new Refusal(429, TOO_OFTEN);
      const { file, mimetype, filename } = part;
      const { url, size } = await files.keep(file, mimetype, {
        name: filename,
        limit: LARGEST_ATTACHMENT,
        owner,
      });
      return { url, size, filename, fileType: mimetype, uploadedAt: new Date().toISOString() };
    });

    api.post('/api/ai/share', long(mayShare), (request) => {
      const { id } = gate.requireAccount(request);
      const { chatId, turns } = shareForm.parse(request.body);
      // The shared page shows these as the words of the assistant.
      const answers = turns.map(({ a }) => a);
      if (!chats.hasSaidAll(id, chatId, answers)) {
        throw new Refusal(400, [
          'Only what Vorna AI has answered in this chat can be shared',
          '只能分享 Vorna AI 在此对话中的回答',
        ]);
      }
      return ok({ url: `${settings.webOrigin}/ai/share/${chats.share(id, turns)}` });
    });
    web.get<{ Params: { id: string } }>('/ai/share/:id', async (request, reply) => {
      const { id } = request.params;
      reply.type('text/html; charset=utf-8').header('Cache-Control', 'no-store');
      // No account is needed to open a shared page. Comparing with `undefined` keeps an account id
      // of 0 from being taken for a missing page.
      const sharer = chats.sharerOf(id);
      if (sharer === undefined) return reply.code(404).send(goneSharePage());
      return sendSharePage(id, String(sharer), reply);
    });
  },
};
