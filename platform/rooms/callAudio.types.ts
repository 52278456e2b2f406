/** The audio route of a call, and its tones. */
export interface CallAudio {
  /** The phone behaves as in a call from now on: awake, and dark at the ear where there are no pictures. */
  begin(options: { isVideo: boolean; isCalling: boolean }): Promise<void>;
  /** False where the user can't choose between speaker and earpiece. */
  hasSpeakerChoice: boolean;
  setCallSpeaker(isOn: boolean): Promise<void>;
  /** Plays through headphones while they are connected, else through the speaker. Returns whether it is the speaker. */
  playAloud(): Promise<boolean>;
  /** Rings by itself where the phone has no ring of its own for us. */
  playRingtone(): void;
  /** Stops both the ring and the caller's tone. */
  stopTones(): void;
  /** Ends the mode that turns the screen dark at the ear, as when a video begins. */
  endAtEar(): void;
  keepAwake(): void;
  end(): void;
}
