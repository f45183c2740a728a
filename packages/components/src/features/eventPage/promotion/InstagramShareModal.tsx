import Download from 'lucide-react-native/icons/download'
import {useEffect, useEffectEvent, useState} from 'react'
import {Platform, StyleSheet, View} from 'react-native'
import {useInstagramShare} from '@/features/media/stories/useInstagramShare'
import {VideoPlayer} from '@/features/media/video/VideoPlayer'
import {AnalyticsEvent} from '@/model/analytics/AnalyticsEvent'
import {useLoggingService} from '@/model/analytics/LoggingContext'
import type {MediaRecord} from '@/model/media/mediaRecords'
import {MediaUtils} from '@/model/media/MediaUtils'
import {useTranslation} from '@/translations/useTranslation'
import {NewZorviButton} from '@/ui/buttons/NewZorviButton'
import {SwitchSelector} from '@/ui/choices/SwitchSelector'
import {InstagramIcon} from '@/ui/icons/InstagramIcon'
import {StyleConstants} from '@/ui/look/styleConstants'
import {ZorviImage} from '@/ui/media/ZorviImage'
import {ZorviContextualMenu} from '@/ui/overlays/menus/ZorviContextualMenu'
import {useShowSnackbar} from '@/ui/overlays/snackbar/useShowSnackbar'
import {ZorviTypography} from '@/ui/text/ZorviTypography'

type InstagramShareModalProps = {
  context: string
  imageMedia?: MediaRecord
  onDismiss: () => void
  title: string
  verticalImageMedia?: MediaRecord
  videoMedia?: MediaRecord
  visible: boolean
}

type Mode = 'image-square' | 'image-vertical' | 'video'

const listMedia = (props: InstagramShareModalProps) => {
  const media: [Mode, MediaRecord | undefined][] = [
    ['image-vertical', props.verticalImageMedia],
    ['image-square', props.imageMedia],
    ['video', props.videoMedia],
  ]
  return media.flatMap(([mode, record]) => (record ? [{mode, record}] : []))
}

/** Hands ready-made pictures and videos to the photo library or to stories. */
export function InstagramShareModal(props: InstagramShareModalProps) {
  const {onDismiss, visible} = props
  return listMedia(props).length > 0 ? (
    <ZorviContextualMenu onDismiss={onDismiss} visible={visible}>
      {visible && <ShareSheet {...props} />}
    </ZorviContextualMenu>
  ) : null
}

function ShareSheet(props: InstagramShareModalProps) {
  const {context, onDismiss, title} = props
  const logger = useLoggingService()
  const showSnackbar = useShowSnackbar()
  const {onDownload, onPrefetchMedia, onShareInstagramStory} = useInstagramShare()
  const {t} = useTranslation()
  const media = listMedia(props)
  const [mode, setMode] = useState(media[0]?.mode ?? 'image-square')
  const [busyWith, setBusyWith] = useState<'' | 'saving' | 'sharing'>('')
  const current = media.find(entry => entry.mode === mode)?.record

  const noteStart = useEffectEvent(() =>
    logger.logEvent(AnalyticsEvent.Instagram_ShareStarted, {context, mediaMode: mode}),
  )
  useEffect(() => noteStart(), [mode])
  const prefetch = useEffectEvent(() => {
    for (const entry of media) onPrefetchMedia(entry.mode, entry.record)
  })
  useEffect(() => prefetch(), [])

  const run = async (task: 'saving' | 'sharing', work: () => Promise<void>) => {
    setBusyWith(task)
    try {
      await work()
      onDismiss()
    } catch (error) {
      const message = task === 'saving' ? 'download error' : 'share to instagram failed'
      logger.logError(error, message, {context, mediaMode: mode})
      showSnackbar({text: t('shared:genericErrorShort'), variant: 'danger'})
    }
    setBusyWith('')
  }
  if (!current) return null
  const texts = {
    'image-square': [t('socialMedia:square'), t('socialMedia:squareMessage')],
    'image-vertical': [t('socialMedia:vertical'), t('socialMedia:verticalMessage')],
    video: [t('socialMedia:video'), t('socialMedia:videoMessage')],
  }
  const url = MediaUtils.GetUrl(current)
  return (
    <View style={styles.sheet}>
      <ZorviTypography role="heading" variant="title1-bold">
        {title}
      </ZorviTypography>
      <View style={styles.preview}>
        {mode === 'video' ? (
          <VideoPlayer context="instagramShareModal" videoStyle={styles.media} videoUrl={url} />
        ) : (
          <ZorviImage
            aspectRatio={mode === 'image-square' ? 1 : 9 / 16}
            style={styles.media}
            uri={url}
          />
        )}
      </View>
      <ZorviTypography align="center" variant="body2-regular">
        {texts[mode][1]}
      </ZorviTypography>
      {media.length > 1 && (
        <SwitchSelector
          onChange={setMode}
          options={media.map(entry => ({label: texts[entry.mode][0] ?? '', value: entry.mode}))}
          value={mode}
        />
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
          />
        )}
      </View>
    </View>
  )
}

const styles = StyleSheet.create({
  buttons: {flexDirection: 'row', gap: 12, justifyContent: 'center'},
  media: {height: 320},
  preview: {alignItems: 'center'},
  sheet: {gap: StyleConstants.SPACING, padding: StyleConstants.SPACING},
})
