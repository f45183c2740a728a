import {useIsFocused} from '@react-navigation/native'
import {useState} from 'react'
import {addDays} from '@/model/time/dates'
import {InfiniteEventCardList} from './groupEvents/InfiniteEventCardList'
import {CheckInMilestoneAnnouncementDialog} from './milestones/CheckInMilestoneAnnouncementDialog'

/** When milestone cards were launched. They are announced for 30 days. */
const launchedAt = 1710363697002

/** The group's events tab. */
export function EventSummaryScreen() {
  const isFocused = useIsFocused()
  const [isAnnouncementPeriod] = useState(() => Date.now() < addDays(launchedAt, 30))
  return (
    <>
      <InfiniteEventCardList focused={isFocused} />
      {isAnnouncementPeriod && isFocused && <CheckInMilestoneAnnouncementDialog />}
    </>
  )
}
