export const twoDigits = (value: number): string => String(value).padStart(2, '0');

/** How long something has run: "04:09", from an hour on "1:04:09". */
export function formatElapsed(seconds: number): string {
  const whole = Number.isFinite(seconds) ? Math.max(0, Math.floor(seconds)) : 0;
  const hours = Math.floor(whole / 3600);
  const rest = `${twoDigits(Math.floor(whole / 60) % 60)}:${twoDigits(whole % 60)}`;
  return hours > 0 ? `${hours}:${rest}` : rest;
}

/** "2026-03-05", as this device has it. */
export const dateDigits = (date: Date): string =>
  [date.getFullYear(), date.getMonth() + 1, date.getDate()].map(twoDigits).join('-');

/** "09:05", as this device has it. */
export const clockDigits = (date: Date): string =>
  [date.getHours(), date.getMinutes()].map(twoDigits).join(':');
