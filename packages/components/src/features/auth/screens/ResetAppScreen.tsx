import {useQueryClient} from '@tanstack/react-query'
import {useStore} from 'jotai'
import {RESET} from 'jotai/utils'
import {useEffect, useEffectEvent} from 'react'
import {UserInitiatedSignOutAction} from '@/model/auth/authActions'
import {clearQueryCache} from '@/model/data/calls/queryClient'
import {NewestCodeVersionAvailable} from '@/model/device/upgradePromptAtoms'
import {AppReset} from '@/model/store/appActions'
import {ResetForE2ETests} from '@/model/store/uiActions'
import {useAppDispatch} from '@/model/store/useAppDispatch'
import {DefaultEmojiAtom, RecentlyUsedEmojiAtom} from '@/ui/emoji/emojiAtoms'
import {LoadingScreen} from '@/ui/layout/notes/LoadingScreen'

const resetDelay = 1000

/** For end-to-end tests: signs out and resets the app to its state after installation. */
export function ResetAppScreen() {
  const atoms = useStore()
  const dispatch = useAppDispatch()
  const queryClient = useQueryClient()

  const reset = useEffectEvent(() => {
    dispatch(UserInitiatedSignOutAction())
    atoms.set(DefaultEmojiAtom, RESET)
    atoms.set(NewestCodeVersionAvailable, RESET)
    atoms.set(RecentlyUsedEmojiAtom, RESET)
    clearQueryCache(queryClient)
    // Not cleared on unmount: signing out removes this screen first.
    setTimeout(() => {
      dispatch(AppReset())
      dispatch(ResetForE2ETests())
    }, resetDelay)
  })
  useEffect(() => reset(), [])

  return <LoadingScreen />
}
