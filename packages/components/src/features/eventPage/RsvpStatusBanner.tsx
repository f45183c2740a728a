import Armchair from 'lucide-react-native/icons/armchair'
import CircleCheck from 'lucide-react-native/icons/circle-check'
import CircleX from 'lucide-react-native/icons/circle-x'
import Star from 'lucide-react-native/icons/star'
import Watch from 'lucide-react-native/icons/watch'
import {AnalyticsEvent} from '@/model/analytics/AnalyticsEvent'
import {useLoggingService} from '@/model/analytics/LoggingContext'
import {
  type EventAttendanceRecord,
  type EventRecord,
  joinMessageAndNote,
  RsvpStatus,
} from '@/model/events/eventRecords'
import {registrationTypeName} from '@/model/events/rules/registrationTypeName'
import type {useWaitlistState} from '@/model/events/useWaitlistState'
import {useZorviNavigation} from '@/model/navigation/useZorviNavigation'
import {useTranslation} from '@/translations/useTranslation'
import {useZorviDialogState} from '@/ui/overlays/dialogs/useZorviDialogState'
import {TestId} from '@/ui/testIds/TestId'
import {UpdateRegistrationDialog} from './UpdateRegistrationDialog'
import {ZorviBanner, type ZorviBannerProps} from './ZorviBanner'

/** The user's RSVP and role in the event. */
export type ViewerProps = {
  rsvp?: EventAttendanceRecord
  event: EventRecord
  isHost: boolean
  userId: string
  waitlist: Pick<
    ReturnType<typeof useWaitlistState>,
    'hasWaitlist' | 'isWaitlisted' | 'waitlistPosition'
  >
}

const useRsvpText = ({rsvp, event, waitlist}: ViewerProps) => {
  const {isWaitlisted, waitlistPosition} = waitlist
  const {t} = useTranslation()
  const {going, registrationTypeId = ''} = rsvp ?? {}
  const name = registrationTypeName(event.registrationTypes?.[registrationTypeId]?.name)
  if (isWaitlisted) {
    return {
      Icon: Watch,
      text: name
        ? t('events:rsvpWaitlistedWithRegistrationType', {name})
        : t('events:onWaitlistCount', {count: waitlistPosition}),
    }
  }
  switch (going) {
    case RsvpStatus.GOING:
      return {
        Icon: CircleCheck,
        text: name
          ? t('events:rsvpConfirmedWithRegistrationType', {name})
          : t('events:rsvpYouAreGoing'),
      }
    case RsvpStatus.INTERESTED:
      return {Icon: Star, text: t('events:rsvpYouAreInterested')}
    case RsvpStatus.NOT_GOING:
      return {Icon: CircleX, text: t('events:rsvpYouAreNotGoing')}
    default:
      return null
  }
}

/** Shows the user's RSVP, with a link to change it. */
export function RsvpStatusBanner({hasEnded, ...viewer}: ViewerProps & {hasEnded: boolean}) {
  const {rsvp, event, isHost, userId} = viewer
  const logger = useLoggingService()
  const navigation = useZorviNavigation()
  const status = useRsvpText(viewer)
  const {t} = useTranslation()
  const [isUpdating, update, close] = useZorviDialogState()
  const note = joinMessageAndNote(rsvp)

  const describe = (): ZorviBannerProps | null => {
    if (isHost) {
      return {Icon: Armchair, testID: TestId.EventAction_Hosting, text: t('events:youAreHosting')}
    }
    if (rsvp?.checkedIn) {
      return {
        Icon: CircleCheck,
        link: t('events:viewCheckeIns'),
        note,
        onPress: () => {
          logger.logEvent(AnalyticsEvent.CheckInCountPressed, {context: 'eventActionBanner'})
          navigation.goToUserProfile({contextCommunityId: event.communityId, userId})
        },
        testID: TestId.EventAction_CheckedIn,
        text: t('events:rsvpCheckedIn'),
      }
    }
    if (!status || hasEnded) return null
    return {
      ...status,
      link: t('events:rsvpUpdate'),
      note,
      onPress: update,
      testID: TestId.Event_RsvpText,
    }
  }
  const banner = describe()
  return (
    <>
      {banner && <ZorviBanner {...banner} key={banner.testID} />}
      <UpdateRegistrationDialog onDismiss={close} userId={userId} visible={isUpdating} />
    </>
  )
}
