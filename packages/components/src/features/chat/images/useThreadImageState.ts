import {uniq} from 'es-toolkit/array/uniq'
import {useSelector} from 'react-redux'
import {GetBestUserProfilePhotoUrl} from '@/model/auth/profiles/userProfilePhotos'
import type {ThreadRecord} from '@/model/chat/chatRecords'
import {
  AllThreadMembersSelector,
  selectRecentThreadContributorUserIds,
} from '@/model/chat/threadsSelectors'
import {THREAD_TYPE_BENEFIT, ThreadTypeUtils} from '@/model/chat/threadTypes'
import {selectAllEvents} from '@/model/events/eventsSelectors'
import {useCommunityStateQuery} from '@/model/groups/useCommunityStateQuery'
import type {RootState} from '@/model/store/RootState'
import {useUserProfiles} from '@/ui/people/useUserProfiles'

const maxPictures = 3
/** More than `maxPictures`, because some users have no photo. */
const maxPeople = 6
const noIds: readonly string[] = []
const noMembers = {}

/** The URL of a conversation's image, or else of up to three members' photos, the latest author last. */
export const useThreadImageState = (thread: ThreadRecord = {}): readonly string[] => {
  const {communityId = '', heroImageUrl, threadId = '', threadType = ''} = thread
  const {data: group} = useCommunityStateQuery({
    communityId,
    enabled: threadType === THREAD_TYPE_BENEFIT,
  })
  const eventPicture = useSelector((state: RootState) => selectAllEvents(state)[threadId]?.image)
  const benefitPicture = group?.benefits?.find(({benefitId}) => benefitId === threadId)?.imageUrl
  const ownPicture = benefitPicture || eventPicture || heroImageUrl

  const authorIds = useSelector(
    (state: RootState) => selectRecentThreadContributorUserIds(state)[threadId] ?? noIds,
  )
  const members = useSelector(
    (state: RootState) => AllThreadMembersSelector(state)[threadId] ?? noMembers,
  )
  const memberIds = ThreadTypeUtils.IsPrivate(threadType) ? Object.keys(members) : noIds
  const userIds = uniq([...authorIds, ...memberIds]).slice(0, maxPeople)
  const profiles = useUserProfiles(ownPicture ? noIds : userIds)
  if (ownPicture) return [ownPicture]
  return userIds
    .map(userId => GetBestUserProfilePhotoUrl(profiles[userId], 100))
    .filter(Boolean)
    .slice(0, maxPictures)
    .reverse()
}
