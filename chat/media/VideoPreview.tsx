import { useEffect, useReducer, useRef } from 'react';
import { ActivityIndicator, Pressable, StyleSheet, Text, View } from 'react-native';
import { useTexts } from '@/foundation/i18n/texts';
import { typography } from '@/foundation/theme/tokens';
import { Icon } from '@/foundation/ui/Icon';
import { useAppSafeAreaInsets } from '@/foundation/ui/page/safeArea';
import { Tappable } from '@/foundation/ui/Tappable';
import { useAction } from '@/foundation/ui/useAction';
import { VideoSurface } from '@/platform/media/VideoSurface';
import type { VideoHandle } from '@/platform/media/VideoSurface.types';
import { ChatPicture } from './ChatPicture';
import { findStill } from './filmStills';
import { mediaColors } from './mediaColors';
import type { VideoSource } from './mediaPreview';
import { downloadAndCacheChatMedia, removeCachedChatMedia } from './chatMediaCache';
import { PreviewTop } from './PreviewTop';
import { saveVideo } from './saveMedia';
import { SeekBar } from './SeekBar';
import { hidesControls, isAtEnd, nextVideo, openingVideo } from './videoState';

const CONTROLS_MS = 3000;

/** A film over the whole screen, fetched once and played from the copy on this device. */
export function VideoPreview({ video, onClose }: { video: VideoSource; onClose(): void }) {
  const t = useTexts();
  const { bottom } = useAppSafeAreaInsets();
  const surface = useRef<VideoHandle>(null);
  const [state, dispatch] = useReducer(nextVideo, openingVideo);
  const { messageID, url, poster } = video;

  useEffect(() => {
    let isOpen = true;
    const request = { sourceUri: url, kind: 'video', messageId: messageID } as const;
    void downloadAndCacheChatMedia(request).then((copy) => {
      if (isOpen) dispatch({ type: 'found', uri: copy ?? url });
      if (copy && !poster) void findStill({ messageID, url });
    });
    return () => {
      isOpen = false;
    };
  }, [url, messageID, poster]);

  const isHiding = hidesControls(state);
  useEffect(() => {
    if (!isHiding) return;
    const timer = setTimeout(() => dispatch({ type: 'rest' }), CONTROLS_MS);
    return () => clearTimeout(timer);
  }, [isHiding, state.touches]);

  const toggle = () => {
    if (state.isPaused && isAtEnd(state)) surface.current?.seek(0);
    dispatch({ type: 'toggle' });
  };
  const seek = (position: number) => {
    surface.current?.seek(position);
    dispatch({ type: 'seek', position });
  };
  const onError = () => {
    if (state.uri !== url) {
      void removeCachedChatMedia({ sourceUri: url, kind: 'video', messageId: messageID });
    }
    dispatch({ type: 'failed', remote: url });
  };
  const saving = useAction(() => saveVideo(video), 'chatVideo.saveFailedRetry');

  const { phase, uri, isPaused, areControlsShown } = state;
  return (
    <View style={styles.ground}>
      {phase === 'resolving' && <ChatPicture source={poster} style={styles.fill} />}
      {uri !== '' && phase !== 'unplayable' && (
        <VideoSurface
          key={uri}
          ref={surface}
          uri={uri}
          isPaused={isPaused}
          onProgress={(progress) => dispatch({ type: 'progress', progress })}
          onBuffering={(isBuffering) => dispatch({ type: 'buffering', isBuffering })}
          onEnd={() => dispatch({ type: 'end' })}
          onError={onError}
        />
      )}
      {phase === 'unplayable' ? (
        <View style={[styles.fill, styles.middle]}>
          <Icon name="alert-circle-outline" size={36} color={mediaColors.text} />
          <Text style={styles.text}>{t('chatVideo.unplayable')}</Text>
          <Tappable onPress={onClose} style={styles.leave}>
            <Text style={styles.text}>{t('chatVideo.close')}</Text>
          </Tappable>
        </View>
      ) : (
        <Pressable
          aria-label={t('preview.video')}
          style={[styles.fill, styles.middle]}
          onPress={() => dispatch({ type: 'tap' })}
        >
          {phase !== 'ready' && <ActivityIndicator size="large" color={mediaColors.text} />}
        </Pressable>
      )}
      {(areControlsShown || phase === 'unplayable') && (
        <PreviewTop
          saveLabel={t('message.saveVideo')}
          isSaving={saving.isRunning}
          onSave={() => void saving.run()}
          onClose={onClose}
        />
      )}
      {areControlsShown && phase !== 'unplayable' && (
        <View style={[styles.controls, { bottom: bottom + 24 }]}>
          <Tappable
            aria-label={t(isPaused ? 'message.play' : 'message.pause')}
            onPress={toggle}
            style={styles.toggle}
          >
            <Icon name={isPaused ? 'play' : 'pause'} color={mediaColors.text} />
          </Tappable>
          <SeekBar state={state} onSeek={seek} />
        </View>
      )}
    </View>
  );
}

const styles = StyleSheet.create({
  ground: { flex: 1, backgroundColor: mediaColors.ground },
  fill: { ...StyleSheet.absoluteFill },
  middle: { alignItems: 'center', justifyContent: 'center', gap: 12 },
  text: { color: mediaColors.text, ...typography.body },
  leave: { minHeight: 44, paddingHorizontal: 20, justifyContent: 'center' },
  controls: {
    position: 'absolute',
    left: 16,
    right: 16,
    flexDirection: 'row',
    alignItems: 'center',
    paddingRight: 14,
    borderRadius: 22,
    backgroundColor: mediaColors.shade,
  },
  toggle: { width: 44, height: 44, alignItems: 'center', justifyContent: 'center' },
});
