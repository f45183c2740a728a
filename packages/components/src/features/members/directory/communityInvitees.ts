import {useMutation, useQuery, useQueryClient} from '@tanstack/react-query'
import CircleAlert from 'lucide-react-native/icons/circle-alert'
import {useSelector} from 'react-redux'
import {useZorviConfig} from '@/config/ZorviConfigContext'
import {useLoggingService} from '@/model/analytics/LoggingContext'
import {FirebaseFunctionsCallable} from '@/model/data/calls/FirebaseFunctionsCallable'
import {refusalKey} from '@/model/data/calls/refusals'
import {FirebaseDatabase} from '@/model/data/database/FirebaseDatabase'
import {
  CommunityInviteesQueryKey,
  communityInviteesPath,
} from '@/model/invites/communityInviteesQueryKey'
import {selectActiveUserIsAdminInActiveCommunity} from '@/model/members/memberSelectors'
import {CombineFirstAndLastName} from '@/model/members/nameHelpers'
import {MINUTE} from '@/model/time/durations'
import {useTranslation} from '@/translations/useTranslation'
import {useShowSnackbar} from '@/ui/overlays/snackbar/useShowSnackbar'

/** A person invited by e-mail who has not joined yet. */
export type CommunityInviteeRecord = {email?: string; firstName?: string; lastName?: string}
/** Invitees by invite id. */
export type CommunityInvitees = Record<string, CommunityInviteeRecord>

export const getInviteeName = ({email = '', firstName, lastName}: CommunityInviteeRecord) =>
  CombineFirstAndLastName(firstName, lastName) || email

export const useCommunityInviteesQuery = (communityId: string) => {
  const {E2E_TEST_MODE} = useZorviConfig()
  const isAdmin = useSelector(selectActiveUserIsAdminInActiveCommunity)
  const lifetime = E2E_TEST_MODE ? 0 : 10 * MINUTE
  return useQuery({
    enabled: communityId !== '' && isAdmin,
    gcTime: lifetime,
    queryFn: async () => {
      const snapshot = await FirebaseDatabase()
        .ref(communityInviteesPath(communityId))
        .once('value')
      return snapshot.val<CommunityInvitees>() ?? {}
    },
    queryKey: CommunityInviteesQueryKey(communityId),
    staleTime: lifetime,
  })
}

/** Logs a failed invite action and shows why it failed. */
const useInviteErrorHandler = () => {
  const {t} = useTranslation()
  const logger = useLoggingService()
  const showSnackbar = useShowSnackbar()
  return (error: unknown, message: string, inviteId: string) => {
    logger.logError(error, message, {inviteId})
    showSnackbar({
      Icon: CircleAlert,
      text: t(refusalKey(error) ?? 'shared:genericErrorTryAgainLater'),
      variant: 'danger',
    })
  }
}

type InviteToDelete = {communityId: string; inviteId: string}

export const useDeleteInviteMutation = () => {
  const {t} = useTranslation()
  const logger = useLoggingService()
  const queryClient = useQueryClient()
  const showSnackbar = useShowSnackbar()
  const handleError = useInviteErrorHandler()

  const updateCachedInvitees = (
    communityId: string,
    change: (invitees: CommunityInvitees) => CommunityInvitees,
  ) =>
    queryClient.setQueryData<CommunityInvitees>(
      CommunityInviteesQueryKey(communityId),
      (invitees = {}) => change(invitees),
    )

  return useMutation({
    mutationFn: ({inviteId}: InviteToDelete) =>
      FirebaseFunctionsCallable({
        logger,
        name: 'invites-deleteInvite',
        payload: {inviteId},
      }),
    networkMode: 'always',
    onError: (error, {communityId, inviteId}, invitee) => {
      // Restores only this invite: others may have been deleted meanwhile.
      if (invitee)
        updateCachedInvitees(communityId, invitees => ({...invitees, [inviteId]: invitee}))
      handleError(error, 'deleting invite', inviteId)
    },
    onMutate: async ({communityId, inviteId}) => {
      const queryKey = CommunityInviteesQueryKey(communityId)
      await queryClient.cancelQueries({queryKey})
      const invitee = queryClient.getQueryData<CommunityInvitees>(queryKey)?.[inviteId]
      updateCachedInvitees(communityId, ({[inviteId]: _, ...others}) => others)
      return invitee
    },
    onSuccess: () => showSnackbar({text: t('invites:invitationDeleted')}),
  })
}

export const useResendInvite = () => {
  const {t} = useTranslation()
  const logger = useLoggingService()
  const showSnackbar = useShowSnackbar()
  const handleError = useInviteErrorHandler()
  return async (inviteId: string) => {
    try {
      await FirebaseFunctionsCallable({
        logger,
        name: 'invites-resendInvite',
        payload: {inviteId},
      })
      showSnackbar({text: t('invites:resent')})
    } catch (error) {
      handleError(error, 'resending invite', inviteId)
    }
  }
}
