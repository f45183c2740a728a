import {useQueryClient} from '@tanstack/react-query'
import {StyleSheet, View} from 'react-native'
import {useSelector} from 'react-redux'
import {AnalyticsEvent} from '@/model/analytics/AnalyticsEvent'
import {useLoggingService} from '@/model/analytics/LoggingContext'
import {selectActiveUserId} from '@/model/auth/authSelectors'
import {getAbbreviatedLastActivityString} from '@/model/chat/chatTimes'
import {InvalidateCommunityFeedback} from '@/model/content/feedback/FeedbackFirebase'
import {useMinCodeVersion} from '@/model/device/useMinCodeVersion'
import {useCommunityProfile} from '@/model/groups/profile/useCommunityProfile'
import {groupOfLeadersPage} from '@/model/navigation/links/leadersPages'
import {useOpenRecordLink} from '@/model/navigation/links/useOpenRecordLink'
import type {InboxNotification} from '@/model/notifications/inbox/inboxNotification'
import type {NotificationType} from '@/model/notifications/NotificationType'
import {useReadInboxNotificationMutation} from '@/model/notifications/inbox/useReadInboxNotificationMutation'
import {selectIsZorviAdmin} from '@/model/store/uiSelectors'
import {useClock} from '@/model/time/useClock'
import {useTranslation} from '@/translations/useTranslation'
import {FadingPressable} from '@/ui/buttons/FadingPressable'
import {Squircle} from '@/ui/cards/Squircle'
import {NewPalette} from '@/ui/look/palette'
import {StyleConstants} from '@/ui/look/styleConstants'
import {useShowSnackbar} from '@/ui/overlays/snackbar/useShowSnackbar'
import {Avatar} from '@/ui/people/Avatar'
import {SkeletonSquircle, SkeletonText} from '@/ui/skeletons/skeletons'
import {ZorviHyperlink} from '@/ui/text/ZorviHyperlink'
import {ZorviMarkdown} from '@/ui/text/ZorviMarkdown'
import {ZorviTypography} from '@/ui/text/ZorviTypography'

export type InboxItem = InboxNotification & {notificationId: string}

/** Whether a link opens a leaders-only page of a group that the user doesn't lead (any more). */
const useIsLinkForbidden = (deepLink = '', userId: string) => {
  const group = useCommunityProfile(groupOfLeadersPage(deepLink))
  const isStaff = useSelector(selectIsZorviAdmin)
  return group !== null && !isStaff && !group.leadUserIds?.[userId]
}

export function InboxNotificationItem(props: {inboxNotification: InboxItem; testID?: string}) {
  const {inboxNotification, testID} = props
  const {
    deepLink,
    lastModifiedAt,
    lastReadAt = 0,
    minCodeVersion,
    mode,
    notificationId,
    type,
  } = inboxNotification
  const logger = useLoggingService()
  const queryClient = useQueryClient()
  const needsNewerCode = useMinCodeVersion()
  const timeAgo = useClock(now =>
    lastModifiedAt ? getAbbreviatedLastActivityString(now, lastModifiedAt) : '',
  )
  const openLink = useOpenRecordLink()
  const showSnackbar = useShowSnackbar()
  const {t} = useTranslation()
  const userId = useSelector(selectActiveUserId)
  const isLinkForbidden = useIsLinkForbidden(deepLink, userId)
  const {mutate: markRead} = useReadInboxNotificationMutation({
    onMutate: () => {
      logger.logEvent(AnalyticsEvent.InboxNotification_OpenItem, {mode, notificationId, type})
      // The cached list may be older than the feedback that the item announces.
      if (type === 'Feedback_Submitted') void InvalidateCommunityFeedback(queryClient)
      if (isLinkForbidden) showSnackbar({text: t('shared:notPermitted')})
      else openLink(deepLink, {above: true})
    },
    userId,
  })

  return (
    <FadingPressable
      onPress={() => {
        // Without `force`, so that the item opens at the second press if no update is available.
        if (!needsNewerCode(minCodeVersion)) markRead({notificationId})
      }}
      role="button"
      style={[styles.row, lastReadAt > 0 && styles.read]}
      testID={testID}
    >
      <Picture item={inboxNotification} />
      <View style={styles.texts}>
        <View style={styles.heading}>
          <ZorviTypography numberOfLines={1} style={styles.title} variant="body1-semibold">
            {inboxNotification.title}
          </ZorviTypography>
          <ZorviTypography color={NewPalette.grey[500]} numberOfLines={1} variant="body2-regular">
            {timeAgo}
          </ZorviTypography>
        </View>
        {inboxNotification.body ? <Body text={inboxNotification.body} type={type} /> : null}
      </View>
    </FadingPressable>
  )
}

type BodyProps = {text: string; type?: NotificationType}

/** Messages look as they do in the chat: "5*3*2" isn't Markdown. */
function Body({text, type}: BodyProps) {
  if (type !== 'Chat_NewMessage') return <ZorviMarkdown text={text} />
  return (
    <ZorviHyperlink>
      <ZorviTypography variant="body2-regular">{text}</ZorviTypography>
    </ZorviHyperlink>
  )
}

function Picture({item}: {item: InboxItem}) {
  if (item.userId) return <Avatar size={pictureSize} userId={item.userId} />
  return (
    <Squircle
      imageUri={item.experimentOverrides?.imageUri || item.imageUri}
      label={item.imageAlt}
      size={pictureSize}
    />
  )
}

export function SkeletonInboxNotificationItem() {
  return (
    <View style={styles.row}>
      <SkeletonSquircle size={pictureSize} />
      <View style={styles.texts}>
        <SkeletonText width="50%" />
        <SkeletonText width="80%" />
      </View>
    </View>
  )
}

const pictureSize = 48

const styles = StyleSheet.create({
  heading: {flexDirection: 'row', gap: 8},
  read: {opacity: 0.4},
  row: {flexDirection: 'row', gap: StyleConstants.SPACING, padding: StyleConstants.SPACING},
  texts: {flex: 1, gap: 4},
  title: {flex: 1},
})
