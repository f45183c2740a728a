import Plus from 'lucide-react-native/icons/plus'
import {Keyboard} from 'react-native'
import {useSelector} from 'react-redux'
import {InviteMembersMenu} from '@/features/invites/menu/InviteMembersMenu'
import {AnalyticsEvent} from '@/model/analytics/AnalyticsEvent'
import {IncrementUserInteraction} from '@/model/analytics/counters'
import {useLoggingService} from '@/model/analytics/LoggingContext'
import {selectActiveCommunityId} from '@/model/groups/communitiesSelectors'
import {useZorviNavigation} from '@/model/navigation/useZorviNavigation'
import {useAppDispatch} from '@/model/store/useAppDispatch'
import {titleCase} from '@/translations/textHelpers'
import {useTranslation} from '@/translations/useTranslation'
import {NewZorviButton} from '@/ui/buttons/NewZorviButton'
import {useZorviDialogState} from '@/ui/overlays/dialogs/useZorviDialogState'
import {TestId} from '@/ui/testIds/TestId'

const labels = {
  events: 'events:addEvent',
  members: 'invites:invite',
  topics: 'topics:addTopic',
} as const

/** Adds an event, a member or a topic, depending on the group tab. */
export function AddFab({screen}: {screen: keyof typeof labels}) {
  const communityId = useSelector(selectActiveCommunityId)
  const dispatch = useAppDispatch()
  const logger = useLoggingService()
  const navigation = useZorviNavigation()
  const {t} = useTranslation()
  const [isInviting, startInviting, stopInviting] = useZorviDialogState()

  const add = {
    events: () => {
      logger.logEvent(AnalyticsEvent.FAB_ADD_EVENT)
      navigation.goToEvent_Add({communityId})
    },
    members: () => {
      logger.logEvent(AnalyticsEvent.FAB_ADD_MEMBERS)
      void dispatch(IncrementUserInteraction(AnalyticsEvent.MEMBER_ADD_MORE))
      startInviting()
    },
    topics: () => {
      logger.logEvent(AnalyticsEvent.FAB_ADD_TOPIC)
      navigation.goToTopics_Add()
    },
  }

  return (
    <>
      <NewZorviButton
        IconLeft={Plus}
        label={titleCase(t(labels[screen]))}
        onPress={() => {
          Keyboard.dismiss()
          add[screen]()
        }}
        size="medium"
        testID={screen === 'events' ? TestId.Events_New : 'add-fab'}
      />
      {screen === 'members' && (
        <InviteMembersMenu context="membersTab" onDismiss={stopInviting} visible={isInviting} />
      )}
    </>
  )
}
