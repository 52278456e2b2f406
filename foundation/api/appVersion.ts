import { ApiError } from './apiError';
import { asRecord, asText } from './records';
import { getApiBaseUrl } from './transport';

export interface AppUpdateInfo {
  hasUpdate: boolean;
  version?: string;
  forceUpdate: boolean;
  changelog?: string;
  downloadUrl?: string;
}

export async function checkAppUpdate(request: {
  platform: string;
  currentVersionCode: number;
}): Promise<AppUpdateInfo> {
  const query = new URLSearchParams({
    platform: request.platform,
    currentVersionCode: String(request.currentVersionCode),
  });
  const response = await fetch(`${getApiBaseUrl()}/api/app-version/check?${query}`);
  const body = asRecord(await response.json().catch(() => ({})));
  if (!response.ok) {
    const text = asText(body.message) ?? asText(body.error) ?? `HTTP ${response.status}`;
    throw new ApiError(response.status, text);
  }
  const info = 'data' in body ? asRecord(body.data) : body;
  if (typeof info.hasUpdate !== 'boolean') {
    throw new ApiError(-1, asText(body.message) ?? '检查更新失败');
  }
  return {
    hasUpdate: info.hasUpdate,
    version: asText(info.version),
    forceUpdate: info.forceUpdate === true,
    changelog: asText(info.changelog),
    downloadUrl: asText(info.downloadUrl),
  };
}
