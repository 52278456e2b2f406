/** Lets one ready message pass for each page attempt, and none of an earlier attempt. */
export function createLoginWebReadyGate() {
  let armed: number | undefined;
  return {
    arm: (attempt: number) => void (armed = attempt),
    accept(attempt: number) {
      if (armed !== attempt) return false;
      armed = undefined;
      return true;
    },
    disarm: () => void (armed = undefined),
  };
}
