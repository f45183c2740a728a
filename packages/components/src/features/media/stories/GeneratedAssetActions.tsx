import Download from 'lucide-react-native/icons/download'
import {useRef, useState} from 'react'
import {type HostInstance, type StyleProp, StyleSheet, View, type ViewStyle} from 'react-native'
import {AnalyticsEvent} from '@/model/analytics/AnalyticsEvent'
import type {EventProperties} from '@/model/analytics/eventProperties'
import {useLoggingService} from '@/model/analytics/LoggingContext'
import {MimeTypeForDataUrl} from '@/model/media/mimeTypes'
import {useTranslation} from '@/translations/useTranslation'
import {NewZorviButton} from '@/ui/buttons/NewZorviButton'
import {InstagramIcon} from '@/ui/icons/InstagramIcon'
import {StyleConstants} from '@/ui/look/styleConstants'
import {ViewStyles} from '@/ui/look/viewStyles'
import {useShowSnackbar} from '@/ui/overlays/snackbar/useShowSnackbar'
import {useImageDownloader} from '../download/ImageDownloaderContext'
import {useInstagramShare} from './useInstagramShare'

type GeneratedAssetActionsProps = {
  /** Analytics properties for every action. */
  properties: EventProperties
  storiesLabel: string
  style?: StyleProp<ViewStyle>
  /** The picture as a data URL; empty until it is generated. */
  uri: string
}

/** Buttons to save a generated picture or share it to Instagram Stories. */
export function GeneratedAssetActions({
  properties,
  storiesLabel,
  style,
  uri,
}: GeneratedAssetActionsProps) {
  const downloader = useImageDownloader()
  const logger = useLoggingService()
  const showSnackbar = useShowSnackbar()
  const {onShareInstagramStory} = useInstagramShare()
  const {t} = useTranslation()
  const [isSaving, setIsSaving] = useState(false)
  const anchorRef = useRef<HostInstance>(null)
  const contentType = MimeTypeForDataUrl(uri)

  const save = async () => {
    setIsSaving(true)
    logger.logEvent(AnalyticsEvent.IMAGE_DOWNLOAD, properties)
    const saved = await downloader.download(uri, contentType)
    if (saved) showSnackbar({anchorRef, text: t('shared:photoSaved')})
    else {
      logger.logEvent(AnalyticsEvent.IMAGE_DOWNLOAD_ERROR, properties)
      showSnackbar({
        anchorRef,
        header: t('shared:downloadFailed'),
        text: t('shared:errorCheckInternetConnection'),
        variant: 'danger',
      })
    }
    setIsSaving(false)
  }

  const share = async () => {
    const target = 'instagram-stories'
    logger.logEvent(AnalyticsEvent.Media_GenerateContent_Shared, {...properties, target})
    const options = {skipAddingToMedia: true}
    const file = await downloader.download(uri, contentType, undefined, undefined, options)
    if (!file) return
    try {
      const image = {imageUri: file.localUri, type: 'localUri'} as const
      await onShareInstagramStory('image-vertical', image)
    } catch {
      showSnackbar({anchorRef, text: t('events:storiesNeedPhone')})
    }
    downloader
      .deleteDownload(file.localUri)
      .catch(error => logger.logError(error, 'Failed to cleanup PostEventPhoto'))
  }

  return (
    <View ref={anchorRef} style={[styles.actions, style]}>
      <NewZorviButton
        IconLeft={isSaving ? undefined : Download}
        busy={isSaving}
        disabled={!uri}
        label={t('shared:save')}
        mode="outlined"
        onPress={save}
        size="large"
        style={styles.action}
      />
      <NewZorviButton
        IconLeft={InstagramIcon}
        disabled={!uri}
        label={storiesLabel}
        onPress={share}
        size="large"
        style={styles.action}
      />
    </View>
  )
}

const styles = StyleSheet.create({
  action: {flex: 1},
  actions: {...ViewStyles.Row, gap: StyleConstants.SPACING},
})
