import {useQueryClient} from '@tanstack/react-query'
import {useRef, useState} from 'react'
import {useSelector} from 'react-redux'
import {AnalyticsEvent} from '@/model/analytics/AnalyticsEvent'
import {useLoggingService} from '@/model/analytics/LoggingContext'
import {selectActiveUserId} from '@/model/auth/authSelectors'
import {FirebaseFunctionsCallable} from '@/model/data/calls/FirebaseFunctionsCallable'
import {refusalKey} from '@/model/data/calls/refusals'
import {
  CommunityStateQueryKey,
  fetchLatestCommunityState,
  useCommunityStateQuery,
} from '@/model/groups/useCommunityStateQuery'
import {refetchCommunityState} from '@/model/roles/roleQueries'
import type {RoleRecord} from '@/model/roles/roleRecords'
import type {TextKey} from '@/translations/textKeys'
import {useTranslation} from '@/translations/useTranslation'
import {useRecordForm} from '@/ui/forms/useRecordForm'
import {useOpenedGroupMembership} from '../useOpenedGroupMembership'
import {describeNewDues} from './launchRules'
import {toSettingsForm, toSettingsUpdates} from './settingsForm'

export const PaidMembershipSettingsUiState = {
  IDLE: 0,
  LAUNCHING: 1,
  SAVE_ERROR: 2,
  SAVE_PENDING: 3,
} as const
type UiState = (typeof PaidMembershipSettingsUiState)[keyof typeof PaidMembershipSettingsUiState]

/** The back end updates the roles' benefits shortly after the settings, in ms. */
const roleUpdateDelay = 2000

/** The settings form. `launch`, `saveChanges` and `saveDraft` resolve to whether saving succeeded. */
export const usePaidMembershipForm = () => {
  const {t} = useTranslation()
  const logger = useLoggingService()
  const queryClient = useQueryClient()
  const {areSettingsKnown, communityId, settings} = useOpenedGroupMembership()
  const userId = useSelector(selectActiveUserId)
  const {data: communityState} = useCommunityStateQuery({communityId})
  const [uiState, setUiState] = useState<UiState>(PaidMembershipSettingsUiState.IDLE)
  const [failureKey, setFailureKey] = useState<TextKey>('shared:contactToSupport')
  const isActive = useRef(false)

  const readForm = (roles: readonly RoleRecord[] | undefined) =>
    toSettingsForm(settings, roles, t('memberships:defaultLeaderMessage'))
  const form = useRecordForm({
    onSaveError: error => {
      logger.logError(error, 'save membership', {communityId})
      // Another leader may have changed the roles.
      void queryClient.invalidateQueries({queryKey: CommunityStateQueryKey(communityId)})
      setFailureKey(refusalKey(error) ?? 'shared:contactToSupport')
      setUiState(PaidMembershipSettingsUiState.SAVE_ERROR)
    },
    // Another leader may have changed the roles since this one opened the form.
    readLatest: async () => readForm((await fetchLatestCommunityState(communityId)).communityRoles),
    record: areSettingsKnown ? readForm(communityState?.communityRoles) : undefined,
    save: async ({exemptRoleIds}, values, {exemptRoleIds: baseRoleIds}) => {
      const updates = toSettingsUpdates(
        // Undefined unless edited: a launch may exempt roles that the form hasn't loaded yet.
        {...values, exemptRoleIds},
        {active: isActive.current, settings, userId},
      )
      await FirebaseFunctionsCallable({
        logger,
        name: 'stripe-updatePaidMembershipSettings',
        payload: {
          asRead: {
            exemptRoleIds: baseRoleIds,
            freeTrialNumDays: settings?.freeTrialNumDays ?? 0,
            // Updates without a message can't conflict with a changed one.
            leaderMessage: updates.leaderMessage.body ? (settings?.leaderMessage ?? {}) : {},
            membershipType: settings?.membershipType ?? '',
          },
          communityId,
          updates,
        },
      })
      setTimeout(() => refetchCommunityState(queryClient, communityId), roleUpdateDelay)
    },
  })

  const save = async (active: boolean, stateAfter: UiState) => {
    isActive.current = active
    setUiState(PaidMembershipSettingsUiState.SAVE_PENDING)
    const isSaved = await form.submit()
    if (isSaved) setUiState(stateAfter)
    return isSaved
  }
  return {
    endUiState: () => setUiState(PaidMembershipSettingsUiState.IDLE),
    /** The message for SAVE_ERROR. */
    failureKey,
    form,
    /** Warnings if the change makes more people pay. If there are any, saving needs confirmation. */
    newDues: form.values
      ? describeNewDues({communityState, form: form.values, settings}).map(key => t(key))
      : [],
    launch: () => {
      logger.logEvent(AnalyticsEvent.Membership_Launch)
      return save(true, PaidMembershipSettingsUiState.LAUNCHING)
    },
    saveChanges: () => {
      logger.logEvent(AnalyticsEvent.Membership_Save)
      return save(true, PaidMembershipSettingsUiState.IDLE)
    },
    saveDraft: () => {
      logger.logEvent(AnalyticsEvent.Membership_SaveDraft)
      return save(false, PaidMembershipSettingsUiState.IDLE)
    },
    settings,
    uiState,
  }
}
