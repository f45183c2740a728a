import {Linking} from 'react-native'
import {Addresses} from '@/config/settings'
import type {ZorviConfig} from '@/config/ZorviConfig'
import {AnalyticsEvent} from '@/model/analytics/AnalyticsEvent'
import type {LoggingService} from '@/model/analytics/LoggingService'
import {ACTION_SET_CURRENT_THREAD} from '@/model/chat/threadsActions'
import {THREAD_TYPE_EVENT_V2} from '@/model/chat/threadTypes'
import {ActiveEventChanged} from '@/model/events/eventsActions'
import {
  type CommunitiesRootState,
  selectActiveCommunityId,
} from '@/model/groups/communitiesSelectors'
import {ActiveCommunityChanged} from '@/model/groups/groupsActions'
import type {AppDispatch, AppThunk} from '@/model/store/thunk'
import {type LinkOptions, openAppLink} from './links/appLinks'
import {navigateWith} from './navigateWith'
import {type NavigationOptions, RootNavigation} from './RootNavigation'
import type {ParamsOf} from './screenTable'
import {StackRoots} from './stackRoots'

const {navigate} = RootNavigation

type EventParams = {communityId?: string; eventId: string}

/** Makes the group the active one, so that the tab opens on its data. */
const openGroupTab =
  (
    stack: 'EventsStack' | 'GroupSettingsStack' | 'MembersStack' | 'TopicsStack',
    communityId: string,
  ): AppThunk<void, Pick<CommunitiesRootState, 'communities'>> =>
  (dispatch, getState) => {
    const isOtherGroup = selectActiveCommunityId(getState()) !== communityId
    const state = {routes: [{name: 'Home', state: {routes: [{name: stack}]}}]}
    const activate = () => void dispatch(ActiveCommunityChanged(communityId))
    navigateWith(activate, () => RootNavigation.open(state, {isOtherGroup}))
  }

const openHome = (): AppThunk<void, Pick<CommunitiesRootState, 'communities'>> => (_, getState) => {
  if (selectActiveCommunityId(getState())) {
    navigate('Home', {params: {screen: 'TopicsScreen'}, screen: 'TopicsStack'})
  } else navigate('SignedOutStack', {screen: 'LoginScreen'})
}

/** Opens in the events tab, or in the current stack if the user has no group. */
const showEvent = (params: EventParams) => {
  const isTabThere = RootNavigation.isWithinReach('EventsStack')
  if (isTabThere) RootNavigation.openInTab('EventsStack', {name: 'EventScreen', params})
  else navigate('EventScreen', params)
}

const open = (uri: string) => {
  // Fails if no installed app handles the URI, or if the user declines to open it.
  Linking.openURL(uri).catch(() => undefined)
}

/** All navigation from screens goes through here: one operation per destination. */
export class AppZorviNavigation {
  readonly config: ZorviConfig
  readonly #dispatch: AppDispatch

  constructor(config: ZorviConfig, dispatch: AppDispatch) {
    this.config = config
    this.#dispatch = dispatch
  }

  // Only for the web; in the app, signed-out users are already on the login screen.
  goToAuthScreen = () => undefined
  goToDemoStartScreen = () => undefined
  goToGetTheApp = () => undefined

  goBack = () => RootNavigation.goBack()
  openDrawer = () => RootNavigation.openDrawer()

  /** Opens a path of the app. Paths are resolved like links from outside the app. */
  goToDeepLink = (path: string, options?: LinkOptions) =>
    openAppLink(`${this.config.DEEP_LINK_SCHEME || 'zorvi'}://${path}`, options)

  goToExternalUri = (uri: string, _inNewWindow?: boolean) => {
    if (uri) open(uri)
  }

  goToSendFeedback = () => open(`mailto:${Addresses.support}?subject=Zorvi+User+Feedback`)

  goToBenefit_Add = () => navigate('AddBenefitScreen')
  goToContent_Album = (albumId: string) => navigate('CommunityPhotoAlbumScreen', {albumId})
  goToContent_Album_Selectable = (params: {
    albumId: string
    mode: string
    targetAlbumId?: string
  }) => navigate('SelectableAlbumScreen', params)

  /** The members and settings of a chat. */
  goToChatDetails = (threadId: string) => navigate('ChatDetailsScreen', {threadId}, {push: true})
  /** Closes the chat's details and the chat. */
  leaveChat = () => RootNavigation.goBackBy(2)
  goToDirectChats = () => navigate('DirectChatStack', {screen: 'DirectChatSummaryScreen'})
  goToDirectChats_AddMembers = (threadId: string) =>
    navigate('DirectChatStack', {params: {threadId}, screen: 'AddUsersToChatScreen'})
  goToDirectChats_Chat = (threadId: string, threadType: string, options?: NavigationOptions) =>
    this.#dispatch(RootNavigation.navigateToDirectChat(threadId, threadType, options))
  goToDirectChats_New = () => navigate('NewChatScreen')
  goToSupportChat = () => this.#dispatch(RootNavigation.pushSupportChat())

  /** `push` keeps the current screen below the event. */
  goToEvent = ({push, ...params}: EventParams & {inviteId?: string; push?: boolean}) => {
    this.#dispatch(ActiveEventChanged(params.eventId))
    if (push) navigate('EventScreen', params, {push})
    else showEvent(params)
  }
  goToEvent_Add = (params: {communityId?: string} = {}, options?: NavigationOptions) =>
    navigate('AddEventScreen', params, options)
  goToEvent_Duplicate = (params: EventParams) =>
    navigate('EditEventScreen', {...params, isDuplicating: true})
  goToEvent_Edit = (params: EventParams) => navigate('EditEventScreen', params)
  /** Opens on top of the event or the chat, also outside the events tab. */
  goToEvent_MediaAlbum = (params: EventParams) => {
    const isInTab = RootNavigation.isWithinReach('EventMediaAlbumScreen')
    if (isInTab) navigate('EventMediaAlbumScreen', params)
    else navigate('PublicEventMediaAlbumScreen', {eventId: params.eventId})
  }
  goToEventChat = ({communityId, eventId}: EventParams) => {
    this.#dispatch(ACTION_SET_CURRENT_THREAD({threadId: eventId}))
    const thread = {threadId: eventId, threadType: THREAD_TYPE_EVENT_V2}
    navigate('EventChatScreen', {...(communityId && {communityId}), ...thread})
  }

  goToGroupAdmin = () => navigate('GroupAdminStack')
  goToGroupAdmin_BankAccountSettings = () => navigate('BankAccountSettingsScreen')
  goToGroupAdmin_CreateMembershipTier = () => navigate('CreateMembershipTierScreen')
  goToGroupAdmin_Dashboard_PaidMembers = () => navigate('PaidMembersDashboardScreen')
  goToGroupAdmin_Dashboard_Revenue = () => navigate('PaymentsDashboardScreen')
  goToGroupAdmin_EditMembershipTier = (tierId: string) =>
    navigate('EditMembershipTierScreen', {tierId})
  goToGroupAdmin_EmailSettings = () => navigate('EmailSettingsScreen')
  goToGroupAdmin_GroupAppearance = (communityId: string) =>
    navigate('EditCommunityPageScreen', {communityId})
  goToGroupAdmin_GroupAssets = () => navigate('CommunityPhotoAlbumScreen', {albumId: 'all'})
  goToGroupAdmin_Mailchimp = () => navigate('MailchimpSettingsScreen')
  goToGroupAdmin_MemberProfiles = (options?: NavigationOptions) =>
    navigate('IcebreakersScreen', undefined, options)
  goToGroupAdmin_MembershipTierEducationScreen = () => navigate('MembershipTierEducationScreen')
  goToGroupAdmin_PaidMembership = (options?: NavigationOptions) =>
    navigate('PaidMembershipSettingsScreen', undefined, options)
  goToGroupAdmin_PaidMembership_PlanMembers = (params: {planId: string}) =>
    navigate('MembershipPlanMembersScreen', params)
  goToGroupAdmin_Permissions = () => navigate('RolePermissionsScreen')
  goToGroupAdmin_PrivateMemberInfo = () => navigate('PrivateMemberInfoScreen')
  goToGroupAdmin_ViewFeedback = () => navigate('ViewFeedbackAdminScreen')
  goToGroupAdmin_Waiver = () => navigate('WaiverAdminScreen')
  goToGroupAdmin_WelcomeMessaging = () => navigate('WelcomeMessageAdminScreen')

  goToGroup_Events = (communityId: string) =>
    this.#dispatch(openGroupTab('EventsStack', communityId))
  goToGroup_GroupSettings = (communityId: string) =>
    this.#dispatch(openGroupTab('GroupSettingsStack', communityId))
  goToGroup_Members = (communityId: string) =>
    this.#dispatch(openGroupTab('MembersStack', communityId))
  goToGroup_Topics = (communityId: string) =>
    this.#dispatch(openGroupTab('TopicsStack', communityId))

  goToGroupPage = (discoveryCommunityId: string, options?: NavigationOptions) =>
    navigate('GroupPageScreen', {discoveryCommunityId}, options)
  goToGroupSearch = (communityId: string) => navigate('GroupSearchScreen', {communityId})
  goToGroupSettings = () =>
    RootNavigation.reset({routes: [{name: 'Home', params: {screen: 'GroupSettingsStack'}}]})
  goToGroupSettings_WaiverViewScreen = (communityId: string) =>
    navigate('WaiverViewScreen', {communityId})

  goToHome = () => this.#dispatch(openHome())
  goToIntroductionScreen = () => navigate('SignedOutStack', {screen: 'LoginScreen'})
  goToMarketplaceBrowse = () => navigate('DiscoveryStack', {screen: 'GroupDiscoveryScreen'})
  goToNewGroupFlow = (context: string, logger: Pick<LoggingService, 'logEvent'>) => {
    logger.logEvent(AnalyticsEvent.NewGroup_EntryPoint, {context})
    navigate('NewGroupStack', {params: {context}, screen: 'NewGroupFlowScreen'})
  }
  goToReferZorvi = () => navigate('ReferZorviStack', {screen: 'ReferZorviScreen'})

  goToMyEventsScreen = () => navigate('MyEventsStack', {screen: StackRoots.MyEventsStack})
  goToMyEvents_EventDetails = (params: EventParams) => {
    this.#dispatch(ActiveEventChanged(params.eventId))
    navigate('EventScreen', params)
  }

  goToTopic = (
    params: {communityId: string; threadId: string; threadType: string},
    options?: NavigationOptions,
  ) => {
    this.#dispatch(ACTION_SET_CURRENT_THREAD({threadId: params.threadId}))
    navigate('TopicsChatScreen', params, options)
  }
  goToTopics = () => navigate('TopicsStack', {screen: 'TopicsScreen'})
  goToTopics_Add = () => navigate('CreateTopicScreen')

  goToUserProfile = (params: ParamsOf<'ProfileDetail'>) =>
    RootNavigation.navigateToUserProfile(params)

  goToMyAccountScreen = () => navigate('MyAccountStack', {screen: 'MyAccountScreen'})
  goToMyPayments = () => navigate('MyPaymentsScreen')
  goToNotificationCenterScreen = () => navigate('NotificationCenterStack')
  goToNotificationSettingsScreen = () => navigate('NotificationSettingsScreen')
  goToUserSettings_AccountSettingsScreen = () =>
    navigate('MyAccountStack', {screen: 'AccountSettingsScreen'})
  goToUserSettings_ChangeLoginScreen = () =>
    navigate('MyAccountStack', {screen: 'ChangeLoginScreen'})
  goToUserSettings_ChangePasswordScreen = () =>
    navigate('MyAccountStack', {screen: 'ChangePasswordScreen'})
  goToUserSettings_PhoneNumberVerificationCodeScreen = (
    params: ParamsOf<'PhoneNumberVerificationCodeScreen'>,
  ) => navigate('MyAccountStack', {params, screen: 'PhoneNumberVerificationCodeScreen'})
  /** Replaces the code screen, because a code works only once. */
  goToUserSettings_PhoneNumberVerificationConfirmScreen = () =>
    navigate('PhoneNumberVerificationConfirmScreen', {isVerified: true}, {replace: true})
  goToUserSettings_PhoneNumberVerificationScreen = () =>
    navigate('MyAccountStack', {screen: 'PhoneNumberVerificationScreen'})
  /** Closes the confirmation and the phone number screen. */
  leavePhoneVerification = () => RootNavigation.goBackBy(2)
}
