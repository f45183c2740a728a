import CircleAlert from 'lucide-react-native/icons/circle-alert'
import type {RefObject} from 'react'
import type {HostInstance} from 'react-native'
import {refusalKey} from '@/model/data/calls/refusals'
import {useTranslation} from '@/translations/useTranslation'
import {useSnackbarDispatch} from '@/ui/overlays/snackbar/SnackbarContext'

/** What a banned person would hear at the end of the way in, for those ways that are long. */
export class ShutOutError extends Error {
  readonly details = {reason: 'banned'}
}

const reasonOf = (error: unknown): unknown => Object(Object(error).details).reason
/** For good: there is nothing to try again. */
const isFinal = (error: unknown) =>
  ['banned', 'group-resting', 'role-taken'].includes(String(reasonOf(error)))
export const needsApproval = (error: unknown) => reasonOf(error) === 'approval-required'

/** Tells that something failed, until the next attempt, and leaves `buttons` free to press. */
export const useJoinErrors = (buttons?: RefObject<HostInstance | null>) => {
  const dispatch = useSnackbarDispatch()
  const {t} = useTranslation()
  return {
    clearError: () => dispatch({type: 'clear'}),
    showError: (testID?: string, error?: unknown) => {
      // The prompt to update the app has told already.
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
