import {useStore} from 'jotai'
import {type Dispatch, useEffect} from 'react'
import {ShowAppUpgradeModalAtom} from '@/model/device/upgradePromptAtoms'
import {t} from '@/translations/translate'
import {addErrorHandler} from './errorHandlers'
import type {SnackbarAction} from './SnackbarContext'
import type {SnackbarOptions} from './snackbarOptions'

const describeFailure = (code: string, openUpgrade: () => void): SnackbarOptions | undefined => {
  switch (code) {
    case 'deadline-exceeded':
      return {
        header: t('shared:timeout'),
        text: t('shared:timeoutError'),
        userInteractionId: 'FirebaseErrorSnackbar-Timeout',
      }
    case 'upgrade-required':
      return {
        header: t('shared:upgradeRequired'),
        onPress: openUpgrade,
        text: t('shared:tapToUpgrade'),
        userInteractionId: 'FirebaseErrorSnackbar-UpdateRequired',
      }
    default:
      return undefined
  }
}

/** Shows errors that are the same for all requests, such as timeouts, in the newest snackbar provider. */
export const useFirebaseSnackbarIntegration = ({
  dispatch,
}: {
  dispatch: Dispatch<SnackbarAction>
}) => {
  const atoms = useStore()
  useEffect(() => {
    const openUpgrade = () => {
      atoms.set(ShowAppUpgradeModalAtom, true)
      dispatch({type: 'clear'})
    }
    return addErrorHandler({
      handleError: ({error}) => {
        // The open update prompt shows the same message, and a snackbar would cover its button.
        if (error.code === 'upgrade-required' && atoms.get(ShowAppUpgradeModalAtom)) return true
        const description = describeFailure(error.code, openUpgrade)
        if (!description) return false
        dispatch({
          payload: {autoDismissTimeoutMs: 15000, variant: 'danger', ...description},
          type: 'show',
        })
        return true
      },
    })
  }, [atoms, dispatch])
}
