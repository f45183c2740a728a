import {useStore} from 'jotai'
import {useCallback} from 'react'
import {CodeVersion} from '@/config/CodeVersion'
import {NewestCodeVersionAvailable, openUpgradePrompt} from './upgradePromptAtoms'

/**
 * A check that opens the upgrade prompt where newer code is needed and answers whether it did.
 * Screens check by themselves; `force` is for what the user just tapped.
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
