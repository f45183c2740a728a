import {atom} from 'jotai'

export const OtaUpdateStatusAtom = atom<'noUpdateAvailable' | 'unknown' | 'updateAvailable'>(
  'unknown',
)
