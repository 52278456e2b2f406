import type { LocalAudioTrack, LocalVideoTrack, RemoteVideoTrack } from 'livekit-client';
import type { Store } from '@/foundation/flow/store';

/** A camera's picture, for `VideoTrackView`. One track is always the same object. */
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
  /** The participant's connection broke a moment ago; they may come back. */
  isAway: boolean;
  picture: VideoTrack | null;
}

/**
 * The user has left, was removed, the room has ended for all, goes on on another device, or the connection is lost for
 * good.
 */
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
  /** Smaller copies for viewers who see the picture small. */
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
  /** The media sent from the start: devices to open, or open ones. */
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
  /** The ids of the receivers; everybody when left out. */
  to?: string[];
}

/** The data received of a participant's camera, counted since its beginning. */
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

/** Video packets since the beginning, lost ones included. */
export interface PacketCounts {
  all: number;
  lost: number;
}

export interface JoinedRoom {
  now: Store<RoomState>;
  /** Why the room couldn't be joined; undefined for one that was. Settles once that is known. */
  joinError(): Promise<unknown>;
  setMicrophone(isOn: boolean): Promise<void>;
  /** The user's own sound track, as soon as it is in the room. */
  ownSound(): LocalAudioTrack | null;
  /** The volume of all others, later ones included, from 0 to 1. */
  setVolume(volume: number): void;
  /** How loud everybody is at this moment, from 0 to 1, by their ids. */
  audioLevels(): Promise<ReadonlyMap<string, number>>;
  setCamera(isOn: boolean): Promise<void>;
  /** Switches to the front or back camera, and turns it on if it is off. */
  turnCamera(to: Facing): Promise<void>;
  /** Requests a participant's picture in the size in which it is shown. */
  requestVideoSize(person: string, size: 'small' | 'large'): void;
  send(bytes: Uint8Array<ArrayBuffer>, options: SendOptions): Promise<void>;
  onData(listener: (data: Data) => void): () => void;
  videoReceiverStats(): Promise<VideoReceiverStats[]>;
  traffic(): Promise<{ down: PacketCounts; up: PacketCounts }>;
  leave(): void;
}
