import ChevronDown from 'lucide-react-native/icons/chevron-down'
import ChevronRight from 'lucide-react-native/icons/chevron-right'
import {useContext, useState} from 'react'
import {Pressable, StyleSheet, View} from 'react-native'
import {useSelector} from 'react-redux'
import {UserProfileModal} from '@/features/members/memberModals'
import {MemberListItemCompact} from '@/features/members/rows/MemberListItemCompact'
import type {PollRecord} from '@/model/chat/chatRecords'
import {ChatScreenContext} from '@/model/chat/ChatScreenContext'
import {ThreadTypeUtils} from '@/model/chat/threadTypes'
import {selectCommunityMember} from '@/model/groups/communitiesSelectors'
import type {RootState} from '@/model/store/RootState'
import {isolateRightToLeft} from '@/translations/rightToLeft'
import {useTranslation} from '@/translations/useTranslation'
import {useContentDimensions} from '@/ui/layout/ContentDimensions'
import {NewPalette} from '@/ui/look/palette'
import {StyleConstants} from '@/ui/look/styleConstants'
import {ViewStyles} from '@/ui/look/viewStyles'
import {ZorviContextualMenu} from '@/ui/overlays/menus/ZorviContextualMenu'
import {ZorviTypography} from '@/ui/text/ZorviTypography'
import {listOptions} from './listOptions'
import {usePollVotesQuery, type Voter} from './pollVotes'

type ResultsProps = {onDismiss: () => void; poll: PollRecord; visible: boolean}

/** Lists the voters of each option. */
export function PollResults({onDismiss, poll, visible}: ResultsProps) {
  const {t} = useTranslation()
  const {matchXs} = useContentDimensions()
  const {communityId} = useContext(ChatScreenContext)
  const {data: votes} = usePollVotesQuery(poll.id ?? '', {enabled: visible})
  const [shownUserId, setShownUserId] = useState('')
  return (
    <>
      <ZorviContextualMenu
        accessibilityLabel={t('polls:results')}
        onDismiss={onDismiss}
        style={!matchXs && styles.narrow}
        visible={visible}
      >
        <View style={styles.content}>
          <ZorviTypography role="heading" variant="title2-semibold">
            {t('polls:results')}
          </ZorviTypography>
          {listOptions(poll).map(({optionId, text}) => (
            <VoteList
              key={optionId}
              onProfileSelected={setShownUserId}
              text={text}
              votes={votes?.[optionId] ?? []}
            />
          ))}
        </View>
      </ZorviContextualMenu>
      <UserProfileModal
        contextCommunityId={communityId}
        onDismiss={() => setShownUserId('')}
        userId={shownUserId}
        visible={shownUserId !== ''}
      />
    </>
  )
}

type VoteListProps = {
  onProfileSelected: (userId: string) => void
  text: string
  votes: readonly Voter[]
}

const maxExpandedVotes = 5

function VoteList({onProfileSelected, text, votes}: VoteListProps) {
  const {t} = useTranslation()
  const [isExpanded, setIsExpanded] = useState(votes.length <= maxExpandedVotes)
  const Chevron = isExpanded ? ChevronDown : ChevronRight
  return (
    <View>
      <Pressable
        aria-expanded={isExpanded}
        onPress={() => setIsExpanded(!isExpanded)}
        role="button"
        style={styles.header}
      >
        <ZorviTypography style={styles.text} variant="body1-medium">
          {isolateRightToLeft(text)}・{t('polls:votes', {count: votes.length})}
        </ZorviTypography>
        {votes.length > 0 && <Chevron color={NewPalette.fg} size={20} />}
      </Pressable>
      {isExpanded &&
        votes.map(voter => (
          <VoterRow key={voter.userId} onPress={onProfileSelected} voter={voter} />
        ))}
    </View>
  )
}

function VoterRow({onPress, voter}: {onPress: (userId: string) => void; voter: Voter}) {
  const {userId} = voter
  const {communityId, threadType} = useContext(ChatScreenContext)
  const member = useSelector((state: RootState) =>
    selectCommunityMember(state, communityId, userId),
  )
  return (
    <MemberListItemCompact
      fetchUserProfile={!ThreadTypeUtils.IsCommunityBased(threadType)}
      fullName={member?.fullName || voter.fullName}
      onPress={() => onPress(userId)}
      photoUrl={member?.profilePhotoUrl || voter.profilePhotoUrl}
      userId={userId}
    />
  )
}

const styles = StyleSheet.create({
  content: {gap: StyleConstants.SPACING, padding: StyleConstants.SPACING * 1.5},
  header: {...ViewStyles.Row, justifyContent: 'flex-start', paddingVertical: 4},
  narrow: {width: 450},
  text: {flexShrink: 1},
})
