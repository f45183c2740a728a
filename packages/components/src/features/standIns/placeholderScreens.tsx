import {type ParamListBase, type RouteProp, useRoute} from '@react-navigation/native'
import Sprout from 'lucide-react-native/icons/sprout'
import type {ComponentType} from 'react'
import {StyleSheet, View} from 'react-native'
import {useSelector} from 'react-redux'
import {NewZeroStateCard} from '../../ui/cards/NewZeroStateCard'
import {BackButton} from '../../ui/layout/BackButton'
import {MobileHeader} from '../../ui/layout/MobileHeader'
import {ZorviScrollView} from '../../ui/layout/ZorviScrollView'
import {NewPalette} from '../../ui/look/palette'
import {StyleConstants} from '../../ui/look/styleConstants'
import {useTranslation} from '../../ui/translations/useTranslation'
import {selectActiveUserId} from '../auth/authSelectors'
import {AndroidDrawerBehavior} from '../navigation/AndroidDrawerBehavior'
import {MobileTopNav} from '../navigation/MobileTopNav'
import {ScreenTitle} from '../navigation/ScreenTitle'
import {useZorviNavigation} from '../navigation/useZorviNavigation'
import {useAppDispatch} from '../store/useAppDispatch'

/**
 * What will stand in each place that is not built yet. An area that lands takes its lines away and
 * names its screens in navigation/screens.ts.
 */
const promises: Record<string, string> = {
  AccountSettingsScreen: 'How you sign in',
  AddBenefitScreen: 'A new benefit for members',
  AddEventScreen: 'A new event',
  AddUsersToChatScreen: 'More people for a chat',
  BankAccountSettingsScreen: 'Where the group’s money goes',
  BenefitChatScreen: 'The chat about a benefit',
  BenefitDetailsScreen: 'What a benefit offers',
  ChangeLoginScreen: 'A new e-mail address',
  ChangePasswordScreen: 'A new password',
  ChatDetailsScreen: 'People and settings of a chat',
  CollabRequestScreen: 'An event that two groups hold together',
  CommunityPhotoAlbumScreen: 'The photos of an album',
  CreateMembershipTierScreen: 'A new paid membership',
  CreateTopicScreen: 'A new topic',
  DirectChatScreen: 'A chat between people',
  DirectChatSummaryScreen: 'Your chats with people',
  DocumentAddScreen: 'A new page of the group',
  DocumentViewScreen: 'A page of the group',
  DocumentWriteScreen: 'The editor of a group’s page',
  EditEventScreen: 'The editor of an event',
  EditMembershipTierScreen: 'The editor of a paid membership',
  EditPrivateInfoScreen: 'What only the group’s leaders see of you',
  EmailSettingsScreen: 'The group’s weekly e-mail',
  EventChatScreen: 'The chat of an event',
  EventMediaAlbumScreen: 'The photos of an event',
  EventScreen: 'An event, its guests and your answer',
  EventSummaryScreen: 'What the group has planned',
  GroupAdminScreen: 'All that leaders look after',
  GroupDiscoveryScreen: 'Groups near you and groups of your friends',
  GroupFeed_EventChatScreen: 'The chat of an event',
  GroupFeed_EventScreen: 'An event, its guests and your answer',
  GroupFeed_ManageTopicScreen: 'The settings of a topic',
  GroupFeed_TopicScreen: 'The conversation about a topic',
  GroupSearchScreen: 'Questions about the group, answered',
  IcebreakersScreen: 'What members tell about themselves',
  LeaderBoardScreen: 'Who comes most often',
  LinkSettingsScreen: 'Where else to find the group',
  MailchimpSettingsScreen: 'The group’s mailing list',
  ManageBenefitScreen: 'The editor of a benefit',
  ManageTopicScreen: 'The settings of a topic',
  MemberRolesScreen: 'Who does what in the group',
  MembershipPlanMembersScreen: 'The members of a plan',
  MembershipTierEducationScreen: 'What paid memberships are good for',
  MissingPrivateInfoScreen: 'What the group’s leaders need to know of you',
  MyAccountScreen: 'You, as others see you',
  MyEventsScreen: 'Your events in all your groups',
  MyGroupProfileScreen: 'What you tell this group about yourself',
  MyGroupSettingsScreen: 'Your settings in this group',
  MyMembershipScreen: 'Your membership in this group',
  MyPaymentsScreen: 'What you have paid',
  MyProfileEditScreen: 'Your name, photos and interests',
  MySettingsScreen: 'Your settings',
  NewChatScreen: 'A new chat',
  NewGroupFlowScreen: 'A new group, step by step',
  NotificationCenterScreen: 'What you may have missed',
  NotificationSettingsScreen: 'What you want to hear of',
  PaidMembersDashboardScreen: 'How memberships develop',
  PaidMembershipSettingsScreen: 'The group’s paid memberships',
  PaymentsDashboardScreen: 'What the group earns',
  PersonalInvitationScreen: 'An invitation, just for you',
  PhoneNumberVerificationCodeScreen: 'The code that was sent to your phone',
  PhoneNumberVerificationConfirmScreen: 'Your verified phone number',
  PhoneNumberVerificationScreen: 'Your phone number',
  PrivateMemberInfoScreen: 'What the group asks its members in private',
  ProfileDetail: 'A member of the group',
  PublicEventChatScreen: 'The chat of an event',
  PublicEventMediaAlbumScreen: 'The photos of an event',
  PublicEventScreen: 'An event that is open to you',
  ReferZorviScreen: 'A good word for Zorvi',
  RolePermissionsScreen: 'Who may do what',
  SelectableAlbumScreen: 'Photos to choose from',
  TopicsChatScreen: 'The conversation about a topic',
  TopicsScreen: 'What the group talks about',
  ViewFeedbackAdminScreen: 'What members say about the group',
  WaiverAdminScreen: 'What members sign',
  WaiverScreen: 'What to sign before you take part',
  WaiverViewScreen: 'What you have signed',
  WelcomeMessageAdminScreen: 'The first words to new members',
}

const tabTitles: Record<string, 'events' | 'topics'> = {
  EventSummaryScreen: 'events',
  TopicsScreen: 'topics',
}

function Preview({name}: {name: string}) {
  const {params} = useRoute<RouteProp<ParamListBase>>()
  const details = Object.entries(params ?? {})
    .filter(([, value]) => typeof value !== 'object')
    .map(([key, value]) => `${key}: ${value}`)
  return (
    <NewZeroStateCard
      body={details.join('\n')}
      image={<Sprout color={NewPalette.primary.base} size={40} />}
      title={promises[name]}
    />
  )
}

/** The first screen of a group's tab. */
function TabPlaceholder({name}: {name: string}) {
  const title = tabTitles[name]
  return (
    <View style={styles.screen}>
      <MobileTopNav />
      {name === 'TopicsScreen' && <AndroidDrawerBehavior />}
      <ZorviScrollView contentContainerStyle={styles.content}>
        {title && <ScreenTitle screen={title} />}
        <Preview name={name} />
      </ZorviScrollView>
    </View>
  )
}

function DiscoveryPlaceholder() {
  const dispatch = useAppDispatch()
  const navigation = useZorviNavigation()
  const {t} = useTranslation()
  return (
    <View style={styles.screen}>
      <MobileTopNav
        left={<BackButton onPress={() => dispatch(navigation.openDrawer())} />}
        style={styles.plainBar}
        title={t('groupDiscovery:discover')}
        titleStyle={styles.title}
      />
      <AndroidDrawerBehavior />
      <View style={styles.content}>
        <Preview name="GroupDiscoveryScreen" />
      </View>
    </View>
  )
}

function Placeholder({name}: {name: string}) {
  const isSignedIn = useSelector(selectActiveUserId) !== ''
  if (name in tabTitles) return <TabPlaceholder name={name} />
  if (name === 'GroupDiscoveryScreen' && isSignedIn) return <DiscoveryPlaceholder />
  return (
    <View style={styles.screen}>
      <MobileHeader left={name !== 'LoginScreen' && <BackButton />} underline />
      <View style={styles.content}>
        <Preview name={name} />
      </View>
    </View>
  )
}

const placeholders = new Map<string, ComponentType>()

/** Stands for a screen whose area is not built yet; the same component each time. */
export const placeholderFor = (name: string) => {
  const known = placeholders.get(name)
  if (known) return known
  const PlaceholderScreen = () => <Placeholder name={name} />
  placeholders.set(name, PlaceholderScreen)
  return PlaceholderScreen
}

const styles = StyleSheet.create({
  content: {gap: StyleConstants.SPACING, padding: StyleConstants.SPACING},
  plainBar: {borderBottomWidth: 0},
  screen: {backgroundColor: NewPalette.bg, flex: 1},
  title: {fontSize: 20, fontWeight: '600'},
})
