/** Where somebody hears the other one, and what they hear before that. */
export interface CallAudio {
  /** The phone behaves as in a call from now on: awake, and dark at the ear where there are no pictures. */
  begin(options: { isVideo: boolean; isCalling: boolean }): Promise<void>;
  /** Else there is nothing that a user could choose here. */
  hasSpeakerChoice: boolean;
  setCallSpeaker(isOn: boolean): Promise<void>;
  /** Leaves it to the phone: in headphones while they are connected, else aloud. Tells whether it is aloud now. */
  playAloud(): Promise<boolean>;
  /** Rings by itself where the phone has no ring of its own for us. */
  playRingtone(): void;
  /** Both the ring and what a caller hears. */
  stopTones(): void;
  /** A face may be looked at from near. */
  endAtEar(): void;
  keepAwake(): void;
  end(): void;
}
