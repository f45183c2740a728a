import CircleAlert from 'lucide-react-native/icons/circle-alert'
import type {RefObject} from 'react'
import type {HostInstance} from 'react-native'
import {refusalKey} from '@/model/data/calls/refusals'
import {useTranslation} from '@/translations/useTranslation'
import {useSnackbarDispatch} from '@/ui/overlays/snackbar/SnackbarContext'

/** The back end's rejection of a banned user, thrown early to spare them a long flow. */
export class BannedError extends Error {
  readonly details = {reason: 'banned'}
}

const getReason = (error: unknown): unknown => Object(Object(error).details).reason
/** Errors that a retry can't resolve. */
const isFinal = (error: unknown) =>
  ['banned', 'group-resting', 'role-taken'].includes(String(getReason(error)))
export const needsApproval = (error: unknown) => getReason(error) === 'approval-required'

/** Shows an error until the next attempt, in a snackbar that doesn't cover `buttons`. */
export const useJoinErrors = (buttons?: RefObject<HostInstance | null>) => {
  const dispatch = useSnackbarDispatch()
  const {t} = useTranslation()
  return {
    clearError: () => dispatch({type: 'clear'}),
    showError: (testID?: string, error?: unknown) => {
      // The app already shows a prompt to update.
      const key = refusalKey(error)
      if (key === 'shared:upgradeRequired') return
      const finalKey = isFinal(error) ? key : undefined
      dispatch({
        payload: {
          anchorRef: buttons,
          autoDismissTimeoutMs: null,
          header: finalKey ? undefined : t('shared:genericErrorShort'),
          Icon: CircleAlert,
          testID,
          text: t(finalKey ?? 'shared:contactToSupport'),
          variant: 'danger',
        },
        type: 'show',
      })
    },
  }
}
