import { useTexts } from '@/foundation/i18n/texts';
import { TextPrompt } from '@/foundation/ui/layers/TextPrompt';
import { handleSaveRemark } from '@/social/profile/contactActions';
import type { PersonProfile } from '@/social/profile/personProfile';

const MAX_REMARK_LENGTH = 60;

interface RemarkPromptProps {
  person: PersonProfile;
  visible: boolean;
  onClose(): void;
}

/** Gives a friend a name that only the user sees. */
export function RemarkPrompt({ person, visible, onClose }: RemarkPromptProps) {
  const t = useTexts();
  return (
    <TextPrompt
      visible={visible}
      title={t('chatMore.remarkModalTitle')}
      placeholder={t('chatMore.remarkPlaceholderInput')}
      initialText={person.remark}
      maxLength={MAX_REMARK_LENGTH}
      canBeEmpty
      onSave={(text) => handleSaveRemark(person, text)}
      onClose={onClose}
    />
  );
}
