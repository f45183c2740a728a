import {createContext, type ReactNode, useContext} from 'react'
import {CarriedContexts} from '../../ui/overlays/carriedContexts'
import type {CommunityProfileRecord} from '../../model/groups/profile/communityProfileRecord'
import {useCommunityProfile} from '../../model/groups/profile/useCommunityProfile'

type CommunityContextValue = {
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
  const communityProfile = useCommunityProfile(communityId)
  return (
    <CommunityContext value={{communityId, communityProfile}}>
      <CarriedContexts value={carry}>{props.children}</CarriedContexts>
    </CommunityContext>
  )
}
