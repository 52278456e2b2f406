/*
 * Plays the native WebRTC module, without any real picture or sound. Tracks opened by
 * `getUserMedia` are remembered by kind, `peerConnectionAddTransceiver` puts them on a
 * connection's line, and offers and answers then list that line as a session description. Setting
 * descriptions moves the signalling state, and once it is stable the connection reports itself
 * connected. Tracks of the other side are read out of its offers. `lines` and `tracks` are shared
 * by all connections.
 */
import { emit } from './events';
import { host, type Native } from './host';

const PARAMETERS = { codecs: [], headerExtensions: [], rtcp: {}, encodings: [] };
/** The tracks that each line sends. */
const lines = new Map<number, { id: string; kind: string; trackId: string }[]>();
/**
 * Holds the kind of each of the phone's own tracks by its ID, and an empty text for each received
 * one under a key of connection, section and track.
 */
const tracks = new Map<string, string>();
/** Of a picture, in px. */
const SIZE = { width: 1280, height: 720 };
const FORMATS: Record<string, string[]> = {
  audio: ['111', 'a=rtpmap:111 opus/48000/2'],
  video: ['102', 'a=rtpmap:102 H264/90000', 'a=fmtp:102 packetization-mode=1'],
};

function describe(id: number, type: string) {
  // A data channel section always comes last. With one audio and one video track the sections get
  // the mids 0, 1 and 2, and the bundle line below names all three.
  const kinds = [...(lines.get(id) ?? []), { kind: 'application', trackId: '' }];
  const sections = kinds.flatMap(({ kind, trackId }, mid) => {
    // `application` has no entry in `FORMATS`, and the undefined format selects the data channel's
    // line.
    const [format, ...facts] = FORMATS[kind] ?? [];
    return [
      format
        ? `m=${kind} 9 UDP/TLS/RTP/SAVPF ${format}`
        : 'm=application 9 UDP/DTLS/SCTP webrtc-datachannel',
      ...['c=IN IP4 0.0.0.0', `a=mid:${mid}`, 'a=setup:active', 'a=ice-ufrag:user'],
      ...[`a=ice-pwd:${'p'.repeat(24)}`, `a=fingerprint:sha-256 ${Array(32).fill('AB').join(':')}`],
      ...(trackId ? [...facts, `a=msid:- ${trackId}`, 'a=sendonly'] : []),
    ];
  });
  const bundle = `a=group:BUNDLE ${kinds.map((_kind, mid) => mid).join(' ')}`;
  const head = ['v=0', 'o=- 1 1 IN IP4 127.0.0.1', 's=-', 't=0 0', bundle];
  // The empty last item ends the text with a line break, which SDP requires after its last line
  // too.
  return { type, sdp: [...head, ...sections, ''].join('\r\n') };
}
const described = async (sdpInfo: object) => ({ sdpInfo, transceiversInfo: [] });

/** Two sides that have described themselves count as connected, but nothing is sent between them. */
function connect(pcId: number, signalingState: string) {
  emit('peerConnectionSignalingStateChanged', { pcId, signalingState });
  if (signalingState !== 'stable') return;
  // Put off until the current call has returned, so the app learns of the stable state before it
  // hears of the connection.
  host.later(() => {
    emit('peerConnectionIceConnectionChanged', { pcId, iceConnectionState: 'connected' });
    emit('peerConnectionStateChanged', { pcId, connectionState: 'connected' });
  }, 0);
}

/** Adds the tracks that the other side's session description announces. */
function receive(pcId: number, sdp: string) {
  // Relies on `a=mid` standing before `a=msid` in a section. From "a=mid:0" and "a=msid:room mic"
  // it takes mid 0, stream "room" and track "mic".
  const offered = sdp.matchAll(/m=(audio|video) [^]*?a=mid:(\S+)[^]*?a=msid:(\S+) (\S+)/g);
  return [...offered].flatMap(([, kind, mid, streamId, id]) => {
    const key = `${pcId} ${mid} ${id}`;
    // A renewed offer repeats the tracks that are already there; only those with a new key are
    // announced.
    if (tracks.has(key)) return [];
    tracks.set(key, '');
    const end = { id: key, peerConnectionId: pcId, rtpParameters: PARAMETERS };
    const way = { mid, direction: 'recvonly', currentDirection: 'recvonly', isStopped: false };
    const state = { enabled: true, readyState: 'live', remote: true, peerConnectionId: pcId };
    const track = { id, kind, settings: SIZE, constraints: {}, ...state };
    const streams = [{ streamId, streamReactTag: streamId, tracks: [track] }];
    emit('peerConnectionOnTrack', { pcId, streams, receiver: { id: key }, transceiver: way });
    const transceiver = { ...end, ...way, sender: end, receiver: { ...end, track } };
    return [{ transceiverOrder: Number(mid), transceiver }];
  });
}

/** Cameras, microphones, and the lines by which rooms carry them. */
export const media = {
  getUserMedia(asked: Native, done: Native) {
    const kinds = ['audio', 'video'].filter((kind) => asked[kind]);
    const opened = kinds.map((kind) => ({
      ...{ id: `${Math.random()}`, kind, label: kind, enabled: true, readyState: 'live' },
      ...{ remote: false, constraints: {}, settings: kind === 'video' ? SIZE : {} },
    }));
    // `peerConnectionAddTransceiver` gets no more than a track's ID and looks up its kind here.
    for (const { id, kind } of opened) tracks.set(id, kind);
    done(`${Math.random()}`, opened);
  },
  // Starts the connection with an empty line. `set` returns the map, so the result is true.
  peerConnectionInit: (_settings: unknown, id: number) => !!lines.set(id, []),
  peerConnectionCreateOffer: (id: number) => described(describe(id, 'offer')),
  peerConnectionCreateAnswer: (id: number) => described(describe(id, 'answer')),
  peerConnectionSetLocalDescription(id: number, given: Native) {
    // An offer waits for the other side, whereas an answer completes the exchange and so leads to
    // the connected state.
    connect(id, given.type === 'offer' ? 'have-local-offer' : 'stable');
    return described(given);
  },
  async peerConnectionSetRemoteDescription(id: number, given: Native) {
    connect(id, given.type === 'offer' ? 'have-remote-offer' : 'stable');
    // Only an offer brings new transceivers; the other side's answer adds none.
    const newTransceivers = given.type === 'offer' ? receive(id, given.sdp) : [];
    return { ...(await described(given)), newTransceivers };
  },
  peerConnectionAddTransceiver(peerConnectionId: number, { trackId }: Native) {
    const sent = lines.get(peerConnectionId) ?? [];
    const end = { id: `${Math.random()}`, peerConnectionId, rtpParameters: PARAMETERS };
    // Descriptions are made from this list, so a track has to be added before the offer or answer
    // that should announce it. An unknown track counts as audio.
    sent.push({ id: end.id, kind: tracks.get(trackId) ?? 'audio', trackId });
    const direction = { direction: 'sendonly', currentDirection: null, isStopped: false };
    const transceiver = { ...end, ...direction, sender: end, receiver: end };
    return { transceiverOrder: sent.length, transceiver };
  },
  peerConnectionClose: (pcId: number) =>
    emit('peerConnectionStateChanged', { pcId, connectionState: 'closed' }),
  // Statistics are given as JSON text, here an empty list.
  peerConnectionGetStats: async () => '[]',
  senderGetStats: async () => '[]',
  receiverGetStats: async () => '[]',
  senderSetParameters: async () => PARAMETERS,
  createDataChannel(peerConnectionId: number, label: string) {
    const reactTag = `${Math.random()}`;
    // The channel opens after the return, when the caller already holds the `reactTag` by which it
    // recognises the event. Its ID changes from -1 to 1 with that event.
    host.later(() => emit('dataChannelStateChanged', { reactTag, id: 1, state: 'open' }), 0);
    return { peerConnectionId, reactTag, label, id: -1, readyState: 'connecting' };
  },
};
