import {type ReactNode, useContext} from 'react'
import {CommunityContext} from '@/model/groups/CommunityContext'
import {useCommunityProfile} from '@/model/groups/profile/useCommunityProfile'
import {OverlayContexts} from '@/ui/overlays/layers/overlayContexts'

export function CommunityContextProvider(props: {children: ReactNode; communityId: string}) {
  const {communityId} = props
  const wrapInOuterContexts = useContext(OverlayContexts)
  const wrapOverlay = (content: ReactNode) =>
    wrapInOuterContexts(
      <CommunityContextProvider communityId={communityId}>{content}</CommunityContextProvider>,
    )
  const communityProfile = useCommunityProfile(communityId)
  return (
    <CommunityContext value={{communityId, communityProfile}}>
      <OverlayContexts value={wrapOverlay}>{props.children}</OverlayContexts>
    </CommunityContext>
  )
}
