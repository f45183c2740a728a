import {useContext} from 'react'
import {isLoadingOrPaused} from '@/model/data/calls/queryStatus'
import {ActiveEventContext} from '@/model/events/openEvent/ActiveEventContext'
import {generalRegistrationOpensAt} from '@/model/events/rules/generalRegistrationOpensAt'
import {useClock} from '@/model/time/useClock'
import {useCommunityStateQuery} from '@/model/groups/useCommunityStateQuery'
import {ZorviLinks} from '@/model/navigation/links/ZorviLinks'
import {useZorviNavigation} from '@/model/navigation/useZorviNavigation'
import {DAY, HOUR, MINUTE} from '@/model/time/durations'
import {useTranslation} from '@/translations/useTranslation'

/** "2 days", "3時間": rounded up, so that nobody comes too early. */
const inWords = (time: number) => {
  if (time > DAY) return {count: Math.ceil(time / DAY), key: 'events:waitDays'} as const
  if (time > HOUR) return {count: Math.ceil(time / HOUR), key: 'events:waitHours'} as const
  return {count: Math.ceil(time / MINUTE), key: 'events:waitMinutes'} as const
}

/** Some events open to certain members first: whether the viewer may register yet. */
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
    if (!enabled || !Number.isFinite(opensAt) || now >= opensAt) return ''
    const {count, key} = inWords(opensAt - now)
    return t(key, {count})
  })
  const canRsvpNow = !enabled || !!state.data?.roleBenefits?.eventPriorityAccess || isOpen
  return {
    canRsvpNow,
    durationTillCanRsvp: wait,
    /** Until then nobody can tell whether the viewer is among those who come first. */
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
