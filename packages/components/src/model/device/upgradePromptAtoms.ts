import {atom, getDefaultStore} from 'jotai'
import {atomWithZorviStorage} from '@/model/store/storage/atomWithZorviStorage'
import {MINUTE} from '@/model/time/durations'

/** Whether the upgrade prompt is visible. */
export const ShowAppUpgradeModalAtom = atom(false)

/** When the prompt was last opened in this session. */
export const AppUpgradeModalLastShownAtAtom = atom(0)

/** The version that was last required. A banner is shown until the app has it. */
export const NewestCodeVersionAvailable = atomWithZorviStorage<number>(
  'NewestCodeVersionAvailable',
  0,
)

const pauseBetweenPrompts = 5 * MINUTE

type Atoms = Pick<ReturnType<typeof getDefaultStore>, 'get' | 'set'>

/**
 * Opens the prompt at most every few minutes; with `force`, always. Use `force` after a tap of the user.
 * Returns whether the prompt was opened.
 */
export const openUpgradePrompt = (force: boolean, atoms: Atoms = getDefaultStore()) => {
  const now = Date.now()
  const isPausing = now - atoms.get(AppUpgradeModalLastShownAtAtom) < pauseBetweenPrompts
  if (isPausing && !force) return false
  atoms.set(ShowAppUpgradeModalAtom, true)
  atoms.set(AppUpgradeModalLastShownAtAtom, now)
  return true
}
