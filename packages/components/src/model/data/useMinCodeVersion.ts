import {useStore} from 'jotai'
import {useCallback} from 'react'
import {CodeVersion} from '../../config/CodeVersion'
import {MINUTE} from './durations'
import {
  AppUpgradeModalLastShownAtAtom,
  NewestCodeVersionAvailable,
  ShowAppUpgradeModalAtom,
} from './upgradePromptAtoms'

const pauseBetweenPrompts = 5 * MINUTE

/**
 * A check that opens the upgrade prompt where newer code is needed and answers whether it did.
 * Screens check by themselves, at most every few minutes; `force` is for what the user just tapped.
 */
export const useMinCodeVersion = () => {
  const atoms = useStore()
  return useCallback(
    (minimum?: number | null, force = false): boolean => {
      if (!minimum || minimum <= CodeVersion) return false
      const now = Date.now()
      const isPausing = now - atoms.get(AppUpgradeModalLastShownAtAtom) < pauseBetweenPrompts
      if (isPausing && !force) return false
      atoms.set(NewestCodeVersionAvailable, minimum)
      atoms.set(ShowAppUpgradeModalAtom, true)
      atoms.set(AppUpgradeModalLastShownAtAtom, now)
      return true
    },
    [atoms],
  )
}
