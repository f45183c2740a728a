import {createContext, type ReactNode} from 'react'
import {useSelector} from 'react-redux'
import {type CommunitiesRootState, selectAllCommunityProfiles} from './communitiesSelectors'
import type {CommunityProfileRecord} from './communityProfileRecord'

export type CommunityContextValue = {
  communityId: string
  /** null until it has arrived */
  communityProfile: CommunityProfileRecord | null
}

/** The group to which a screen, sheet or flow belongs. */
export const CommunityContext = createContext<CommunityContextValue>({
  communityId: '',
  communityProfile: null,
})

export function CommunityContextProvider(props: {children: ReactNode; communityId: string}) {
  const communityProfile = useSelector(
    (state: CommunitiesRootState) => selectAllCommunityProfiles(state)[props.communityId] ?? null,
  )
  return (
    <CommunityContext value={{communityId: props.communityId, communityProfile}}>
      {props.children}
    </CommunityContext>
  )
}
