import {useQueryClient} from '@tanstack/react-query'
import CircleAlert from 'lucide-react-native/icons/circle-alert'
import Sparkles from 'lucide-react-native/icons/sparkles'
import {AnalyticsEvent} from '@/model/analytics/AnalyticsEvent'
import {useLoggingService} from '@/model/analytics/LoggingContext'
import {ACTION_LEAVE_THREAD} from '@/model/chat/threadsActions'
import {useApiCreateMutation, useApiRemoveMutation} from '@/model/data/calls/apiQueries'
import {invalidateContacts} from '@/model/invites/contacts/invalidateContacts'
import {InvalidateUserProfileDetails} from '@/model/members/profile/userProfileDetails'
import {useAppDispatch} from '@/model/store/useAppDispatch'
import {useTranslation} from '@/translations/useTranslation'
import {useShowSnackbar} from '@/ui/overlays/snackbar/useShowSnackbar'

type BlockChange = {blocked: boolean; memberId: string; name: string}

/** Blocks or unblocks a user. */
export const useBlockChange = ({blocked, memberId, name}: BlockChange) => {
  const {t} = useTranslation()
  const dispatch = useAppDispatch()
  const logger = useLoggingService()
  const queryClient = useQueryClient()
  const showSnackbar = useShowSnackbar()
  const block = useApiCreateMutation<string>({networkMode: 'always'})
  const unblock = useApiRemoveMutation({networkMode: 'always'})
  const request = {type: 'userBlock', userId: memberId} as const

  return async () => {
    const event = blocked ? AnalyticsEvent.Block_Removed : AnalyticsEvent.Block_User
    logger.logEvent(event, {blockedUserId: memberId})
    try {
      if (blocked) await unblock.mutateAsync(request)
      else {
        const threadId = await block.mutateAsync(request)
        if (threadId) dispatch(ACTION_LEAVE_THREAD({threadId}))
      }
      const text = blocked ? 'userProfile:unblockUserSnackbar' : 'userProfile:blockUserSnackbar'
      showSnackbar({Icon: Sparkles, text: t(text, {name})})
      InvalidateUserProfileDetails(queryClient, memberId)
      void invalidateContacts(queryClient)
    } catch (error) {
      logger.logError(error, 'cannot (un)block user', {blocked, memberId})
      showSnackbar({
        Icon: CircleAlert,
        text: t('shared:tryAgainOrContactSupport'),
        variant: 'danger',
      })
    }
  }
}
