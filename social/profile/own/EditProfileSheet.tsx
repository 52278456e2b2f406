import { useState } from 'react';
import { ScrollView, StyleSheet, Text, TextInput, View } from 'react-native';
import { useStore } from '@/foundation/flow/store';
import { language } from '@/foundation/i18n/language';
import { useTexts } from '@/foundation/i18n/texts';
import { useAuth } from '@/foundation/session/AuthProvider';
import { commonStylesFor } from '@/foundation/theme/commonStyles';
import { useAppTheme } from '@/foundation/theme/theme';
import { Button } from '@/foundation/ui/Button';
import { ListGroup, ListRow } from '@/foundation/ui/ListRow';
import { PillTabs } from '@/foundation/ui/PillTabs';
import { Sheet } from '@/foundation/ui/layers/Sheet';
import { useAction, type Action } from '@/foundation/ui/useAction';
import { RegionCascadePickerModal } from '@/social/regions/RegionCascadePickerModal';
import { localizeRegionTriple } from '@/social/regions/regionTriple';
import { saveProfile, type ProfilePatch } from './ownRecord';

const MAX_SIGNATURE_LENGTH = 160;
const MAX_NAME_LENGTH = 60;

type GenderChoice = 'male' | 'female' | 'hidden';

interface EditProfileSheetProps {
  visible: boolean;
  onClose(): void;
}

export function EditProfileSheet({ visible, onClose }: EditProfileSheetProps) {
  const t = useTexts();
  const saving = useAction(async (profile: ProfilePatch) => {
    await saveProfile(profile);
    onClose();
  }, 'userProfile.profileUpdateFailed');
  return (
    <Sheet
      visible={visible}
      isLocked={saving.isRunning}
      onClose={onClose}
      title={t('userProfile.editProfile')}
    >
      <ProfileForm saving={saving} />
    </Sheet>
  );
}

interface ProfileFormProps {
  saving: Action<[ProfilePatch], void>;
}

function ProfileForm({ saving }: ProfileFormProps) {
  const t = useTexts();
  const locale = useStore(language);
  const user = useAuth().auth?.user;
  const { theme } = useAppTheme();
  const common = commonStylesFor(theme);
  const [name, setName] = useState(user?.name ?? '');
  const [signature, setSignature] = useState(user?.description ?? '');
  const [gender, setGender] = useState<GenderChoice>(
    user?.gender === 'male' || user?.gender === 'female' ? user.gender : 'hidden',
  );
  const [region, setRegion] = useState(user?.region ?? '');
  const [isChoosingRegion, setChoosingRegion] = useState(false);

  const save = () =>
    void saving.run({
      name: name.trim(),
      description: signature.trim(),
      gender: gender === 'hidden' ? null : gender,
      region: region.trim() || null,
    });
  return (
    <>
      <ScrollView
        keyboardShouldPersistTaps="handled"
        showsVerticalScrollIndicator={false}
        contentContainerStyle={styles.form}
      >
        <Text style={common.fieldLabel}>{t('userProfile.nickname')}</Text>
        <TextInput
          editable={!saving.isRunning}
          aria-label={t('userProfile.nickname')}
          placeholder={t('userProfile.editNicknamePlaceholder')}
          placeholderTextColor={theme.v9.textSub}
          maxLength={MAX_NAME_LENGTH}
          value={name}
          onChangeText={setName}
          style={[common.inputField, styles.field]}
        />
        <Text style={common.fieldLabel}>{t('userProfile.gender')}</Text>
        <PillTabs
          tabs={[
            { key: 'male', label: t('userProfile.genderMale') },
            { key: 'female', label: t('userProfile.genderFemale') },
            { key: 'hidden', label: t('userProfile.genderHidden') },
          ]}
          active={gender}
          onChange={setGender}
        />
        <ListGroup style={styles.region}>
          <ListRow
            title={t('userProfile.region')}
            subtitle={localizeRegionTriple(region, locale) ?? t('userProfile.regionPickerHint')}
            chevron
            onPress={() => setChoosingRegion(true)}
          />
        </ListGroup>
        <Text style={common.fieldLabel}>{t('userProfile.signature')}</Text>
        <View style={styles.signature}>
          <TextInput
            multiline
            editable={!saving.isRunning}
            aria-label={t('userProfile.signature')}
            placeholder={t('userProfile.signaturePlaceholder')}
            placeholderTextColor={theme.v9.textSub}
            maxLength={MAX_SIGNATURE_LENGTH}
            value={signature}
            onChangeText={setSignature}
            style={[common.inputArea, styles.tall]}
          />
          <Text style={[common.subText, styles.count]}>
            {t('userProfile.signatureLength', { count: signature.length })}
          </Text>
        </View>
      </ScrollView>
      <Button
        label={t('common.save')}
        disabled={name.trim() === ''}
        loading={saving.isRunning}
        onPress={save}
      />
      <RegionCascadePickerModal
        visible={isChoosingRegion}
        initialRegion={region}
        onClose={() => setChoosingRegion(false)}
        onConfirm={(chosen) => setRegion(chosen ?? '')}
      />
    </>
  );
}

const styles = StyleSheet.create({
  form: { gap: 8 },
  field: { marginBottom: 8 },
  region: { marginVertical: 8 },
  signature: { gap: 4 },
  tall: { height: 96 },
  count: { alignSelf: 'flex-end' },
});
