export const canCall = (): boolean => true;
