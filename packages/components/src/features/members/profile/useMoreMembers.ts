import {useState} from 'react'
import {AnalyticsEvent} from '@/model/analytics/AnalyticsEvent'
import {useLoggingService} from '@/model/analytics/LoggingContext'

/** Which of several people is shown: the opener's choice until another one is pressed. */
export const useMoreMembers = (userId: string, moreMembersList: readonly string[]) => {
  const logger = useLoggingService()
  const [shown, setShown] = useState({memberId: userId, openedWith: userId})
  if (shown.openedWith !== userId) setShown({memberId: userId, openedWith: userId})

  const showMember = (memberId: string) => {
    const differenceInOrder = Math.abs(
      moreMembersList.indexOf(shown.memberId) - moreMembersList.indexOf(memberId),
    )
    logger.logEvent(AnalyticsEvent.UserProfile_CarouselItem_Pressed, {
      context: 'eventAttendance',
      differenceInOrder,
      isAdjacentMember: differenceInOrder === 1,
      memberId,
    })
    setShown({memberId, openedWith: userId})
  }
  return {memberId: shown.memberId, showMember}
}
