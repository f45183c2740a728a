import {atom} from 'jotai'
import {atomWithZorviStorage} from '../store/atomWithZorviStorage'

/** The upgrade prompt is visible. */
export const ShowAppUpgradeModalAtom = atom(false)

/** When a screen last opened the prompt in this run. */
export const AppUpgradeModalLastShownAtAtom = atom(0)

/** The version that a screen last asked for; a banner stays until the app has it. */
export const NewestCodeVersionAvailable = atomWithZorviStorage<number>(
  'NewestCodeVersionAvailable',
  0,
)
