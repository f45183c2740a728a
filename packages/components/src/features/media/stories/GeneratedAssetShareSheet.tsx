import {Image, ScrollView, StyleSheet, View} from 'react-native'
import {useSafeAreaInsets} from 'react-native-safe-area-context'
import {AnalyticsEvent} from '@/model/analytics/AnalyticsEvent'
import {useLoggingService} from '@/model/analytics/LoggingContext'
import {useTranslation} from '@/translations/useTranslation'
import {NewPalette} from '@/ui/look/palette'
import {StyleConstants} from '@/ui/look/styleConstants'
import {NativeModal} from '@/ui/overlays/NativeModal'
import {GeneratedAssetActions} from './GeneratedAssetActions'
import {ImagePlaceholder} from './ImagePlaceholder'

type GeneratedAssetShareSheetProps = {
  /** The error message if generating the picture failed. */
  error?: string
  isFetching?: boolean
  /** The screen's name in analytics. */
  logContext: string
  onDismiss: () => void
  placeholderHeight?: number
  placeholderWidth?: number
  title: string
  /** The picture as a data URL, once it is generated. */
  uri?: string
  visible: boolean
}

const type = 'PostEventPhoto'
const {SPACING} = StyleConstants

/** Shows a picture that the back end generates from a photo, to save or share. */
export function GeneratedAssetShareSheet({
  error,
  isFetching = false,
  logContext: context,
  onDismiss,
  placeholderHeight,
  placeholderWidth,
  title,
  uri = '',
  visible,
}: GeneratedAssetShareSheetProps) {
  const {bottom: inset} = useSafeAreaInsets()
  const logger = useLoggingService()
  const {t} = useTranslation()
  // Some photos have no stored size.
  const ratio = (placeholderWidth || 1) / (placeholderHeight || placeholderWidth || 1)
  const hasPlaceholder = isFetching || error !== undefined

  const dismiss = () => {
    logger.logEvent(AnalyticsEvent.Media_GenerateContent_Dismissed, {context, type})
    onDismiss()
  }

  return (
    <NativeModal closeButton onDismiss={dismiss} title={title} closesWithScreen visible={visible}>
      <ScrollView contentContainerStyle={styles.content}>
        <View style={styles.picture}>
          {hasPlaceholder ? (
            <ImagePlaceholder
              label={isFetching ? t('shared:generatingYourPhoto') : error}
              style={[
                styles.placeholder,
                {aspectRatio: ratio},
                ratio < 1 ? styles.portrait : styles.landscape,
              ]}
              variant={isFetching ? 'loading' : 'error'}
            />
          ) : (
            uri !== '' && (
              <Image
                accessibilityLabel={title}
                resizeMode="contain"
                source={{uri}}
                style={styles.generated}
              />
            )
          )}
        </View>
      </ScrollView>
      <GeneratedAssetActions
        properties={{context, type}}
        storiesLabel={t('events:stories')}
        style={[styles.actions, {paddingBottom: Math.max(inset, 1.5 * SPACING)}]}
        uri={hasPlaceholder ? '' : uri}
      />
    </NativeModal>
  )
}

const pictureHeight = 500

const styles = StyleSheet.create({
  actions: {
    borderTopColor: NewPalette.grey[200],
    borderTopWidth: 1,
    paddingHorizontal: SPACING,
    paddingTop: 1.5 * SPACING,
  },
  content: {flexGrow: 1, padding: SPACING},
  generated: {height: pictureHeight, width: '100%'},
  landscape: {width: '100%'},
  picture: {alignItems: 'center', height: pictureHeight, justifyContent: 'center'},
  placeholder: {maxHeight: pictureHeight},
  portrait: {height: pictureHeight, width: 'auto'},
})
