import {useMutation} from '@tanstack/react-query'
import {useContext} from 'react'
import {StyleSheet, View} from 'react-native'
import {AnalyticsEvent} from '@/model/analytics/AnalyticsEvent'
import {IncrementUserInteraction} from '@/model/analytics/counters'
import {useLoggingService} from '@/model/analytics/LoggingContext'
import {ChatScreenContext} from '@/model/chat/ChatScreenContext'
import {FirebaseJoinConversation} from '@/model/chat/participation'
import {refusalKey} from '@/model/data/calls/refusals'
import {useAppDispatch} from '@/model/store/useAppDispatch'
import {t} from '@/translations/translate'
import {NewZorviButton} from '@/ui/buttons/NewZorviButton'
import {NewPalette} from '@/ui/look/palette'
import {StyleConstants} from '@/ui/look/styleConstants'
import {useShowSnackbar} from '@/ui/overlays/snackbar/useShowSnackbar'
import {TestId} from '@/ui/testIds/TestId'
import {ZorviTypography} from '@/ui/text/ZorviTypography'
import {EventRsvpGate} from './EventRsvpGate'

/** Replaces the text input for users who haven't joined. */
export function JoinArea() {
  return (
    <View style={styles.area}>
      <EventRsvpGate>
        <JoinButton />
      </EventRsvpGate>
    </View>
  )
}

function JoinButton() {
  const dispatch = useAppDispatch()
  const logger = useLoggingService()
  const showSnackbar = useShowSnackbar()
  const {communityId, threadId, threadType, userId} = useContext(ChatScreenContext)
  const join = useMutation({
    mutationFn: () => FirebaseJoinConversation(userId, communityId, threadId, threadType),
    networkMode: 'always',
    onError: error =>
      showSnackbar({text: t(refusalKey(error) ?? 'chats:joinFailed'), variant: 'danger'}),
    onMutate: () => {
      logger.logEvent(AnalyticsEvent.CHAT_JOINED, {threadId, threadType})
      void dispatch(IncrementUserInteraction('Conversations_Joined'))
    },
  })
  return (
    <>
      <NewZorviButton
        // Stays busy until the membership has loaded, when the text input replaces the button.
        busy={join.isPending || join.isSuccess}
        label={t('chats:joinDiscussion')}
        onPress={() => join.mutate()}
        size="medium"
        testID={TestId.Chat_JoinDiscussion}
        width="100%"
      />
      <ZorviTypography align="center" color={NewPalette.grey[500]} variant="body2-regular">
        {t('chats:joinHint')}
      </ZorviTypography>
    </>
  )
}

const styles = StyleSheet.create({
  area: {
    alignSelf: 'center',
    gap: StyleConstants.SPACING / 2,
    maxWidth: 500,
    padding: StyleConstants.SPACING,
    width: '100%',
  },
})
