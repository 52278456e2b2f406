import type { MouseEvent } from 'react';
import { View } from 'react-native';
import type { RightClickViewProps } from './RightClickView.types';

let hasChosenText = false;
// Looked at before the click: some browsers choose the word that is clicked.
const look = () => (hasChosenText = getSelection()?.isCollapsed === false);
document.addEventListener('pointerdown', look, { capture: true });

/** Hears the second mouse button. Links and chosen text keep the browser's own menu. */
export function RightClickView({ onRightClick, ...props }: RightClickViewProps) {
  const contextMenu = {
    onContextMenu(event: MouseEvent<HTMLElement>) {
      if (hasChosenText || (event.target as Element).closest('a')) return;
      event.preventDefault();
      onRightClick();
    },
  };
  return <View {...props} {...contextMenu} />;
}
