import {useContext} from 'react'
import {type FramedStepProps, StepFrame} from '../../../ui/flow/StepFrame'
import {CommunityContext} from '../../../model/groups/CommunityContext'

export function RequestToJoinNavContainer(props: FramedStepProps) {
  const {communityProfile} = useContext(CommunityContext)
  return (
    <StepFrame
      {...props}
      entityImageUrl={communityProfile?.heroImageUrl}
      entityName={communityProfile?.communityName}
      title="Join Group"
    />
  )
}
