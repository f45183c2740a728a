import {useMemo, useState} from 'react'
import {StyleSheet} from 'react-native'
import {useSelector} from 'react-redux'
import {MemberListItemCompact} from '@/features/members/rows/MemberListItemCompact'
import {selectCommunityMembersByCommunityId} from '@/model/members/memberSelectors'
import {useMembersListener} from '@/model/members/useGroupMembers'
import type {RootState} from '@/model/store/RootState'
import {useTranslation} from '@/translations/useTranslation'
import {ZorviFilterInput} from '@/ui/inputs/ZorviFilterInput'
import {KeyboardAwareList} from '@/ui/lists/KeyboardAwareList'
import {NewPalette} from '@/ui/look/palette'
import {StyleConstants} from '@/ui/look/styleConstants'
import {NativeModal} from '@/ui/overlays/NativeModal'
import {ZorviTypography} from '@/ui/text/ZorviTypography'
import {findWelcomers} from './welcomers'

type ChooseWelcomerModalProps = {
  communityId: string
  /** Called with the chosen member's id, or '' if none was chosen. */
  onDismiss: (userId: string) => void
  visible: boolean
}

/** Lists leaders, representatives and members with a title. */
export function ChooseWelcomerModal({communityId, onDismiss, visible}: ChooseWelcomerModalProps) {
  const {t} = useTranslation()
  const [searchText, setSearchText] = useState('')
  const members = useSelector((state: RootState) =>
    selectCommunityMembersByCommunityId(state, communityId),
  )
  const candidates = useMemo(() => findWelcomers(members, searchText), [members, searchText])
  useMembersListener(communityId)

  const cancel = () => {
    setSearchText('')
    onDismiss('')
  }
  return (
    <NativeModal
      closeButton
      onDismiss={cancel}
      title={t('adminSettings:chooseGreeter')}
      visible={visible}
    >
      <KeyboardAwareList
        ListEmptyComponent={
          searchText ? (
            <ZorviTypography
              align="center"
              color={NewPalette.grey[500]}
              role="status"
              style={styles.note}
            >
              {t('members:nobodyFound')}
            </ZorviTypography>
          ) : undefined
        }
        ListHeaderComponent={
          <ZorviFilterInput
            label={t('members:searchMembers')}
            onChangeText={setSearchText}
            value={searchText}
          />
        }
        contentContainerStyle={styles.list}
        data={candidates}
        keyExtractor={userId => userId}
        keyboardDismissMode="on-drag"
        keyboardShouldPersistTaps="handled"
        renderItem={({item: userId}) => (
          <MemberListItemCompact
            fetchUserProfile
            fullName={members[userId]?.fullName}
            onPress={() => onDismiss(userId)}
            subtext={members[userId]?.title}
            userId={userId}
          />
        )}
      />
    </NativeModal>
  )
}

const styles = StyleSheet.create({
  list: {gap: 4, padding: StyleConstants.SPACING},
  note: {paddingTop: StyleConstants.SPACING},
})
