import { once } from 'node:events';
import { DataPacket, SignalRequest, SignalResponse } from '@livekit/protocol';
import { PeerConnection } from 'node-datachannel';
import { expect } from 'vitest';
import { WebSocket } from 'ws';
import type { Admission } from './rooms';

type Packet = DataPacket['value'];

/** On a busy machine their library may give up on a line before it stands. */
export const OWN_CLIENTS = { timeout: 40_000, retry: 2 };

/** Comes into a room as somebody with a client of their own, who sends whatever they like. */
export async function enterWithOwnClient(
  { wsUrl, token }: Admission,
  hear: (packet: Packet) => void = () => undefined,
) {
  const line = new WebSocket(`${wsUrl}/rtc?access_token=${token}`);
  const [speaking, hearing] = [0, 1].map(
    () => new PeerConnection('own', { iceServers: [], disableAutoNegotiation: true }),
  ) as [PeerConnection, PeerConnection];
  const describe = async (peer: PeerConnection, type: 'offer' | 'answer', of = 1) => {
    peer.setLocalDescription(type);
    await expect.poll(() => peer.gatheringState()).toBe('complete');
    const value = { type, sdp: peer.localDescription()?.sdp ?? '', id: of };
    line.send(new SignalRequest({ message: { case: type, value } }).toBinary());
  };
  let canHear = false;
  hearing.onDataChannel((channel) => {
    canHear ||= channel.getLabel() === '_reliable';
    channel.onMessage((data) => hear(DataPacket.fromBinary(new Uint8Array(data as Buffer)).value));
  });
  line.on('message', (data: Buffer) => {
    const { message } = SignalResponse.fromBinary(data);
    if (message.case === 'answer') speaking.setRemoteDescription(message.value.sdp, 'answer');
    // Asked again, it has answered already.
    if (message.case !== 'offer' || hearing.remoteDescription()) return;
    hearing.setRemoteDescription(message.value.sdp, 'offer');
    void describe(hearing, 'answer', message.value.id);
  });
  await once(line, 'open');
  const channel = speaking.createDataChannel('_reliable');
  await describe(speaking, 'offer');
  await expect.poll(() => channel.isOpen(), { timeout: 10_000 }).toBe(true);
  await expect.poll(() => canHear, { timeout: 10_000 }).toBe(true);
  return {
    send: (value: Packet) => channel.sendMessageBinary(new DataPacket({ value }).toBinary()),
    end() {
      for (const peer of [speaking, hearing]) peer.close();
      line.terminate();
    },
  };
}
