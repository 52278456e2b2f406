/** A text in both languages, side by side: [English, Chinese]. "{{name}}" stands for a value. */
export type TextTable = Readonly<Record<string, readonly [en: string, zh: string]>>;
