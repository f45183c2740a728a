import {useContext} from 'react'
import {StyleSheet, View} from 'react-native'
import {AnalyticsEvent} from '@/model/analytics/AnalyticsEvent'
import {useLoggingService} from '@/model/analytics/LoggingContext'
import {ChatScreenContext} from '@/model/chat/ChatScreenContext'
import {FadingPressable} from '@/ui/buttons/FadingPressable'
import {ZorviImage} from '@/ui/media/ZorviImage'
import {TestId} from '@/ui/testIds/TestId'
import {useOpenLink} from '@/ui/text/useOpenLink'
import {ZorviTypography} from '@/ui/text/ZorviTypography'
import {BubbleSizes} from '../bubbleSizes'
import type {ChatLinkPreviewRecord} from './linkPreviews'

/** Crops images to a height of at most two thirds of their width. */
const minAspectRatio = 1.5

const previewAspectRatio = ({imageHeight = 0, imageWidth = 0}: ChatLinkPreviewRecord) =>
  imageHeight && imageWidth ? Math.max(imageWidth / imageHeight, minAspectRatio) : minAspectRatio

/** A title alone adds nothing to the link. */
const isWorthShowing = ({description, imageUrl, title}: ChatLinkPreviewRecord) =>
  Boolean(title && (description || imageUrl))

type PreviewProps = {backgroundColor: string; color: string; linkPreview: ChatLinkPreviewRecord}

/** The preview of a message's link, below its bubble. */
export function MessageLinkPreview({backgroundColor, color, linkPreview}: PreviewProps) {
  const logger = useLoggingService()
  const openLink = useOpenLink()
  const {threadId, threadType} = useContext(ChatScreenContext)
  if (!isWorthShowing(linkPreview)) return null
  const {description, imageUrl, title, url = ''} = linkPreview

  const open = () => {
    logger.logEvent(AnalyticsEvent.Chat_LinkPreview_Clicked, {threadId, threadType, url})
    void openLink(url)
  }
  return (
    <FadingPressable
      onPress={open}
      role="link"
      style={[styles.card, {backgroundColor}]}
      testID={TestId.Chat_LinkPreview}
    >
      {!!imageUrl && (
        <ZorviImage
          resizeWidth={2 * BubbleSizes.MESSAGE_MAX_WIDTH}
          style={{aspectRatio: previewAspectRatio(linkPreview), width: '100%'}}
          uri={imageUrl}
        />
      )}
      <View style={styles.texts}>
        <ZorviTypography color={color} numberOfLines={2} variant="caption-medium">
          {title}
        </ZorviTypography>
        {!!description && (
          <ZorviTypography color={color} numberOfLines={5} variant="caption-regular">
            {description}
          </ZorviTypography>
        )}
        <ZorviTypography
          color={color}
          numberOfLines={1}
          style={styles.address}
          variant="caption-regular"
        >
          {url}
        </ZorviTypography>
      </View>
    </FadingPressable>
  )
}

const styles = StyleSheet.create({
  address: {textDecorationLine: 'underline'},
  card: {
    borderRadius: BubbleSizes.MESSAGE_BORDER_RADIUS,
    marginTop: 4,
    maxWidth: '100%',
    overflow: 'hidden',
    width: BubbleSizes.MESSAGE_MAX_WIDTH,
  },
  texts: {gap: 4, padding: BubbleSizes.MESSAGE_PADDING},
})
