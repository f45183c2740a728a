import {useContext} from 'react'
import {CommunityContext} from '@/model/groups/CommunityContext'
import {ZorviLinks} from '@/model/navigation/links/ZorviLinks'
import {TestId} from '@/ui/testIds/TestId'
import {DownloadAppFrame} from '../flowSteps/DownloadAppFrame'
import {type RequestToJoinConditions, RequestToJoinFlowSteps} from './RequestToJoinFlowContext'
import {RequestToJoinNavContainer} from './RequestToJoinNavContainer'

export function DownloadAppStep() {
  const {communityId} = useContext(CommunityContext)
  return (
    <DownloadAppFrame
      Frame={RequestToJoinNavContainer}
      backDisabled
      completesOnInstall
      context="requestToJoinFlow"
      locationPath={communityId && ZorviLinks.Members(communityId)}
      screen={RequestToJoinFlowSteps.DOWNLOAD_APP}
      testIdNext={TestId.Discovery_DownloadApp_Step}
      testIdSkip={TestId.Discovery_DownloadApp_Skip}
    />
  )
}

DownloadAppStep.shouldShow = async ({showDownloadApp}: RequestToJoinConditions) => showDownloadApp
