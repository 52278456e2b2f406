/** The browser remembers the answer; a device that is not there counts as refused. */
export async function requestMediaPermission(device: 'camera' | 'microphone'): Promise<boolean> {
  try {
    const wanted = device === 'camera' ? { video: true } : { audio: true };
    const stream = await navigator.mediaDevices.getUserMedia(wanted);
    stream.getTracks().forEach((track) => track.stop());
    return true;
  } catch {
    return false;
  }
}

/** Whether a device opens without a question; not every browser tells. */
export async function hasMediaPermission(device: 'camera' | 'microphone'): Promise<boolean> {
  try {
    return (await navigator.permissions.query({ name: device })).state === 'granted';
  } catch {
    return false;
  }
}
