/*
 * Shows the form for a new group conversation and creates it. The name, visibility and roles are
 * local state, while the chosen members come from the picker context that the outer component
 * provides. Pressing the button checks the name, creates the chat on the service, enters the new
 * thread in the store as joined, and then leaves the form for the conversation. The store is
 * filled only after creation succeeds, because the thread id comes from that call.
 */
import EyeOff from 'lucide-react-native/icons/eye-off'
import Eye from 'lucide-react-native/icons/eye'
import Plus from 'lucide-react-native/icons/plus'
import {useContext, useState} from 'react'
import {StyleSheet, View} from 'react-native'
import {NewZorviButton} from '../../ui/buttons/NewZorviButton'
import {NewZorviSelect} from '../../ui/inputs/NewZorviSelect'
import {NewZorviTextInput} from '../../ui/inputs/NewZorviTextInput'
import {BackButton} from '../../ui/layout/BackButton'
import {MobileHeader} from '../../ui/layout/MobileHeader'
import {SharedStyles} from '../../ui/layout/SharedStyles'
import {StickyBottomView} from '../../ui/layout/StickyBottomView'
import {ZorviContainer} from '../../ui/layout/ZorviContainer'
import {ZorviScrollView} from '../../ui/layout/ZorviScrollView'
import {StyleConstants} from '../../ui/look/styleConstants'
import {useShowSnackbar} from '../../ui/overlays/useShowSnackbar'
import {TestId} from '../../ui/testIds/TestId'
import {ZorviTypography} from '../../ui/text/ZorviTypography'
import {useTranslation} from '../../ui/translations/useTranslation'
import {AnalyticsEvent} from '../analytics/AnalyticsEvent'
import {IncrementUserInteraction} from '../analytics/counters'
import {useLoggingService} from '../analytics/LoggingContext'
import {createCommunityChat} from '../chat/membership'
import {ACTION_SET_THREAD_STATE, ACTION_UPDATE_THREAD} from '../chat/threadsActions'
import {ChatSubType, THREAD_TYPE_COMMUNITY, THREAD_TYPE_COMMUNITY_V2} from '../chat/threadTypes'
import {CommunityContext} from '../groups/CommunityContext'
import {
  MemberAndRolePickerContext,
  MemberAndRolePickerContextProvider,
} from '../members/picker/MemberAndRolePickerContext'
import {ManageMembers} from '../members/picker/ManageMembers'
import {useZorviNavigation} from '../navigation/useZorviNavigation'
import {RoleSelector} from '../roles/picker/RoleSelector'
import {useAppDispatch} from '../store/useAppDispatch'

/**
 * Counted after trimming, in UTF-16 units as string length does.
 */
const shortestName = 3

/**
 * The provider has to stand above CreateTopic: a component cannot read, through useContext, a
 * provider that it renders itself.
 */
export function CreateTopicScreen() {
  return (
    <MemberAndRolePickerContextProvider>
      <CreateTopic />
    </MemberAndRolePickerContextProvider>
  )
}

/** Starts a conversation for the whole group, or for some of it. */
function CreateTopic() {
  const dispatch = useAppDispatch()
  const logger = useLoggingService()
  const navigation = useZorviNavigation()
  const showSnackbar = useShowSnackbar()
  const {communityId} = useContext(CommunityContext)
  // The picks are grouped by member type. This form uses the threadParticipant group, and the
  // memberType given to ManageMembers below has to name the same one, or the picks would not reach
  // the new chat.
  const [{userIds}] = useContext(MemberAndRolePickerContext)
  const {t} = useTranslation()
  const [isBusy, setIsBusy] = useState(false)
  const [isPrivate, setIsPrivate] = useState(false)
  const [name, setName] = useState('')
  const [roleIds, setRoleIds] = useState<string[]>([])
  // Holds the error back until the first press. From then on it follows the typing, and disappears
  // as soon as the name is long enough.
  const [wasTried, setWasTried] = useState(false)
  // Both the check and the stored name use the trimmed text. A name typed as '  ab ' becomes 'ab',
  // which has length 2 and is refused; 'abc' has length 3 and passes.
  const title = name.trim()
  const isTooShort = title.length < shortestName

  // Handles its own failures, so the button can drop the promise with void. Everything awaited
  // stands inside the try.
  const create = async () => {
    setWasTried(true)
    // Returns before the busy flag is set, so a refused name leaves the button ready for the next
    // press.
    if (isTooShort) return
    setIsBusy(true)
    // The privacy choice sets two values that have to agree: a private topic takes the V2 thread
    // type with the PRIVATE subtype, a public one the plain community type with an empty subtype.
    const threadSubType = isPrivate ? ChatSubType.PRIVATE : ''
    const threadType = isPrivate ? THREAD_TYPE_COMMUNITY_V2 : THREAD_TYPE_COMMUNITY
    try {
      // An empty list of roles is sent as undefined. The participants are copied into an array,
      // and picking nobody gives an empty one.
      const threadId = await createCommunityChat({
        chatSubType: threadSubType,
        communityId,
        logger,
        roleIds: roleIds.length > 0 ? roleIds : undefined,
        title,
        userIds: [...(userIds.threadParticipant ?? [])],
      })
      logger.logEvent(AnalyticsEvent.CHAT_CREATED, {threadId, threadType})
      // Enters the thread locally, so that the store knows its name and type before the
      // conversation opens. The subtype key is added for a private topic alone; a public thread
      // goes in without that key rather than with an empty one.
      const thread = {communityId, name: title, threadId, threadType}
      dispatch(
        ACTION_UPDATE_THREAD({
          communityId,
          thread: isPrivate ? {...thread, threadSubType: ChatSubType.PRIVATE} : thread,
          threadId,
        }),
      )
      // Marks the creator as a member in the local state, under the same thread id as the update
      // above.
      dispatch(ACTION_SET_THREAD_STATE({joined: true, threadId}))
      void dispatch(IncrementUserInteraction('Conversations_Created'))
      // The form is closed first and the conversation opened 100 ms later, so that going back from
      // the conversation does not lead to the finished form. The timer is not awaited: the busy
      // flag falls before it fires, and the catch below does not cover its callback.
      navigation.goBack()
      // The list lies beneath the new conversation.
      setTimeout(() => dispatch(navigation.goToTopic({communityId, threadId, threadType})), 100)
    } catch (error) {
      // The form's state is left as it was, so the name, roles and members are still there after
      // the message.
      logger.logError(error, 'createTopic', {communityId})
      showSnackbar({text: t('shared:genericError'), variant: 'danger'})
    }
    // Reached after success and failure alike, since the catch does not rethrow.
    setIsBusy(false)
  }
  return (
    <View style={SharedStyles.screenContainer}>
      <MobileHeader left={<BackButton />} title={t('topics:createTopic')} />
      <ZorviScrollView
        contentContainerStyle={styles.content}
        keyboardShouldPersistTaps="handled"
        testID={TestId.Topics_CreateScrollView}
      >
        <ZorviContainer maxWidth={500} style={styles.form}>
          <NewZorviTextInput
            error={wasTried && isTooShort && t('topics:createNameErrorTwo')}
            label={t('topics:topicName')}
            onChangeText={setName}
            placeholder={t('topics:topicNamePlaceholder')}
            returnKeyType="done"
            testID={TestId.Topics_NameInput}
            value={name}
          />
          <ZorviTypography variant="body1-medium">{t('permissions:visibility')}</ZorviTypography>
          <NewZorviSelect
            onChange={chosen => {
              // Going back to public also drops the chosen roles. The role selector is hidden
              // then, and roles left in the state would still be sent with a public topic. The
              // chosen members stay, because their list is shown for both kinds.
              setIsPrivate(chosen)
              if (!chosen) setRoleIds([])
            }}
            options={[
              {
                Icon: Eye,
                label: t('topics:publicTopic'),
                subLabel: t('topics:publicTopicHelperText'),
                testID: TestId.Topics_Public,
                value: false,
              },
              {
                Icon: EyeOff,
                label: t('topics:privateTopic'),
                subLabel: t('topics:privateTopicHelperText'),
                testID: TestId.Topics_Private,
                value: true,
              },
            ]}
            testID={TestId.Topics_PrivateSwitch}
            title={t('permissions:visibility')}
            value={isPrivate}
          />
          {isPrivate && (
            <RoleSelector
              Icon={Plus}
              description={t('roles:selectRole')}
              onChange={setRoleIds}
              testID={TestId.RoleSelector_Open}
              title={t('roles:title')}
              value={roleIds}
            />
          )}
          <ManageMembers
            description={t('topics:addParticipantsExplainerText')}
            expanded
            memberType="threadParticipant"
            members={userIds.threadParticipant}
          />
        </ZorviContainer>
      </ZorviScrollView>
      <StickyBottomView>
        <View style={styles.bar}>
          <NewZorviButton
            busy={isBusy}
            label={t('topics:createTopic')}
            onPress={() => void create()}
            size="large"
            testID={TestId.Topics_CreateTopicButton}
          />
        </View>
      </StickyBottomView>
    </View>
  )
}

/**
 * The scroll content ends with 160 of empty space, so the last field can be scrolled well clear of
 * the bottom bar.
 */
const styles = StyleSheet.create({
  bar: {padding: StyleConstants.SPACING},
  content: {paddingBottom: 160},
  form: {gap: StyleConstants.SPACING, padding: StyleConstants.SPACING},
})
