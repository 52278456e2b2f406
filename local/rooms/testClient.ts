import { once } from 'node:events';
import { DataPacket, SignalRequest, SignalResponse, TrackType } from '@livekit/protocol';
import { type DataChannel, PeerConnection, type Track, type Video } from 'node-datachannel';
import { expect } from 'vitest';
import { WebSocket } from 'ws';
import type { Admission } from './rooms';

type Packet = DataPacket['value'];

interface OwnClient {
  send(value: Packet): void;
  end(): void;
  /** Their own camera. */
  camera?: Track;
  /** The first track that came from the cameras of others; `ssrc` is its number. */
  shown?: Track;
  ssrc: number;
}

/**
 * Joins a room with a bare client, which can send anything. It begins anew when it is told to, or when its library
 * gives up on a connection; `answerAs` changes its first answers.
 */
export async function enterWithOwnClient(
  admission: Admission,
  hear: (packet: Packet) => void = () => undefined,
  answerAs = (sdp: string) => sdp,
  video?: Video,
): Promise<OwnClient> {
  const { wsUrl, token } = admission;
  const line = new WebSocket(`${wsUrl}/rtc?access_token=${token}`);
  const [speaking, hearing] = [0, 1].map(
    () => new PeerConnection('own', { iceServers: [], disableAutoNegotiation: true }),
  ) as [PeerConnection, PeerConnection];
  const describe = async (peer: PeerConnection, type: 'offer' | 'answer', of = 1) => {
    peer.setLocalDescription(type);
    await expect.poll(() => peer.gatheringState()).toBe('complete');
    const value = { type, sdp: answerAs(peer.localDescription()?.sdp ?? ''), id: of };
    line.send(new SignalRequest({ message: { case: type, value } }).toBinary());
  };
  let resolve: (canHear: boolean) => void = () => undefined;
  const canHear = new Promise<boolean>((settle) => (resolve = settle));
  // The library closes a channel that nobody holds any more.
  const heard: DataChannel[] = [];
  hearing.onDataChannel((channel) => {
    heard.push(channel);
    if (channel.getLabel() === '_reliable') resolve(true);
    channel.onMessage((data) => hear(DataPacket.fromBinary(new Uint8Array(data as Buffer)).value));
  });
  let shown: Track | undefined;
  let ssrc = 0;
  hearing.onTrack((track) => (shown = track));
  speaking.onStateChange((state) => state === 'failed' && resolve(false));
  line.on('message', (data: Buffer) => {
    const { message } = SignalResponse.fromBinary(data);
    if (message.case === 'leave') resolve(false);
    if (message.case === 'answer') speaking.setRemoteDescription(message.value.sdp, 'answer');
    // A repeated offer has been answered already.
    if (message.case !== 'offer' || hearing.remoteDescription()) return;
    ssrc = Number(/a=ssrc:(\d+)/.exec(message.value.sdp)?.[1]);
    hearing.setRemoteDescription(message.value.sdp, 'offer');
    void describe(hearing, 'answer', message.value.id);
  });
  await once(line, 'open');
  const camera = video && speaking.addTrack(video);
  const track = { case: 'addTrack', value: { cid: 'camera', type: TrackType.VIDEO } } as const;
  if (camera) line.send(new SignalRequest({ message: track }).toBinary());
  const channel = speaking.createDataChannel('_reliable');
  await describe(speaking, 'offer');
  const alive = setInterval(() => {
    line.send(new SignalRequest({ message: { case: 'ping', value: 0n } }).toBinary());
  }, 5000);
  const end = () => {
    clearInterval(alive);
    for (const one of [...heard, speaking, hearing]) one.close();
    line.terminate();
  };
  if (!(await canHear)) {
    end();
    return enterWithOwnClient(admission, hear, undefined, video);
  }
  await expect.poll(() => channel.isOpen()).toBe(true);
  return {
    send: (value) => channel.sendMessageBinary(new DataPacket({ value }).toBinary()),
    end,
    camera,
    shown,
    ssrc,
  };
}
