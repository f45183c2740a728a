import {useContext} from 'react'
import {StyleSheet, View} from 'react-native'
import {useSelector} from 'react-redux'
import {
  selectUserFullName,
  type UserProfilesRootState,
} from '@/model/auth/profiles/userProfilesSelectors'
import type {ThreadUpdate} from '@/model/chat/chatRecords'
import {ChatScreenContext} from '@/model/chat/ChatScreenContext'
import {CommunityContext} from '@/model/groups/CommunityContext'
import {useZorviNavigation} from '@/model/navigation/useZorviNavigation'
import {TranslatedMarkup} from '@/translations/TranslatedMarkup'
import {useTranslation} from '@/translations/useTranslation'
import {FadingPressable} from '@/ui/buttons/FadingPressable'
import {NewPalette} from '@/ui/look/palette'
import {StyleConstants} from '@/ui/look/styleConstants'
import {useDeletedAccountName} from '@/ui/people/useDeletedAccountName'
import {useUserProfile} from '@/ui/people/useUserProfile'
import {ZorviTypography} from '@/ui/text/ZorviTypography'
import {ThreadTimestamp} from '../bubbles/ThreadTimestamp'
import {CheckInMilestoneAchievedThreadUpdate} from './CheckInMilestoneAchievedThreadUpdate'
import {findUpdateText, type UpdateText} from './updateText'

type UpdateProps = {showTimestamp: boolean; threadId: string; threadUpdate: ThreadUpdate}

/** A change of the conversation, shown between its messages. */
export function ThreadUpdateText({showTimestamp, threadId, threadUpdate}: UpdateProps) {
  const {t} = useTranslation()
  const {userId} = useContext(ChatScreenContext)
  const {updateMetadata, updateTimestamp = 0, updateType} = threadUpdate
  const {updateTargetUserId = '', updateTriggerUserId = ''} = threadUpdate
  const deletedUserName = useDeletedAccountName(updateTriggerUserId)
  // Without a name, the text would say that the removed member left.
  const user =
    useFullName(updateTriggerUserId) || (updateType === 'member_removed' ? deletedUserName : '')
  const deletedTargetName = useDeletedAccountName(updateTargetUserId)
  const targetUser = useFullName(updateTargetUserId) || deletedTargetName

  if (updateType === 'checkin_milestone_achieved') {
    return <CheckInMilestoneAchievedThreadUpdate {...updateMetadata} threadId={threadId} />
  }
  const isByYou = updateTriggerUserId !== '' && updateTriggerUserId === userId
  const text = findUpdateText(updateType, {isByYou, targetUser, user})
  if (!text) return null
  return (
    <View style={styles.row}>
      {showTimestamp && <ThreadTimestamp timestamp={updateTimestamp} />}
      {text.isAlbum ? (
        <MediaAlbumUpdateText text={text} threadId={threadId} />
      ) : (
        <ZorviTypography align="center" color={NewPalette.grey[500]} variant="caption-regular">
          {t(text.key, text.values)}
        </ZorviTypography>
      )}
    </View>
  )
}

const useFullName = (userId: string) => {
  useUserProfile(userId)
  return useSelector((state: UserProfilesRootState) => selectUserFullName(state, userId))
}

function MediaAlbumUpdateText({text, threadId}: {text: UpdateText; threadId: string}) {
  const navigation = useZorviNavigation()
  const {communityId} = useContext(CommunityContext)
  return (
    <FadingPressable
      onPress={() => navigation.goToEvent_MediaAlbum({communityId, eventId: threadId})}
      role="link"
    >
      <TranslatedMarkup
        components={{
          hlink: <ZorviTypography style={styles.link} variant="caption-regular" />,
          text: (
            <ZorviTypography
              align="center"
              color={NewPalette.grey[500]}
              variant="caption-regular"
            />
          ),
        }}
        i18nKey={text.key}
        values={text.values}
      />
    </FadingPressable>
  )
}

const styles = StyleSheet.create({
  link: {color: NewPalette.secondary.base, textDecorationLine: 'underline'},
  row: {paddingHorizontal: StyleConstants.SPACING, paddingVertical: StyleConstants.SPACING / 2},
})
