import CircleCheck from 'lucide-react-native/icons/circle-check'
import {joinMessageAndNote, RsvpStatus} from '@/model/events/eventRecords'
import {useTranslation} from '@/translations/useTranslation'
import {useDelayedIndicator} from '@/ui/buttons/useDelayedIndicator'
import {TestId} from '@/ui/testIds/TestId'
import type {ViewerProps} from './RsvpStatusBanner'
import {useUpdateCheckIn} from './useUpdateCheckIn'
import {ZorviBanner} from './ZorviBanner'

/** Around the start of an event: "I am here". */
export function CheckInBanner({answer, userId}: Pick<ViewerProps, 'answer' | 'userId'>) {
  const {busy, onCheckIn} = useUpdateCheckIn({activeUserAttendance: answer, userId})
  const isSpinning = useDelayedIndicator(busy)
  const {t} = useTranslation()
  const hasDeclined =
    answer?.going === RsvpStatus.INTERESTED || answer?.going === RsvpStatus.NOT_GOING
  return (
    <ZorviBanner
      Icon={CircleCheck}
      displayLinkBelow={hasDeclined}
      key="checkIn"
      link={t('events:checkInNow')}
      loading={isSpinning}
      note={answer?.going ? joinMessageAndNote(answer) : undefined}
      onPress={busy ? undefined : onCheckIn}
      testID={TestId.EventAction_CheckinBanner}
      text={t(hasDeclined ? 'events:toAccessCheckin' : 'events:checkinAvailable')}
    />
  )
}
