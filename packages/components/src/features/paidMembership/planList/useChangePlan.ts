import {use, useRef, useState} from 'react'
import {useLoggingService} from '@/model/analytics/LoggingContext'
import {FirebaseFunctions} from '@/model/data/calls/FirebaseFunctions'
import {refusalKey} from '@/model/data/calls/refusals'
import {CommunityContext} from '@/model/groups/CommunityContext'
import type {TextKey} from '@/translations/textKeys'
import {useTranslation} from '@/translations/useTranslation'
import {MembershipTiersListUiState as UiState} from './MembershipTiersListUiState'

type Alert = readonly [title: TextKey, body: TextKey]

/** Makes a plan primary or deletes it. `uiState` and `alert` hold the result until it is dismissed. */
export const useChangePlan = () => {
  const {t} = useTranslation()
  const logger = useLoggingService()
  const {communityId} = use(CommunityContext)
  const [uiState, setUiState] = useState<UiState>(UiState.IDLE)
  const [alert, setAlert] = useState<readonly string[] | null>(null)
  const isBusy = useRef(false)

  const showError = ([title, body]: Alert) => {
    setUiState(UiState.SAVE_ERROR)
    setAlert([t(title), t(body)])
  }
  const change = async (
    name: string,
    fields: {tierId: string; updates?: object},
    done: UiState,
  ) => {
    if (isBusy.current) return
    isBusy.current = true
    setUiState(UiState.SAVE_PENDING)
    try {
      await FirebaseFunctions().httpsCallable(name)({communityId, ...fields})
      setUiState(done)
    } finally {
      isBusy.current = false
    }
  }
  return {
    alert,
    deletePlan: async (tierId: string, isEmpty: boolean) => {
      if (!isEmpty) {
        showError(['memberships:tierIsNotEmpty', 'memberships:tierIsNotEmptyReason'])
        return
      }
      try {
        await change('stripe-deleteMembershipTier', {tierId}, UiState.DELETE_COMPLETE)
      } catch (error) {
        showError([
          'memberships:failedToDeleteTier',
          refusalKey(error) ?? 'shared:contactToSupport',
        ])
      }
    },
    endChange: () => {
      setUiState(UiState.IDLE)
      setAlert(null)
    },
    makePrimary: async (tierId: string) => {
      const fields = {tierId, updates: {primary: true}}
      try {
        await change('stripe-updateMembershipTier', fields, UiState.SAVE_COMPLETE)
      } catch (error) {
        logger.logError(error, 'failed to make tier primary', {tierId})
        showError([
          'memberships:failedToMakePrimary',
          refusalKey(error) ?? 'shared:contactToSupport',
        ])
      }
    },
    uiState,
  }
}
