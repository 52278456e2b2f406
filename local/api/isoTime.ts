/** Of a moment in milliseconds, as answers carry it. */
export const isoTime = (time: number): string => new Date(time).toISOString();
