/*
 * Keeps the composer's tools in a store that other folders can extend.
 */
import { createStore } from '@/foundation/flow/store';
import { mediaTools } from '@/chat/composer/media/mediaTools';
import type { ComposerTool } from './tools.types';

export const composerTools = createStore(mediaTools);

/**
 * A tool with a known name replaces the earlier one, so registering twice adds no second button.
 */
export function registerComposerTool(tool: ComposerTool): void {
  composerTools.set((tools) =>
    [...tools.filter(({ name }) => name !== tool.name), tool].sort((a, b) => a.place - b.place),
  );
}
