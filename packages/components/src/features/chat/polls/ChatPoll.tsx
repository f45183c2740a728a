import {memo, useContext} from 'react'
import {Pressable, StyleSheet, View} from 'react-native'
import {useSelector} from 'react-redux'
import {AnalyticsEvent} from '@/model/analytics/AnalyticsEvent'
import {useLoggingService} from '@/model/analytics/LoggingContext'
import {
  selectUserFullName,
  type UserProfilesRootState,
} from '@/model/auth/profiles/userProfilesSelectors'
import type {PollRecord} from '@/model/chat/chatRecords'
import {ChatScreenContext} from '@/model/chat/ChatScreenContext'
import {useTranslation} from '@/translations/useTranslation'
import {FadingPressable} from '@/ui/buttons/FadingPressable'
import {NewPalette} from '@/ui/look/palette'
import {StyleConstants} from '@/ui/look/styleConstants'
import {useZorviDialogState} from '@/ui/overlays/dialogs/useZorviDialogState'
import {ZorviTypography} from '@/ui/text/ZorviTypography'
import {BubbleSizes} from '../bubbles/bubbleSizes'
import {ConversationActionsContext} from '../bubbles/ConversationActions'
import {MessageBio} from '../bubbles/MessageBio'
import {ThreadTimestamp} from '../bubbles/ThreadTimestamp'
import {listOptions} from './listOptions'
import {PollOptionRow} from './PollOptionRow'
import {PollResults} from './PollResults'
import {usePollVotesQuery} from './pollVotes'

type PollProps = {isSelected: boolean; poll: PollRecord; showTimestamp: boolean}

/** A poll in the message list. */
export const ChatPoll = memo(function ChatPoll({isSelected, poll, showTimestamp}: PollProps) {
  const {t} = useTranslation()
  const {threadType, userId} = useContext(ChatScreenContext)
  const {clearSelection, onPollSelected} = useContext(ConversationActionsContext)
  const {createdAt = 0, createdBy = '', deleted = false} = poll
  const fullName = useSelector((state: UserProfilesRootState) =>
    selectUserFullName(state, createdBy),
  )
  const isUser = createdBy === userId

  return (
    <View style={styles.container}>
      {showTimestamp && <ThreadTimestamp timestamp={createdAt} />}
      <MessageBio
        isUser={isUser}
        threadType={threadType}
        userFullName={fullName}
        userId={createdBy}
      />
      <View style={[styles.place, isUser && styles.own]}>
        <Pressable
          accessible={false}
          onLongPress={deleted ? undefined : () => onPollSelected(poll)}
          onPress={clearSelection}
          style={[styles.card, isSelected && styles.selected]}
        >
          {deleted ? (
            <ZorviTypography color={NewPalette.grey[500]}>{t('polls:deleted')}</ZorviTypography>
          ) : (
            <OpenPoll poll={poll} />
          )}
        </Pressable>
      </View>
    </View>
  )
})

function OpenPoll({poll}: {poll: PollRecord}) {
  const {t} = useTranslation()
  const logger = useLoggingService()
  const [areResultsOpen, openResults, closeResults] = useZorviDialogState()
  const {id: pollId = '', question} = poll
  const {data: votes} = usePollVotesQuery(pollId)
  return (
    <>
      <ZorviTypography variant="body1-semibold">{question}</ZorviTypography>
      <View style={styles.options}>
        {listOptions(poll).map(({optionId, text}) => (
          <PollOptionRow
            key={optionId}
            optionId={optionId}
            pollId={pollId}
            text={text}
            voters={votes?.[optionId] ?? []}
          />
        ))}
      </View>
      <FadingPressable
        hitSlop={12}
        onPress={() => {
          logger.logEvent(AnalyticsEvent.Poll_ViewResults)
          openResults()
        }}
        role="button"
        style={styles.results}
      >
        <ZorviTypography
          color={NewPalette.secondary.base}
          style={styles.link}
          variant="body2-medium"
        >
          {t('polls:viewResults')}
        </ZorviTypography>
      </FadingPressable>
      <PollResults onDismiss={closeResults} poll={poll} visible={areResultsOpen} />
    </>
  )
}

const styles = StyleSheet.create({
  card: {
    borderColor: NewPalette.grey[200],
    borderRadius: BubbleSizes.MESSAGE_BORDER_RADIUS,
    borderWidth: 1,
    gap: 12,
    maxWidth: '100%',
    padding: StyleConstants.SPACING,
    width: BubbleSizes.MESSAGE_MAX_WIDTH,
  },
  container: {paddingBottom: 8, paddingHorizontal: 10, paddingTop: 4},
  link: {textDecorationLine: 'underline'},
  options: {gap: 4},
  own: {alignItems: 'flex-end'},
  place: {alignItems: 'flex-start', marginStart: BubbleSizes.MESSAGE_MARGIN},
  results: {alignSelf: 'center'},
  selected: {backgroundColor: NewPalette.grey[100]},
})
