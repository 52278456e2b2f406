import type { LocalAudioTrack, LocalVideoTrack, RemoteVideoTrack } from 'livekit-client';
import type { Store } from '@/foundation/flow/store';

/** A camera's picture, for `VideoTrackView`. The same one stays the same object. */
export type VideoTrack = LocalVideoTrack | RemoteVideoTrack;

export interface RoomParticipant {
  id: string;
  name: string;
  metadata: string;
  canPublish: boolean;
  canSend: boolean;
  isMicrophoneOn: boolean;
  /** Nothing comes from it while it is off. */
  isCameraOn: boolean;
  /** Their line broke a moment ago; they may come back. */
  isAway: boolean;
  picture: VideoTrack | null;
}

/** Left by ourselves, removed by somebody, over for all, continued on another device, or the line is lost for good. */
export type EndReason = 'left' | 'removed' | 'ended' | 'elsewhere' | 'lost';

export interface RoomState {
  connectionState: 'joining' | 'here' | 'returning' | 'gone';
  end: EndReason | null;
  me: RoomParticipant;
  others: readonly RoomParticipant[];
}

interface PictureSize {
  width: number;
  height: number;
  bitrate: number;
}

/** How a camera is taken and sent. */
export interface CameraOptions extends PictureSize {
  framesPerSecond: number;
  /** For those who see it small. */
  smaller: readonly PictureSize[];
}

export type Facing = 'front' | 'back';

/** Camera and microphone before there is a room. */
export interface LocalMedia {
  picture: LocalVideoTrack | null;
  sound: LocalAudioTrack | null;
  stop(): void;
}

export interface JoinOptions {
  wsUrl: string;
  token: string;
  camera: CameraOptions;
  /** What is sent from the start: devices to open, or what is open already. */
  sends?: { camera: boolean; microphone: boolean } | Promise<LocalMedia> | LocalMedia;
  /** The room can't be joined, or a device can't be used; in the latter case we stay. */
  onError?(error: Error): void;
}

export interface Data {
  bytes: Uint8Array;
  from: string | null;
  topic: string;
}

export interface SendOptions {
  /** Arrives for certain and in order; else quickly or never. */
  isReliable: boolean;
  topic?: string;
  /** Their ids; everybody without them. */
  to?: string[];
}

/** What has arrived of somebody's camera, counted since its beginning. */
export interface VideoReceiverStats {
  at: number;
  bytes?: number;
  lost?: number;
  width?: number;
  height?: number;
  asksForPackets?: number;
  asksForPictures?: number;
  jitterS?: number;
}

/** Packets of pictures since the beginning, those that were lost on the way included. */
export interface PacketCounts {
  all: number;
  lost: number;
}

export interface JoinedRoom {
  now: Store<RoomState>;
  setMicrophone(isOn: boolean): Promise<void>;
  /** What we are heard by, as soon as it is in the room. */
  ownSound(): LocalAudioTrack | null;
  /** From 0 to 1, for everybody else, whoever comes later too. */
  setVolume(volume: number): void;
  /** How loud everybody is at this moment, from 0 to 1, by their ids. */
  audioLevels(): Promise<ReadonlyMap<string, number>>;
  setCamera(isOn: boolean): Promise<void>;
  /** To the other side, also when it is off: then it is on. */
  turnCamera(to: Facing): Promise<void>;
  /** Somebody's picture in the size in which it is seen. */
  requestVideoSize(person: string, size: 'small' | 'large'): void;
  send(bytes: Uint8Array<ArrayBuffer>, options: SendOptions): Promise<void>;
  onData(listener: (data: Data) => void): () => void;
  videoReceiverStats(): Promise<VideoReceiverStats[]>;
  traffic(): Promise<{ down: PacketCounts; up: PacketCounts }>;
  leave(): void;
}
