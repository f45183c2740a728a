import {useContext} from 'react'
import {isLoadingOrPaused} from '@/model/data/calls/queryStatus'
import {ActiveEventContext} from '@/model/events/openEvent/ActiveEventContext'
import {eventEnd} from '@/model/events/eventRecords'
import {generalRegistrationOpensAt} from '@/model/events/rules/generalRegistrationOpensAt'
import {useClock} from '@/model/time/useClock'
import {useCommunityStateQuery} from '@/model/groups/useCommunityStateQuery'
import {ZorviLinks} from '@/model/navigation/links/ZorviLinks'
import {useZorviNavigation} from '@/model/navigation/useZorviNavigation'
import {DAY, HOUR, MINUTE} from '@/model/time/durations'
import {useTranslation} from '@/translations/useTranslation'

/** Rounded up, so that nobody comes back too early. */
const roundUpDuration = (time: number) => {
  if (time > DAY) return {count: Math.ceil(time / DAY), key: 'events:waitDays'} as const
  if (time > HOUR) return {count: Math.ceil(time / HOUR), key: 'events:waitHours'} as const
  return {count: Math.ceil(time / MINUTE), key: 'events:waitMinutes'} as const
}

/** Whether the user may register yet. For some events, members with priority access register first. */
export const usePriorityAccessEvent = ({relation}: {relation: 'member' | 'nonMember'}) => {
  const {t} = useTranslation()
  const navigation = useZorviNavigation()
  const [{event}] = useContext(ActiveEventContext)
  const communityId = event?.communityId ?? ''
  const state = useCommunityStateQuery({communityId})
  const enabled = event?.priorityAccess?.enabled ?? false
  const opensAt = generalRegistrationOpensAt(event ?? {})
  const isOpen = useClock(now => now >= opensAt)
  const wait = useClock(now => {
    // The delay may be longer than the time until the event: then it never opens to everybody.
    if (!enabled || now >= opensAt || opensAt >= eventEnd(event ?? {})) return ''
    const {count, key} = roundUpDuration(opensAt - now)
    return t(key, {count})
  })
  const canRsvpNow = !enabled || !!state.data?.roleBenefits?.eventPriorityAccess || isOpen
  return {
    canRsvpNow,
    durationTillCanRsvp: wait,
    /** Whether the user's priority access has loaded. */
    isKnown: !enabled || !isLoadingOrPaused(state),
    onPriorityAccessRequest: () => {
      if (relation === 'member') {
        navigation.goToDeepLink(ZorviLinks.MyAccount_GroupSettings_Membership(communityId))
      } else navigation.goToGroupPage(communityId)
    },
    priorityAccessButtonLabel: canRsvpNow
      ? ''
      : wait
        ? t('events:registrationOpensIn', {duration: wait})
        : t('events:priorityAccessRequired'),
    priorityAccessEnabled: enabled,
  }
}
