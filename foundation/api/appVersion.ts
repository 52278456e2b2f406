import { ApiError } from './apiError';
import { asRecord, asText } from './records';
import { failureOf, getApiBaseUrl } from './transport';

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
    const said = asText(body.message) ?? asText(body.error);
    const message = said ?? `HTTP ${response.status}`;
    throw new ApiError(response.status, message, { text: 'failure.checkUpdate', serverText: said });
  }
  const info = 'data' in body ? asRecord(body.data) : body;
  if (typeof info.hasUpdate !== 'boolean') {
    throw failureOf(-1, {}, 'failure.checkUpdate', asText(body.message));
  }
  return {
    hasUpdate: info.hasUpdate,
    version: asText(info.version),
    forceUpdate: info.forceUpdate === true,
    changelog: asText(info.changelog),
    downloadUrl: asText(info.downloadUrl),
  };
}
