import {createContext, type ReactNode, useContext} from 'react'
import {useSelector} from 'react-redux'
import {CarriedContexts} from '../../ui/overlays/carriedContexts'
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
  const {communityId} = props
  const carryOthers = useContext(CarriedContexts)
  const carry = (content: ReactNode) =>
    carryOthers(
      <CommunityContextProvider communityId={communityId}>{content}</CommunityContextProvider>,
    )
  const communityProfile = useSelector(
    (state: CommunitiesRootState) => selectAllCommunityProfiles(state)[communityId] ?? null,
  )
  return (
    <CommunityContext value={{communityId, communityProfile}}>
      <CarriedContexts value={carry}>{props.children}</CarriedContexts>
    </CommunityContext>
  )
}
