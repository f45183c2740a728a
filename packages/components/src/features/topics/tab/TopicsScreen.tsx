import {useIsFocused} from '@react-navigation/native'
import {useContext} from 'react'
import {useSelector} from 'react-redux'
import {selectActiveCommunityIsSupportCommunity} from '@/model/groups/communitiesSelectors'
import {CommunityContext} from '@/model/groups/CommunityContext'
import {useCountVisits} from '@/model/groups/visits/lastVisits'
import {SupportChats} from './SupportChats'
import {Topics} from './Topics'

/** The first tab of a group: its conversations. In the support team's group, these are the support chats. */
export function TopicsScreen() {
  const {communityId} = useContext(CommunityContext)
  const isSupportGroup = useSelector(selectActiveCommunityIsSupportCommunity)
  useCountVisits('topics', communityId, useIsFocused() && !isSupportGroup)
  if (!communityId) return null
  return isSupportGroup ? <SupportChats /> : <Topics communityId={communityId} key={communityId} />
}
