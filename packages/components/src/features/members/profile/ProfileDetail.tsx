import {useRoute} from '@react-navigation/native'
import {useState} from 'react'
import {ScrollView, StyleSheet, View} from 'react-native'
import {useSafeAreaInsets} from 'react-native-safe-area-context'
import {THREAD_TYPE_DIRECT} from '@/model/chat/threadTypes'
import type {RouteOf} from '@/model/navigation/screenTable'
import {useCloseScreen} from '@/model/navigation/useCloseScreen'
import {useZorviNavigation} from '@/model/navigation/useZorviNavigation'
import {BackButton} from '@/ui/layout/header/BackButton'
import {useLightStatusBar} from '@/ui/layout/header/statusBar'
import {Spacer} from '@/ui/layout/Spacer'
import {NewPalette} from '@/ui/look/palette'
import {StyleConstants} from '@/ui/look/styleConstants'
import {TestId} from '@/ui/testIds/TestId'
import {MoreMembersBar} from './MoreMembersBar'
import {useMoreMembers} from './useMoreMembers'
import {UserProfileView} from './UserProfileView'

const noMembers: string[] = []

/** A user's profile as a screen. */
export function ProfileDetail() {
  const {params} = useRoute<RouteOf<'ProfileDetail'>>()
  const {moreMembersList = noMembers, moreMembersTitle = ''} = params
  const communityId = params.contextCommunityId ?? params.communityId ?? ''
  const navigation = useZorviNavigation()
  const closeScreen = useCloseScreen()
  const insets = useSafeAreaInsets()
  const [barHeight, setBarHeight] = useState(0)
  useLightStatusBar()
  const {memberId, showMember} = useMoreMembers(params.userId, moreMembersList)
  return (
    <View style={styles.screen}>
      <ScrollView
        bounces={false}
        contentContainerStyle={styles.column}
        keyboardShouldPersistTaps="handled"
        showsVerticalScrollIndicator={false}
        testID={TestId.UserProfile_ScrollView}
      >
        <View style={[styles.topBar, {paddingTop: insets.top + 8}]}>
          <BackButton backgroundColor="#0003" color="#ffffff" testID={TestId.UserProfile_Back} />
        </View>
        <UserProfileView
          contextCommunityId={communityId}
          disableChat={params.disableChat}
          key={memberId}
          memberId={memberId}
          onClose={closeScreen}
          onNavigateToDirectChat={threadId =>
            navigation.goToDirectChats_Chat(threadId, THREAD_TYPE_DIRECT, {push: true})
          }
          onNavigateToGroupPage={groupId => navigation.goToGroupPage(groupId, {push: true})}
        />
        <Spacer size={barHeight} />
      </ScrollView>
      <MoreMembersBar
        bucketName={params.moreMembersBucketName ?? ''}
        communityId={communityId}
        onHeight={setBarHeight}
        onMemberPress={showMember}
        title={moreMembersTitle}
        userIds={moreMembersList}
      />
    </View>
  )
}

const styles = StyleSheet.create({
  column: {alignSelf: 'center', maxWidth: StyleConstants.COLUMN, width: '100%'},
  screen: {alignSelf: 'center', backgroundColor: NewPalette.bg, flex: 1, width: '100%'},
  topBar: {
    left: 0,
    paddingHorizontal: StyleConstants.SPACING,
    pointerEvents: 'box-none',
    position: 'absolute',
    right: 0,
    top: 0,
    zIndex: 1,
  },
})
