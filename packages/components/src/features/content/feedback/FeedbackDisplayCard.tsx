import CalendarDays from 'lucide-react-native/icons/calendar-days'
import Check from 'lucide-react-native/icons/check'
import Users from 'lucide-react-native/icons/users'
import {StyleSheet, View} from 'react-native'
import {useSelector} from 'react-redux'
import {SendMessageButton} from '@/features/members/profile/header/SendMessageButton'
import {AllUserIdToDirectChatIdsSelector} from '@/model/chat/threadsSelectors'
import {THREAD_TYPE_DIRECT} from '@/model/chat/threadTypes'
import type {FeedbackRecord} from '@/model/content/feedback/FeedbackFirebase'
import {useDirectChatLookup} from '@/model/members/profile/useDirectChatLookup'
import {useGroupMembers} from '@/model/members/useGroupMembers'
import {useZorviNavigation} from '@/model/navigation/useZorviNavigation'
import {createDateFormat} from '@/model/time/dateFormats'
import {useTranslation} from '@/translations/useTranslation'
import {NewPalette} from '@/ui/look/palette'
import {StyleConstants} from '@/ui/look/styleConstants'
import {PureAvatar} from '@/ui/people/PureAvatar'
import {useUserProfile} from '@/ui/people/useUserProfile'
import {TestId} from '@/ui/testIds/TestId'
import {ZorviTypography} from '@/ui/text/ZorviTypography'
import {FeedbackRatingSelection} from './FeedbackRatingSelection'

const formatShortDate = createDateFormat({dateStyle: 'short'})

type FeedbackDisplayCardProps = {feedbackSubmission: FeedbackRecord | null; isOwnFeedback: boolean}

/** A member's feedback, shown to the group's admins. */
export function FeedbackDisplayCard(props: FeedbackDisplayCardProps) {
  const {feedbackSubmission, isOwnFeedback} = props
  const navigation = useZorviNavigation()
  const {t} = useTranslation()
  // Former members can only be messaged in an existing direct chat.
  const members = useGroupMembers(feedbackSubmission?.communityId ?? '')
  const chats = useSelector(AllUserIdToDirectChatIdsSelector)
  useDirectChatLookup()
  if (!feedbackSubmission) return null
  const {anonymous = false, createdAt = 0, feedbackId = '', rating = 0} = feedbackSubmission
  const {permissionToReuse, testimonialText = '', type, userId = ''} = feedbackSubmission
  const isReachable = Boolean(members[userId] ?? chats[userId])
  return (
    <View style={styles.card}>
      <Author feedback={feedbackSubmission} />
      <View style={[styles.row, styles.facts]}>
        {rating > 0 && <FeedbackRatingSelection rating={rating} readonly starSize={24} />}
        {createdAt > 0 && (
          <ZorviTypography color={NewPalette.grey[500]} variant="body2-regular">
            • {formatShortDate(createdAt)}
          </ZorviTypography>
        )}
      </View>
      {testimonialText.trim() !== '' && (
        <>
          <ZorviTypography>&quot;{testimonialText.trim()}&quot;</ZorviTypography>
          {permissionToReuse && !anonymous && <SharingPermission type={type} />}
        </>
      )}
      {!anonymous && !isOwnFeedback && isReachable && (
        <SendMessageButton
          label={t('topics:sendDirectMessage')}
          memberId={userId}
          onNavigate={threadId => navigation.goToDirectChats_Chat(threadId, THREAD_TYPE_DIRECT)}
          size="medium"
          testID={`${TestId.Feedback_MessageSubmitter}-${feedbackId}`}
        />
      )}
    </View>
  )
}

function Author({feedback}: {feedback: FeedbackRecord}) {
  const {anonymous = false, submitter, userId = ''} = feedback
  const isComplete = Boolean(submitter?.fullName && submitter.photoUrl)
  const profile = useUserProfile(anonymous ? '' : userId, {enabled: !isComplete})
  const {t} = useTranslation()
  const name = anonymous ? t('shared:anonymous') : profile?.fullName || submitter?.fullName
  const photoUrl = anonymous ? '' : profile?.profilePictureUrl || submitter?.photoUrl
  return (
    <View style={styles.row}>
      <PureAvatar photoUrl={photoUrl} size={40} />
      <View style={styles.names}>
        <ZorviTypography numberOfLines={1} variant="body1-semibold">
          {name}
        </ZorviTypography>
        <Subject feedback={feedback} />
      </View>
    </View>
  )
}

/** Shown if the author allows the organizers to publish the text. */
function SharingPermission({type}: {type: string | undefined}) {
  const {t} = useTranslation()
  return (
    <View style={styles.subject}>
      <Check color={NewPalette.grey[500]} size={16} style={styles.unshrunk} />
      <ZorviTypography
        color={NewPalette.grey[500]}
        style={styles.subjectName}
        variant="body2-regular"
      >
        {t(type === 'event' ? 'giveFeedback:shareOptionEvent' : 'giveFeedback:shareOption')}
      </ZorviTypography>
    </View>
  )
}

function Subject({feedback: {target = {}, type}}: {feedback: FeedbackRecord}) {
  const {communityName, eventName, eventTimestamp = 0} = target
  if (type !== 'event' && type !== 'community') return null
  const Icon = type === 'event' ? CalendarDays : Users
  return (
    <View style={styles.subject}>
      <Icon color={NewPalette.grey[500]} size={16} style={styles.unshrunk} />
      <ZorviTypography
        color={NewPalette.grey[500]}
        numberOfLines={1}
        style={styles.subjectName}
        variant="body2-regular"
      >
        {type === 'event' ? eventName : communityName}
      </ZorviTypography>
      {type === 'event' && eventTimestamp > 0 && (
        <ZorviTypography
          color={NewPalette.grey[500]}
          style={styles.unshrunk}
          variant="body2-regular"
        >
          • {formatShortDate(eventTimestamp)}
        </ZorviTypography>
      )}
    </View>
  )
}

const styles = StyleSheet.create({
  card: {
    borderColor: NewPalette.grey[200],
    borderRadius: StyleConstants.ROUNDNESS,
    borderWidth: 1,
    gap: 12,
    padding: StyleConstants.SPACING,
  },
  facts: {flexWrap: 'wrap'},
  names: {flex: 1, gap: 2},
  row: {alignItems: 'center', flexDirection: 'row', gap: 8},
  subject: {alignItems: 'center', flexDirection: 'row', gap: 4},
  subjectName: {flexShrink: 1},
  unshrunk: {flexShrink: 0},
})
