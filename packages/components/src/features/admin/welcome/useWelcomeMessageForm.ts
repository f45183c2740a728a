import {useQuery, useQueryClient} from '@tanstack/react-query'
import {AnalyticsEvent} from '@/model/analytics/AnalyticsEvent'
import {useLoggingService} from '@/model/analytics/LoggingContext'
import {refusalKey} from '@/model/data/calls/refusals'
import {readWhileConnected} from '@/model/data/database/writeWhileConnected'
import {InvalidateCommunityChecklist} from '@/model/groups/useFetchCommunityChecklist'
import {WelcomeMessageQueryKey} from '@/model/groups/welcome/useWelcomeMessageQuery'
import type {WelcomeMessageRecord} from '@/model/groups/welcome/welcomeMessage'
import {WelcomeMessageFirebase} from '@/model/groups/welcome/WelcomeMessageFirebase'
import {useTranslation} from '@/translations/useTranslation'
import {useRecordForm} from '@/ui/forms/useRecordForm'
import {useShowSnackbar} from '@/ui/overlays/snackbar/useShowSnackbar'

const toForm = (stored: WelcomeMessageRecord | null): Required<WelcomeMessageRecord> => ({
  enabled: stored?.enabled ?? false,
  greeterUserId: stored?.greeterUserId ?? '',
  message: stored?.message ?? '',
})

export const useWelcomeMessageForm = (communityId: string) => {
  const logger = useLoggingService()
  const queryClient = useQueryClient()
  const showSnackbar = useShowSnackbar()
  const {t} = useTranslation()
  const queryKey = ['welcomeMessageAdmin', communityId]
  // Loads on each visit. New members use a cached message, which can be an hour old.
  const {data, isError, isFetching, refetch} = useQuery({
    gcTime: 0,
    networkMode: 'always',
    queryFn: () => readWhileConnected(() => WelcomeMessageFirebase.Fetch(communityId)),
    queryKey,
  })
  const stored = data === undefined ? undefined : toForm(data)

  const form = useRecordForm({
    onSaveError: error => {
      logger.logError(error, 'error updating welcome message', {communityId})
      showSnackbar({text: t(refusalKey(error) ?? 'shared:genericErrorShort'), variant: 'danger'})
      // Another leader may have changed the message.
      void refetch()
    },
    record: stored,
    save: async (changes, {enabled, greeterUserId}, baseValues) => {
      logger.logEvent(AnalyticsEvent.WelcomeMessage_Save, {enabled, greeterUserId})
      await WelcomeMessageFirebase.Update(communityId, changes, baseValues)
      queryClient.setQueryData(queryKey, {...baseValues, ...changes})
      void queryClient.invalidateQueries({queryKey: WelcomeMessageQueryKey(communityId)})
      void InvalidateCommunityChecklist(communityId, queryClient)
    },
  })
  return {...form, hasFailed: isError, isLoading: isFetching, retry: refetch}
}
