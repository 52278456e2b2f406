/*
 * Asks Android for leave to show notifications. Where the system has no such question, the answer
 * is "not-required" and no dialog is opened.
 */
import { PermissionsAndroid, Platform } from 'react-native';
import type { PushPermission } from './permission.types';

const ASKS_FROM_ANDROID = 33;

const permission = PermissionsAndroid.PERMISSIONS.POST_NOTIFICATIONS;
/**
 * Version 32 is not asked, 33 is; the permission's name must also be known to React Native.
 */
const isAsked = () => Number(Platform.Version) >= ASKS_FROM_ANDROID && !!permission;

/** Whether the system shows this app's notifications now. */
export const hasPermission = async () => !isAsked() || PermissionsAndroid.check(permission);

export async function askPermission(): Promise<PushPermission> {
  if (!isAsked()) return 'not-required';
  if (await hasPermission()) return 'granted';
  const answer = await PermissionsAndroid.request(permission);
  return answer === PermissionsAndroid.RESULTS.GRANTED ? 'granted' : 'denied';
}
