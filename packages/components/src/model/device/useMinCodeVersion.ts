import {useStore} from 'jotai'
import {useCallback} from 'react'
import {CodeVersion} from '@/config/CodeVersion'
import {NewestCodeVersionAvailable, openUpgradePrompt} from './upgradePromptAtoms'

/**
 * Returns a function that opens the upgrade prompt if the app is older than the required version, and returns
 * whether it did. Use `force` after a tap of the user.
 */
export const useMinCodeVersion = () => {
  const atoms = useStore()
  return useCallback(
    (minimum?: number | null, force = false): boolean => {
      if (!minimum || minimum <= CodeVersion || !openUpgradePrompt(force, atoms)) return false
      atoms.set(NewestCodeVersionAvailable, minimum)
      return true
    },
    [atoms],
  )
}
