const twoDigits = (value: number) => String(value).padStart(2, '0');

/**
 * Month, day and time as this device has them, such as "10-17 10:20", with another year before them;
 * "" for what is no time.
 */
export function formatDateTime(time: string | undefined): string {
  const at = new Date(time || NaN);
  if (Number.isNaN(at.getTime())) return '';
  const [month = '', day = '', hour = '', minute = ''] = [
    at.getMonth() + 1,
    at.getDate(),
    at.getHours(),
    at.getMinutes(),
  ].map(twoDigits);
  const year = at.getFullYear();
  const otherYear = year === new Date().getFullYear() ? '' : `${year}-`;
  return `${otherYear}${month}-${day} ${hour}:${minute}`;
}
