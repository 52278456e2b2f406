import { emit } from './events';
import { host, type Native } from './host';

const PARAMETERS = { codecs: [], headerExtensions: [], rtcp: {}, encodings: [] };
/** The tracks that each line sends. */
const lines = new Map<number, { id: string; kind: string; trackId: string }[]>();
const tracks = new Map<string, string>();

function describe(id: number, type: string) {
  const kinds = [...(lines.get(id) ?? []), { kind: 'application', trackId: '' }];
  const sections = kinds.flatMap(({ kind, trackId }, mid) => [
    kind === 'application'
      ? 'm=application 9 UDP/DTLS/SCTP webrtc-datachannel'
      : `m=${kind} 9 UDP/TLS/RTP/SAVPF 111`,
    ...['c=IN IP4 0.0.0.0', `a=mid:${mid}`, 'a=setup:active', 'a=ice-ufrag:user'],
    ...[`a=ice-pwd:${'p'.repeat(24)}`, `a=fingerprint:sha-256 ${Array(32).fill('AB').join(':')}`],
    ...(trackId ? ['a=rtpmap:111 opus/48000/2', `a=msid:- ${trackId}`, 'a=sendonly'] : []),
  ]);
  const bundle = `a=group:BUNDLE ${kinds.map((_kind, mid) => mid).join(' ')}`;
  const head = ['v=0', 'o=- 1 1 IN IP4 127.0.0.1', 's=-', 't=0 0', bundle];
  return { type, sdp: [...head, ...sections, ''].join('\r\n') };
}
const described = async (sdpInfo: object) => ({ sdpInfo, transceiversInfo: [] });

/** Two sides that have described themselves count as connected, but nothing is sent between them. */
function connect(pcId: number, signalingState: string) {
  emit('peerConnectionSignalingStateChanged', { pcId, signalingState });
  if (signalingState !== 'stable') return;
  host.later(() => {
    emit('peerConnectionIceConnectionChanged', { pcId, iceConnectionState: 'connected' });
    emit('peerConnectionStateChanged', { pcId, connectionState: 'connected' });
  }, 0);
}

/** Cameras, microphones, and the lines by which rooms carry them. */
export const media = {
  getUserMedia(asked: Native, done: Native) {
    const kinds = ['audio', 'video'].filter((kind) => asked[kind]);
    const opened = kinds.map((kind) => ({
      ...{ id: `${Math.random()}`, kind, label: kind, enabled: true, readyState: 'live' },
      ...{ remote: false, constraints: {}, settings: {} },
    }));
    for (const { id, kind } of opened) tracks.set(id, kind);
    done(`${Math.random()}`, opened);
  },
  peerConnectionInit: (_settings: unknown, id: number) => !!lines.set(id, []),
  peerConnectionCreateOffer: (id: number) => described(describe(id, 'offer')),
  peerConnectionCreateAnswer: (id: number) => described(describe(id, 'answer')),
  peerConnectionSetLocalDescription(id: number, given: Native) {
    connect(id, given.type === 'offer' ? 'have-local-offer' : 'stable');
    return described(given);
  },
  peerConnectionSetRemoteDescription(id: number, given: Native) {
    connect(id, given.type === 'offer' ? 'have-remote-offer' : 'stable');
    return described(given);
  },
  peerConnectionAddTransceiver(peerConnectionId: number, { trackId }: Native) {
    const sent = lines.get(peerConnectionId) ?? [];
    const end = { id: `${Math.random()}`, peerConnectionId, rtpParameters: PARAMETERS };
    sent.push({ id: end.id, kind: tracks.get(trackId) ?? 'audio', trackId });
    const direction = { direction: 'sendonly', currentDirection: null, isStopped: false };
    const transceiver = { ...end, ...direction, sender: end, receiver: end };
    return { transceiverOrder: sent.length, transceiver };
  },
  peerConnectionClose: (pcId: number) =>
    emit('peerConnectionStateChanged', { pcId, connectionState: 'closed' }),
  peerConnectionGetStats: async () => '[]',
  senderGetStats: async () => '[]',
  senderSetParameters: async () => PARAMETERS,
  createDataChannel(peerConnectionId: number, label: string) {
    const reactTag = `${Math.random()}`;
    host.later(() => emit('dataChannelStateChanged', { reactTag, id: 1, state: 'open' }), 0);
    return { peerConnectionId, reactTag, label, id: -1, readyState: 'connecting' };
  },
};
