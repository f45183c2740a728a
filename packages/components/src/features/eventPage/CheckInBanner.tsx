import CircleCheck from 'lucide-react-native/icons/circle-check'
import {joinMessageAndNote, RsvpStatus} from '@/model/events/eventRecords'
import {useTranslation} from '@/translations/useTranslation'
import {useDelayedIndicator} from '@/ui/buttons/useDelayedIndicator'
import {TestId} from '@/ui/testIds/TestId'
import type {ViewerProps} from './RsvpStatusBanner'
import {useUpdateCheckIn} from './useUpdateCheckIn'
import {ZorviBanner} from './ZorviBanner'

/** Offers check-in around the event's start. */
export function CheckInBanner({rsvp, userId}: Pick<ViewerProps, 'rsvp' | 'userId'>) {
  const {busy, onCheckIn} = useUpdateCheckIn({activeUserAttendance: rsvp, userId})
  const isSpinning = useDelayedIndicator(busy)
  const {t} = useTranslation()
  const hasDeclined = rsvp?.going === RsvpStatus.INTERESTED || rsvp?.going === RsvpStatus.NOT_GOING
  return (
    <ZorviBanner
      Icon={CircleCheck}
      displayLinkBelow={hasDeclined}
      key="checkIn"
      link={t('events:checkInNow')}
      loading={isSpinning}
      note={rsvp?.going ? joinMessageAndNote(rsvp) : undefined}
      onPress={busy ? undefined : onCheckIn}
      testID={TestId.EventAction_CheckinBanner}
      text={t(hasDeclined ? 'events:toAccessCheckin' : 'events:checkinAvailable')}
    />
  )
}
