import {LinearGradient} from 'expo-linear-gradient'
import {createElement, use} from 'react'
import {Pressable, StyleSheet, View} from 'react-native'
import {AnalyticsEvent} from '@/model/analytics/AnalyticsEvent'
import {useLoggingService} from '@/model/analytics/LoggingContext'
import {CommunityContext} from '@/model/groups/CommunityContext'
import type {GroupFeedItem} from '@/model/groups/useGroupFeedQuery'
import {useOpenRecordLink} from '@/model/navigation/links/useOpenRecordLink'
import {useZorviNavigation} from '@/model/navigation/useZorviNavigation'
import {usePressGuard} from '@/ui/buttons/usePressGuard'
import {useNamedIcon} from '@/ui/icons/useNamedIcon'
import {NewPalette} from '@/ui/look/palette'
import {StyleConstants} from '@/ui/look/styleConstants'
import {ZorviImage} from '@/ui/media/ZorviImage'
import {SkeletonSquircle, SkeletonText} from '@/ui/skeletons/skeletons'
import {FeedMarkdown} from './FeedMarkdown'

/** Opens the profiles that an item refers to, or its link. */
const useItemAction = ({action, id, type}: GroupFeedItem) => {
  const {communityId} = use(CommunityContext)
  const logger = useLoggingService()
  const navigation = useZorviNavigation()
  const openLink = useOpenRecordLink()
  const guard = usePressGuard()

  const open = () => {
    logger.logEvent(AnalyticsEvent.GroupFeed_ItemPressed, {id, type})
    const {label, userIds = []} = action?.profileViewer ?? {}
    if (!userIds.length) return openLink(action?.link, {above: true})
    navigation.goToUserProfile({
      contextCommunityId: communityId,
      moreMembersBucketName: `groupFeed-${type}`,
      moreMembersList: userIds,
      moreMembersTitle: label,
      userId: userIds[0],
    })
  }
  return () => guard(open)
}

export function MarkdownItem({item}: {item: GroupFeedItem}) {
  const {action, markdown, smallVisual} = item
  const open = useItemAction(item)
  const content = (
    <>
      <ItemVisual visual={smallVisual} />
      <View style={styles.text}>
        {markdown ? (
          // In a pressable row, pressing a link presses the row.
          <FeedMarkdown markdown={markdown} onLinkPress={action ? undefined : open} />
        ) : null}
      </View>
    </>
  )
  return action ? (
    <Pressable
      onPress={open}
      role="button"
      style={({pressed}) => [styles.row, pressed && styles.pressed]}
    >
      {content}
    </Pressable>
  ) : (
    <View style={styles.row}>{content}</View>
  )
}

export function SkeletonItem() {
  return (
    <View style={styles.row}>
      <SkeletonSquircle size={48} />
      <SkeletonText width="60%" />
    </View>
  )
}

function ItemVisual({visual = {}}: {visual: GroupFeedItem['smallVisual']}) {
  const {iconName, media, style} = visual
  const icon = useNamedIcon(media?.url ? '' : iconName)
  if (media?.url) {
    const {borderRadius = StyleConstants.ROUNDNESS, height = 48, width = 48} = style ?? {}
    return (
      <ZorviImage
        resizeHeight={96}
        resizeWidth={96}
        style={{borderRadius, height, width}}
        uri={media.url}
      />
    )
  }
  if (icon === null) return null
  return (
    <LinearGradient
      colors={[NewPalette.secondary.base, NewPalette.primary.base]}
      end={{x: 1, y: 1}}
      start={{x: 0, y: 0}}
      style={styles.tile}
    >
      {icon && createElement(icon, {color: NewPalette.white, size: 24})}
    </LinearGradient>
  )
}

const styles = StyleSheet.create({
  pressed: {opacity: 0.5},
  row: {
    alignItems: 'center',
    flexDirection: 'row',
    gap: StyleConstants.SPACING,
    padding: StyleConstants.SPACING,
  },
  text: {flex: 1},
  tile: {
    alignItems: 'center',
    borderRadius: StyleConstants.ROUNDNESS,
    height: 48,
    justifyContent: 'center',
    width: 48,
  },
})
