import {PrivateInfoFrame} from '../flowSteps/PrivateInfoFrame'
import {type RequestToJoinConditions, RequestToJoinFlowSteps} from './RequestToJoinFlowContext'
import {RequestToJoinNavContainer} from './RequestToJoinNavContainer'

export function PrivateInfoStep() {
  return (
    <PrivateInfoFrame
      Frame={RequestToJoinNavContainer}
      context="requestToJoinFlow"
      screen={RequestToJoinFlowSteps.PRIVATE_INFO}
    />
  )
}

PrivateInfoStep.shouldShow = async ({requiresPrivateInfo}: RequestToJoinConditions) =>
  requiresPrivateInfo
