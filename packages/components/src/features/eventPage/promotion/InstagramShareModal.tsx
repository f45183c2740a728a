import Download from 'lucide-react-native/icons/download'
import RectangleVertical from 'lucide-react-native/icons/rectangle-vertical'
import Square from 'lucide-react-native/icons/square'
import Video from 'lucide-react-native/icons/video'
import {useEffect, useEffectEvent, useState} from 'react'
import {Platform, StyleSheet, View} from 'react-native'
import {useInstagramShare} from '@/features/media/stories/useInstagramShare'
import {VideoPlayer} from '@/features/media/video/VideoPlayer'
import {AnalyticsEvent} from '@/model/analytics/AnalyticsEvent'
import {useLoggingService} from '@/model/analytics/LoggingContext'
import type {MediaRecord} from '@/model/media/mediaRecords'
import {MediaUtils} from '@/model/media/MediaUtils'
import {useTranslation} from '@/translations/useTranslation'
import {CloseButton} from '@/ui/buttons/CloseButton'
import {NewZorviButton} from '@/ui/buttons/NewZorviButton'
import {ChoicePressable} from '@/ui/choices/ChoicePressable'
import {InstagramIcon} from '@/ui/icons/InstagramIcon'
import {NewPalette} from '@/ui/look/palette'
import {StyleConstants} from '@/ui/look/styleConstants'
import {ZorviImage} from '@/ui/media/ZorviImage'
import {useIfStillOpen} from '@/ui/overlays/layers/sendingOverlay'
import {ZorviContextualMenu} from '@/ui/overlays/menus/ZorviContextualMenu'
import {useShowSnackbar} from '@/ui/overlays/snackbar/useShowSnackbar'
import {ZorviTypography} from '@/ui/text/ZorviTypography'

type InstagramShareModalProps = {
  context: string
  /** Thumbnail shown until the video plays. */
  coverUrl?: string
  imageMedia?: MediaRecord
  onDismiss: () => void
  title: string
  verticalImageMedia?: MediaRecord
  videoMedia?: MediaRecord
  visible: boolean
}

type Mode = 'image-square' | 'image-vertical' | 'video'

const kinds = {
  'image-square': {
    Icon: Square,
    label: 'socialMedia:square',
    message: 'socialMedia:squareMessage',
  },
  'image-vertical': {
    Icon: RectangleVertical,
    label: 'socialMedia:vertical',
    message: 'socialMedia:verticalMessage',
  },
  video: {Icon: Video, label: 'socialMedia:video', message: 'socialMedia:videoMessage'},
} as const

const listMedia = (props: InstagramShareModalProps) => {
  const media: [Mode, MediaRecord | undefined][] = [
    ['image-vertical', props.verticalImageMedia],
    ['image-square', props.imageMedia],
    ['video', props.videoMedia],
  ]
  return media.flatMap(([mode, record]) => (record ? [{mode, record}] : []))
}

/** Saves the event's promotion media, or shares them to Instagram stories. */
export function InstagramShareModal(props: InstagramShareModalProps) {
  const {onDismiss, visible} = props
  return listMedia(props).length > 0 ? (
    <ZorviContextualMenu onDismiss={onDismiss} visible={visible}>
      {visible && <ShareSheet {...props} />}
    </ZorviContextualMenu>
  ) : null
}

function ShareSheet(props: InstagramShareModalProps) {
  const {context, coverUrl, onDismiss, title} = props
  const closeIfOpen = useIfStillOpen(onDismiss)
  const logger = useLoggingService()
  const showSnackbar = useShowSnackbar()
  const {onDownload, onPrefetchMedia, onShareInstagramStory} = useInstagramShare()
  const {t} = useTranslation()
  const media = listMedia(props)
  const [mode, setMode] = useState(media[0]?.mode ?? 'image-square')
  const [busyWith, setBusyWith] = useState<'' | 'saving' | 'sharing'>('')
  const current = media.find(entry => entry.mode === mode)?.record

  const logShareStart = useEffectEvent(() =>
    logger.logEvent(AnalyticsEvent.Instagram_ShareStarted, {context, mediaMode: mode}),
  )
  useEffect(() => logShareStart(), [mode])
  const prefetch = useEffectEvent(() => {
    for (const entry of media) onPrefetchMedia(entry.mode, entry.record)
  })
  useEffect(() => prefetch(), [])

  const run = async (task: 'saving' | 'sharing', work: () => Promise<void>) => {
    setBusyWith(task)
    try {
      await work()
      closeIfOpen()
    } catch (error) {
      const message = task === 'saving' ? 'download error' : 'share to instagram failed'
      logger.logError(error, message, {context, mediaMode: mode})
      showSnackbar({text: t('shared:genericErrorShort'), variant: 'danger'})
    }
    setBusyWith('')
  }
  if (!current) return null
  const url = MediaUtils.GetUrl(current)
  return (
    <View>
      <View style={styles.header}>
        <ZorviTypography role="heading" style={styles.title} variant="title1-bold">
          {title}
        </ZorviTypography>
        <CloseButton backgroundColor="none" onPress={onDismiss} style={styles.close} />
      </View>
      <View style={styles.preview}>
        {mode === 'video' ? (
          <VideoPlayer
            context="instagramShareModal"
            thumbnailUrl={coverUrl}
            videoStyle={styles.whole}
            videoUrl={url}
          />
        ) : (
          <ZorviImage style={mode === 'image-square' ? styles.whole : styles.vertical} uri={url} />
        )}
      </View>
      <ZorviTypography align="center" style={styles.message} variant="body2-regular">
        {t(kinds[mode].message)}
      </ZorviTypography>
      {media.length > 1 && (
        <View role="radiogroup" style={styles.modes}>
          {media.map(entry => (
            <ModeChoice
              isChosen={entry.mode === mode}
              key={entry.mode}
              mode={entry.mode}
              onPress={() => setMode(entry.mode)}
            />
          ))}
        </View>
      )}
      <View style={styles.buttons}>
        <NewZorviButton
          IconLeft={Download}
          busy={busyWith === 'saving'}
          disabled={busyWith !== ''}
          label={t('shared:save')}
          mode="outlined"
          onPress={() => {
            logger.logEvent(AnalyticsEvent.Instagram_Download, {context, mediaMode: mode})
            void run('saving', () => onDownload(mode))
          }}
          size="medium"
          style={styles.button}
        />
        {Platform.OS !== 'web' && (
          <NewZorviButton
            IconLeft={InstagramIcon}
            busy={busyWith === 'sharing'}
            disabled={busyWith !== ''}
            label={t('events:stories')}
            onPress={() => {
              logger.logEvent(AnalyticsEvent.Instagram_ShareProceed, {context, mediaMode: mode})
              void run('sharing', () => onShareInstagramStory(mode, current))
            }}
            size="medium"
            style={styles.button}
          />
        )}
      </View>
    </View>
  )
}

type ModeChoiceProps = {isChosen: boolean; mode: Mode; onPress: () => void}

function ModeChoice({isChosen, mode, onPress}: ModeChoiceProps) {
  const {t} = useTranslation()
  const {Icon, label} = kinds[mode]
  const color = isChosen ? NewPalette.fg : NewPalette.grey[500]
  return (
    <ChoicePressable
      hitSlop={12}
      isChosen={isChosen}
      onPress={onPress}
      role="radio"
      style={styles.mode}
    >
      <Icon color={color} size={24} />
      <ZorviTypography color={color} variant="body2-medium">
        {t(label)}
      </ZorviTypography>
    </ChoicePressable>
  )
}

const line = {borderColor: NewPalette.grey[200]}

const styles = StyleSheet.create({
  button: {flex: 1},
  buttons: {
    ...line,
    borderTopWidth: 1,
    flexDirection: 'row',
    gap: StyleConstants.SPACING,
    padding: StyleConstants.SPACING,
  },
  // Compensates for the button's own padding.
  close: {marginRight: -StyleConstants.SPACING / 2},
  header: {
    ...line,
    alignItems: 'center',
    borderBottomWidth: 1,
    flexDirection: 'row',
    minHeight: 72,
    paddingHorizontal: StyleConstants.SPACING,
    paddingVertical: 12,
  },
  message: {padding: StyleConstants.SPACING},
  mode: {alignItems: 'center', gap: 4},
  modes: {
    ...line,
    alignItems: 'center',
    borderTopWidth: 1,
    flexDirection: 'row',
    gap: 32,
    height: 88,
    justifyContent: 'center',
  },
  preview: {alignItems: 'center', aspectRatio: 1, justifyContent: 'flex-end', width: '100%'},
  title: {flex: 1},
  vertical: {aspectRatio: 9 / 16, flex: 1, marginTop: 32},
  whole: {height: '100%', width: '100%'},
})
