import { useEffect } from 'react';
import { ActivityIndicator, StyleSheet, Text, View } from 'react-native';
import { heardVoices, isUnheard, markVoiceHeard } from '@/chat/media/heardVoices';
import { playVoice, stopVoice, voicePlayback } from '@/chat/media/voicePlayback';
import { useStore } from '@/foundation/flow/store';
import { useTexts } from '@/foundation/i18n/texts';
import { useAppTheme } from '@/foundation/theme/theme';
import { typography } from '@/foundation/theme/tokens';
import { Icon } from '@/foundation/ui/Icon';
import { Tappable } from '@/foundation/ui/Tappable';
import type { TYPES } from '@/platform/im/constants';
import type { ChatMessage } from '@/platform/im/models/messageModels';
import { useBubbleColors } from '@/chat/kinds/bubble/bubbleColors';
import {
  usualActions,
  type ElementProps,
  type MessageAction,
  type MessageKind,
} from '@/chat/kinds/messageKind';
import { voiceSeconds } from '@/chat/kinds/voiceSeconds';

type VoiceType = typeof TYPES.MSG_AUDIO;

const getVoiceMessageAudioUrl = (message: ChatMessage<VoiceType>): string => {
  const { url, localUrl } = message.getMessageContent();
  return (message.flow === 'out' && message.payload.remoteAudioUrl) || url || localUrl;
};

/** Plays it as if the phone were held to the ear. */
export const playVoiceMessageThroughEarpiece = (message: ChatMessage<VoiceType>): void =>
  void playVoice({ messageID: message.ID, uri: getVoiceMessageAudioUrl(message) }, { atEar: true });

function VoiceElement({ message, onLongPress }: ElementProps<VoiceType>) {
  const t = useTexts();
  const { ID, flow } = message;
  const { text, inset } = useBubbleColors(message);
  const playback = useStore(voicePlayback, (playing) =>
    playing?.messageID === ID ? playing : null,
  );
  const seconds = voiceSeconds(message);
  // A voice message stops when it is scrolled away, as its button is out of reach.
  useEffect(() => () => stopVoice(ID), [ID]);

  const isPlaying = playback !== null && !playback.isFetching;
  const played = playback ? Math.min(1, playback.position / (playback.length || seconds)) : 0;
  const togglePlayback = () => {
    if (isPlaying) return stopVoice(ID);
    markVoiceHeard(message);
    void playVoice({ messageID: ID, uri: getVoiceMessageAudioUrl(message) });
  };
  return (
    <Tappable
      aria-label={`${t(isPlaying ? 'message.pause' : 'message.play')} ${t('preview.voice')} ${seconds}"`}
      aria-busy={playback?.isFetching}
      onPress={togglePlayback}
      onLongPress={onLongPress}
      style={[
        styles.voice,
        flow === 'out' && styles.mine,
        { minWidth: Math.max(72, Math.min(180, 52 + 7 * seconds)) },
      ]}
    >
      <View style={styles.icon}>
        {playback?.isFetching ? (
          <ActivityIndicator size="small" color={text} />
        ) : (
          <Icon name={isPlaying ? 'pause' : 'play'} size={20} color={text} />
        )}
      </View>
      <View style={[styles.track, { backgroundColor: inset }]}>
        <View style={[styles.played, { backgroundColor: text, width: `${played * 100}%` }]} />
      </View>
      <Text style={[styles.length, { color: text }]}>{`${seconds}"`}</Text>
      <UnheardMark message={message} />
    </Tappable>
  );
}

/** Beside the bubble, so that nothing moves when it goes. */
function UnheardMark({ message }: { message: ChatMessage }) {
  const t = useTexts();
  const { v9 } = useAppTheme().theme;
  const isShown = useStore(heardVoices, (heard) => isUnheard(message, heard));
  if (!isShown) return null;
  return (
    <View
      role="img"
      aria-label={t('message.notHeard')}
      style={[styles.unheard, { backgroundColor: v9.danger }]}
    />
  );
}

const OWN: readonly MessageAction[] = [...usualActions(), 'audioEarpiece'];
const RECEIVED: readonly MessageAction[] = [...OWN, 'audioToText'];

export const voiceKind: MessageKind<VoiceType> = {
  placement: 'bubble',
  Element: VoiceElement,
  preview: (_message, t) => t('preview.voice'),
  actions: ({ flow }) => (flow === 'out' ? OWN : RECEIVED),
};

const styles = StyleSheet.create({
  // As high as a thumb needs it, without making the bubble higher than a line of text.
  voice: {
    minHeight: 44,
    marginVertical: -11,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 8,
  },
  mine: { flexDirection: 'row-reverse' },
  icon: { width: 20, alignItems: 'center' },
  track: { flex: 1, height: 3, borderRadius: 2, overflow: 'hidden' },
  played: { height: 3 },
  length: { ...typography.body },
  unheard: { position: 'absolute', right: -30, width: 8, height: 8, borderRadius: 4 },
});
