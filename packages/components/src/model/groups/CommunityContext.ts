import {createContext} from 'react'
import type {CommunityProfileRecord} from './profile/communityProfileRecord'

type CommunityContextValue = {
  communityId: string
  /** null until loaded */
  communityProfile: CommunityProfileRecord | null
}

/** The group to which a screen, sheet or flow belongs. */
export const CommunityContext = createContext<CommunityContextValue>({
  communityId: '',
  communityProfile: null,
})
