/** Whether any of it is written in Chinese characters. */
export const hasChinese = (text: string): boolean => /\p{Script=Han}/u.test(text);
