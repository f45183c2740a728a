import Check from 'lucide-react-native/icons/check'
import {useContext} from 'react'
import {RsvpStatus} from '@/model/events/eventRecords'
import {ActiveEventContext} from '@/model/events/openEvent/ActiveEventContext'
import {checkInLead} from '@/model/events/openEvent/eventActionState'
import {useEventViewer} from '@/model/events/openEvent/useEventViewer'
import {useWaitlistState} from '@/model/events/useWaitlistState'
import {useClock} from '@/model/time/useClock'
import {useTranslation} from '@/translations/useTranslation'
import {useHasSeenState} from '@/ui/buttons/useHasSeenState'
import {ZorviIconButton} from '@/ui/buttons/ZorviIconButton'
import {useIsConnected} from '@/ui/layout/notes/useIsConnected'
import {NewPalette} from '@/ui/look/palette'
import {useShowSnackbar} from '@/ui/overlays/snackbar/useShowSnackbar'
import {usePriorityAccessEvent} from './usePriorityAccessEvent'
import {useUpdateCheckIn} from './useUpdateCheckIn'

/** Checks the user in. Opens half an hour before the start. */
export function CheckinButton({testID}: {testID?: string}) {
  const showSnackbar = useShowSnackbar()
  const {t} = useTranslation()
  const [{event}] = useContext(ActiveEventContext)
  const {rsvp, isRsvpKnown, userId} = useEventViewer()
  const {canRsvpNow} = usePriorityAccessEvent({relation: 'member'})
  const {isWaitlisted, waitlistPosition} = useWaitlistState({event, userId})
  const {busy, onCheckIn} = useUpdateCheckIn({activeUserAttendance: rsvp, userId})
  const isConnected = useIsConnected()
  const isSeen = useHasSeenState(!!rsvp?.checkedIn)
  const opensAt = (event?.timestamp ?? 0) - checkInLead
  const isOpen = useClock(now => now >= opensAt)
  const explainRefusal = () => {
    if (!isOpen) return t('events:checkInOpensLater')
    if (!canRsvpNow && rsvp?.going !== RsvpStatus.GOING) return t('events:priorityAccessRequired')
    // Only hosts let in people on the waitlist.
    return isWaitlisted ? t('events:onWaitlistCount', {count: waitlistPosition}) : ''
  }
  const refusalText = explainRefusal()
  return (
    <ZorviIconButton
      Icon={Check}
      backgroundColor={rsvp?.checkedIn ? NewPalette.primary.lightest : undefined}
      busy={busy || (isConnected && !isRsvpKnown)}
      label={t(rsvp?.checkedIn ? 'eventAttendances:checkedIn' : 'eventAttendances:checkIn')}
      labelColor={refusalText ? NewPalette.grey[500] : NewPalette.fg}
      onPress={() => {
        if (refusalText) showSnackbar({text: refusalText})
        else if (isSeen()) onCheckIn()
      }}
      testID={testID}
    />
  )
}
