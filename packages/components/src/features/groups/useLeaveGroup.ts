import CircleX from 'lucide-react-native/icons/circle-x'
import {useRef, useState} from 'react'
import {useSelector} from 'react-redux'
import {AnalyticsEvent} from '@/model/analytics/AnalyticsEvent'
import {useLoggingService} from '@/model/analytics/LoggingContext'
import {selectActiveUserId} from '@/model/auth/authSelectors'
import {FirebaseLeaveCommunity} from '@/model/groups/leaving/FirebaseLeaveCommunity'
import {useAppDispatch} from '@/model/store/useAppDispatch'
import {useTranslation} from '@/translations/useTranslation'
import {useFullScreenToast} from '@/ui/overlays/useFullScreenToast'
import {useIsLastMember} from './useIsLastMember'

type LeaveOptions = {
  communityId: string
  /** Where the person goes on, once they have left. */
  onLeft: () => void
  promptForFeedback?: boolean
}

/** Takes the signed-in person out of a group; they stay where they are until that is done. */
export const useLeaveGroup = ({communityId, onLeft, promptForFeedback = true}: LeaveOptions) => {
  const dispatch = useAppDispatch()
  const logger = useLoggingService()
  const showToast = useFullScreenToast()
  const userId = useSelector(selectActiveUserId)
  const isLastMember = useIsLastMember(communityId)
  const {t} = useTranslation()
  const [isLeaving, setIsLeaving] = useState(false)
  const isAwaited = useRef(true)

  const leave = async () => {
    setIsLeaving(true)
    isAwaited.current = true
    logger.logEvent(AnalyticsEvent.COMMUNITY_LEFT)
    try {
      // Nobody would be there to read it.
      const asksForFeedback = promptForFeedback && !isLastMember
      await dispatch(FirebaseLeaveCommunity(communityId, userId, logger, asksForFeedback))
      if (isAwaited.current) onLeft()
    } catch {
      // The dialog stays, and would hide a card behind it.
      showToast({Icon: CircleX, text: t('shared:genericErrorShort')})
    }
    setIsLeaving(false)
  }
  return {
    isLeaving,
    leave,
    /** For whoever closes the question before the answer is there: they are led nowhere. */
    stopWaiting: () => {
      isAwaited.current = false
    },
  }
}
