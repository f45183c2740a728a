import {type ReactNode, useContext} from 'react'
import {CommunityContext} from '@/model/groups/CommunityContext'
import {useCommunityProfile} from '@/model/groups/profile/useCommunityProfile'
import {OverlayContexts} from '@/ui/overlays/layers/overlayContexts'

export function CommunityContextProvider(props: {children: ReactNode; communityId: string}) {
  const {communityId} = props
  const carryOthers = useContext(OverlayContexts)
  const carry = (content: ReactNode) =>
    carryOthers(
      <CommunityContextProvider communityId={communityId}>{content}</CommunityContextProvider>,
    )
  const communityProfile = useCommunityProfile(communityId)
  return (
    <CommunityContext value={{communityId, communityProfile}}>
      <OverlayContexts value={carry}>{props.children}</OverlayContexts>
    </CommunityContext>
  )
}
