import {useEffect, useMemo} from 'react'
import {useSelector} from 'react-redux'
import {AnalyticsEvent} from '@/model/analytics/AnalyticsEvent'
import {useLoggingService} from '@/model/analytics/LoggingContext'
import {selectUserSettings} from '@/model/auth/settings/userSettingsSelectors'
import {useApiFetchQuery} from '@/model/data/calls/apiQueries'
import {isLoadingOrPaused} from '@/model/data/calls/queryStatus'
import {useContactsQuery} from '@/model/invites/contacts/useContactsQuery'
import {useHasRolePermission} from '@/model/roles/useHasRolePermission'
import {DAY} from '@/model/time/durations'
import {useDelayedRemoval} from '@/ui/lists/useDelayedRemoval'
import {
  type InviteRecommendation,
  type RecommendedInvitee,
  resolveRecommendations,
} from './inviteRecommendation'
import {useIsDismissed} from './useRemoveInviteRecommendationMutation'

const useInviteRecommendationsQuery = (communityId: string, isEnabled: boolean) => {
  const {contactsEnabled = false} = useSelector(selectUserSettings)
  const canInvite = useHasRolePermission({communityId, permission: 'invitesCreate'})
  return useApiFetchQuery<{users?: InviteRecommendation[]}>(
    {communityId, type: 'inviteRecommendations'},
    {
      enabled: isEnabled && communityId !== '' && contactsEnabled && canInvite,
      gcTime: 7 * DAY,
      queryKey: ['inviteRecommendations', communityId],
      staleTime: DAY,
    },
  )
}

const loggedGroups = new Set<string>()
const noRecommendations: InviteRecommendation[] = []

const keyOf = ({phoneNumber, userId}: RecommendedInvitee) => phoneNumber || userId || ''

type RecommendationsInput = {
  communityId: string
  context: string
  enabled: boolean
  limit?: number
}

/** People whom the user may want to invite to a group. */
export const useInviteRecommendations = ({
  communityId,
  context,
  enabled,
  limit,
}: RecommendationsInput) => {
  const logger = useLoggingService()
  const query = useInviteRecommendationsQuery(communityId, enabled)
  const isLoading = isLoadingOrPaused(query)
  const recommendations = query.data?.users ?? noRecommendations
  // Reading the address book is slow, and only needed to find the names for phone numbers.
  const hasNumbers = recommendations.some(({userId}) => !userId)
  const contacts = useContactsQuery({enabled: hasNumbers, upload: false})
  const isDismissed = useIsDismissed(communityId)
  const inviteRecommendations = useMemo(
    () =>
      resolveRecommendations(
        recommendations.filter(person => !isDismissed(person)),
        contacts,
        limit || undefined,
      ),
    [contacts, isDismissed, limit, recommendations],
  )

  useEffect(() => {
    if (!enabled || isLoading || loggedGroups.has(communityId)) return
    loggedGroups.add(communityId)
    const numZorviUsers = inviteRecommendations.filter(({userId}) => userId).length
    const numTotal = inviteRecommendations.length
    logger.logEvent(AnalyticsEvent.InviteRecommendations_Loaded, {
      context,
      numContacts: numTotal - numZorviUsers,
      numTotal,
      numZorviUsers,
    })
  }, [communityId, context, enabled, inviteRecommendations, isLoading, logger])

  const rows = useDelayedRemoval(inviteRecommendations, keyOf)
  const shown = useMemo(() => rows.map(({isRemoved, row}) => ({...row, isRemoved})), [rows])
  return {inviteRecommendations: shown, isLoading}
}
