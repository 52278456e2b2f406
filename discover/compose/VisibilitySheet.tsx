import { POST_VISIBILITIES } from '@/discover/posts/postVisibilities';
import type { PostVisibility } from '@/foundation/api/social/posts.types';
import { useTexts } from '@/foundation/i18n/texts';
import { ListGroup, ListRow } from '@/foundation/ui/ListRow';
import { Sheet } from '@/foundation/ui/layers/Sheet';
import { Tick } from '@/foundation/ui/Tick';

interface VisibilitySheetProps {
  visible: boolean;
  current: PostVisibility;
  onChoose(visibility: PostVisibility): void;
  onClose(): void;
}

/** Chooses who can see a new post. */
export function VisibilitySheet({ visible, current, onChoose, onClose }: VisibilitySheetProps) {
  const t = useTexts();
  return (
    <Sheet visible={visible} title={t('discover.whoCanSee')} onClose={onClose}>
      <ListGroup role="radiogroup">
        {POST_VISIBILITIES.map((wanted) => (
          <ListRow
            key={wanted}
            title={t(`discover.seenBy.${wanted}`)}
            subtitle={t(`discover.seenByHint.${wanted}`)}
            isChosen={wanted === current}
            right={<Tick isOn={wanted === current} />}
            onPress={() => {
              onChoose(wanted);
              onClose();
            }}
          />
        ))}
      </ListGroup>
    </Sheet>
  );
}
