import {atom, getDefaultStore} from 'jotai'
import {atomWithZorviStorage} from '@/model/store/storage/atomWithZorviStorage'
import {MINUTE} from '@/model/time/durations'

/** The upgrade prompt is visible. */
export const ShowAppUpgradeModalAtom = atom(false)

/** When a screen last opened the prompt in this run. */
export const AppUpgradeModalLastShownAtAtom = atom(0)

/** The version that a screen last asked for; a banner stays until the app has it. */
export const NewestCodeVersionAvailable = atomWithZorviStorage<number>(
  'NewestCodeVersionAvailable',
  0,
)

const pauseBetweenPrompts = 5 * MINUTE

type Atoms = Pick<ReturnType<typeof getDefaultStore>, 'get' | 'set'>

/**
 * Opens the prompt and answers whether it did: what nobody asked for interrupts them every few minutes
 * at most. `force` is for what the person has just tapped.
 */
export const openUpgradePrompt = (force: boolean, atoms: Atoms = getDefaultStore()) => {
  const now = Date.now()
  const isPausing = now - atoms.get(AppUpgradeModalLastShownAtAtom) < pauseBetweenPrompts
  if (isPausing && !force) return false
  atoms.set(ShowAppUpgradeModalAtom, true)
  atoms.set(AppUpgradeModalLastShownAtAtom, now)
  return true
}
