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
  /** Called after the user has left, to open another screen. */
  onLeft: () => void
  promptForFeedback?: boolean
}

/** Removes the signed-in user from a group. The screen stays open until that has succeeded. */
export const useLeaveGroup = ({communityId, onLeft, promptForFeedback = true}: LeaveOptions) => {
  const dispatch = useAppDispatch()
  const logger = useLoggingService()
  const showToast = useFullScreenToast()
  const userId = useSelector(selectActiveUserId)
  const isLastMember = useIsLastMember(communityId)
  const {t} = useTranslation()
  const [isLeaving, setIsLeaving] = useState(false)
  const shouldNavigate = useRef(true)

  const leave = async () => {
    setIsLeaving(true)
    shouldNavigate.current = true
    logger.logEvent(AnalyticsEvent.COMMUNITY_LEFT)
    try {
      // The last member isn't asked for feedback, because nobody is left to read it.
      const asksForFeedback = promptForFeedback && !isLastMember
      await dispatch(FirebaseLeaveCommunity(communityId, userId, logger, asksForFeedback))
      if (shouldNavigate.current) onLeft()
    } catch {
      // The dialog stays open and would cover a snackbar.
      showToast({Icon: CircleX, text: t('shared:genericErrorShort')})
    }
    setIsLeaving(false)
  }
  return {
    isLeaving,
    leave,
    /** Skips `onLeft`, for users who close the dialog before the request has finished. */
    cancelNavigation: () => {
      shouldNavigate.current = false
    },
  }
}
