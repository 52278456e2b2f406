/*
 * Runs a WebSocket server that passes messages between its connections by topic, with JSON-RPC
 * requests and answers. `publish` stores each letter and brings it to the present readers of its
 * topic, and `subscribe` brings the stored ones to a new reader, so the two sides may come in
 * either order. A sender never gets its own letters back. The session methods are combinations of
 * these two.
 */
import type { AddressInfo } from 'node:net';
import { WebSocket, WebSocketServer } from 'ws';

interface Letter {
  topic: string;
  message: string;
  tag: number;
}

/** Mailboxes by topic, through which apps and wallets talk, as the public relay keeps them. */
export async function startRelay() {
  // Port 0 lets the system pick a free one, which is known only once the server listens.
  const server = new WebSocketServer({ port: 0, host: '127.0.0.1' });
  await new Promise((resolve) => server.once('listening', resolve));
  // By topic, then by subscription id, so one connection can hold several subscriptions.
  const readers = new Map<string, Map<string, WebSocket>>();
  const letters: (Letter & { from: WebSocket })[] = [];
  let count = 0;

  const bring = (reader: WebSocket, id: string, { topic, message, tag }: Letter) => {
    if (reader.readyState !== WebSocket.OPEN) return;
    const data = { topic, message, tag, publishedAt: Date.now() };
    // The counter's last three digits tell apart calls made within the same millisecond.
    const call = { id: Date.now() * 1000 + (count++ % 1000), jsonrpc: '2.0' };
    reader.send(JSON.stringify({ ...call, method: 'irn_subscription', params: { id, data } }));
  };
  const subscribe = (reader: WebSocket, topic: string) => {
    const id = `${topic} ${count++}`;
    readers.set(topic, (readers.get(topic) ?? new Map<string, WebSocket>()).set(id, reader));
    const waiting = letters.filter((one) => one.topic === topic && one.from !== reader);
    // The delay lets the answer with the subscription id go out before the letters that refer to
    // it. The list is fixed beforehand, so a letter published meanwhile comes only through
    // `publish`, not twice.
    setTimeout(() => waiting.forEach((one) => bring(reader, id, one)), 5);
    return id;
  };
  const publish = (from: WebSocket, letter: Letter) => {
    letters.push({ ...letter, from });
    for (const [id, reader] of readers.get(letter.topic) ?? []) {
      if (reader !== from) bring(reader, id, letter);
    }
    return true;
  };

  server.on('connection', (line) => {
    line.on('message', (text) => {
      const { id, method, params } = JSON.parse(String(text));
      // Without a method it is the reader's answer to a letter brought to it, and needs no reply.
      if (!method) return;
      const answers: Record<string, () => unknown> = {
        irn_publish: () => publish(line, params),
        irn_subscribe: () => subscribe(line, params.topic),
        irn_batchSubscribe: () => params.topics.map((topic: string) => subscribe(line, topic)),
        irn_unsubscribe: () => readers.get(params.topic)?.delete(params.id),
        irn_batchFetchMessages: () => ({ messages: [], hasMore: false }),
        wc_proposeSession() {
          const { pairingTopic: topic, sessionProposal: message } = params;
          subscribe(line, topic);
          return publish(line, { topic, message, tag: 1100 });
        },
        wc_approveSession() {
          const { pairingTopic, sessionTopic: topic } = params;
          subscribe(line, topic);
          // The proposer already reads the pairing topic and gets this at once. The settlement
          // below waits among the letters until the proposer subscribes to the session topic.
          publish(line, {
            topic: pairingTopic,
            message: params.sessionProposalResponse,
            tag: 1101,
          });
          return publish(line, { topic, message: params.sessionSettlementRequest, tag: 1102 });
        },
      };
      // Methods that are not listed are answered with true, as are those that give undefined.
      const result = answers[method]?.() ?? true;
      line.send(JSON.stringify({ id, jsonrpc: '2.0', result }));
    });
  });
  const { port } = server.address() as AddressInfo;
  return { address: `ws://127.0.0.1:${port}`, close: () => server.close() };
}
