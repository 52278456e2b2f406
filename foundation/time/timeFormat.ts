import { timeZone } from './present';

export const twoDigits = (value: number): string => String(value).padStart(2, '0');

/** How long something has run: "04:09", from an hour on "1:04:09". */
export function formatElapsed(seconds: number): string {
  const whole = Number.isFinite(seconds) ? Math.max(0, Math.floor(seconds)) : 0;
  const hours = Math.floor(whole / 3600);
  const rest = `${twoDigits(Math.floor(whole / 60) % 60)}:${twoDigits(whole % 60)}`;
  return hours > 0 ? `${hours}:${rest}` : rest;
}

/** In the phone's own place where the phone doesn't know its name: some call theirs "GMT+08:00". */
function formatterIn(zone: string, locale: string, options: Intl.DateTimeFormatOptions) {
  try {
    return new Intl.DateTimeFormat(locale, { ...options, timeZone: zone });
  } catch {
    return new Intl.DateTimeFormat(locale, options);
  }
}

/** Makes a formatter once for each language and place: that costs a hundred times as much as its use. */
export function timeFormatter(options: Intl.DateTimeFormatOptions) {
  const made = new Map<string, Intl.DateTimeFormat>();
  return (locale: string, zone: string): Intl.DateTimeFormat => {
    const key = `${locale} ${zone}`;
    const one = made.get(key) ?? formatterIn(zone, locale, options);
    made.set(key, one);
    return one;
  };
}

const date = timeFormatter({ year: 'numeric', month: '2-digit', day: '2-digit' });
const clock = timeFormatter({ hour: '2-digit', minute: '2-digit', hourCycle: 'h23' });

/** "2026-03-05", as this device has it. */
export const dateDigits = (time: Date, zone = timeZone.get()): string =>
  date('sv-SE', zone).format(time);

/** "09:05", as this device has it. */
export const clockDigits = (time: Date, zone = timeZone.get()): string =>
  clock('sv-SE', zone).format(time);
