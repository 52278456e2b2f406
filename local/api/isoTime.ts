/** A time in milliseconds as ISO text, as answers carry it. */
export const isoTime = (time: number): string => new Date(time).toISOString();
