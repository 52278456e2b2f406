import { createStore } from '@/foundation/flow/store';
import type { MessageModel } from '@/platform/im/models/messageModels';

export interface MessageMultiSelect {
  active: boolean;
  /** By their ids, in the order in which they were picked; so they are forwarded. */
  selected: ReadonlyMap<string, MessageModel>;
}

const none = (): MessageMultiSelect['selected'] => new Map();

/** The open chat's way of picking several messages, to forward or delete them together. */
export const messageMultiSelect = createStore<MessageMultiSelect>({
  active: false,
  selected: none(),
});

/** What is on its way, was refused or recalled can't go anywhere else. */
export const canMessageBeSelectedForForward = (message: MessageModel): boolean =>
  message.ID !== '' && !message.isRevoked && message.status === 'success';

/** Begins anew, with this message as the first one. */
export function enterMessageMultiSelectMode(first?: MessageModel): void {
  const isFirst = first !== undefined && canMessageBeSelectedForForward(first);
  messageMultiSelect.set({
    active: true,
    selected: isFirst ? new Map([[first.ID, first]]) : none(),
  });
}

export function exitMessageMultiSelectMode(): void {
  messageMultiSelect.set({ active: false, selected: none() });
}

export function toggleMessageSelection(message: MessageModel): void {
  const { active, selected } = messageMultiSelect.get();
  if (!active || !canMessageBeSelectedForForward(message)) return;
  const next = new Map(selected);
  if (!next.delete(message.ID)) next.set(message.ID, message);
  messageMultiSelect.set({ active, selected: next });
}

export const getSelectedForwardMessages = (): MessageModel[] => [
  ...messageMultiSelect.get().selected.values(),
];
