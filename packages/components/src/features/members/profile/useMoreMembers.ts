import {useState} from 'react'
import {AnalyticsEvent} from '@/model/analytics/AnalyticsEvent'
import {useLoggingService} from '@/model/analytics/LoggingContext'

/** The displayed user: the initial one until another member in the bar is pressed. */
export const useMoreMembers = (userId: string, moreMembersList: readonly string[]) => {
  const logger = useLoggingService()
  const [displayed, setDisplayed] = useState({memberId: userId, initialUserId: userId})
  if (displayed.initialUserId !== userId) setDisplayed({memberId: userId, initialUserId: userId})

  const showMember = (memberId: string) => {
    const differenceInOrder = Math.abs(
      moreMembersList.indexOf(displayed.memberId) - moreMembersList.indexOf(memberId),
    )
    logger.logEvent(AnalyticsEvent.UserProfile_CarouselItem_Pressed, {
      context: 'eventAttendance',
      differenceInOrder,
      isAdjacentMember: differenceInOrder === 1,
      memberId,
    })
    setDisplayed({memberId, initialUserId: userId})
  }
  return {memberId: displayed.memberId, showMember}
}
