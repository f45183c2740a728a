import {ZorviRoutes as Routes} from '../../navigation/ZorviRoutes'

export type LinkTarget = {
  /** What the screen gets beside the ids of the path. */
  params?: Record<string, boolean | string>
  pattern: string
  /** The navigators from the outermost one, then the screen. */
  screens: string[]
}

/** Stands for the place of a person's own areas: beside the group's topics, or without a group. */
export const personalPlace = '(personal)'

const screensAt =
  (...navigators: string[]) =>
  (screen: string, patterns: string[] | string, params?: LinkTarget['params']): LinkTarget[] =>
    [patterns].flat().map(pattern => ({params, pattern, screens: [...navigators, screen]}))

const discovery = screensAt('DiscoveryStack')
const events = screensAt('Home', 'EventsStack')
const feed = screensAt('Home', 'GroupFeedStack')
const group = screensAt('Home', 'GroupSettingsStack')
const groupAdmin = screensAt('Home', 'GroupSettingsStack', 'GroupAdminStack')
const members = screensAt('Home', 'MembersStack')
const topics = screensAt('Home', 'TopicsStack')
const directChats = screensAt(personalPlace, 'DirectChatStack')
const myAccount = screensAt(personalPlace, 'MyAccountStack')
const myEvents = screensAt(personalPlace, 'MyEventsStack')
const inbox = screensAt(personalPlace, 'NotificationCenterStack')

/**
 * Which screen a path opens. A screen's first pattern is the one that the address bar shows. The
 * order doesn't matter: a fixed word wins over an id.
 */
export const LinkTable: LinkTarget[] = [
  ...discovery('GroupDiscoveryScreen', Routes.FindGroups),
  ...discovery('GroupPageScreen', '/g/:discoveryCommunityId'),
  ...discovery('PublicEventScreen', Routes.Event_PublicDetails),
  ...discovery('PublicEventChatScreen', '/event/:threadId/chat'),
  ...discovery('PublicEventMediaAlbumScreen', Routes.Event_MediaAlbum_PersonalEvent),

  ...events('EventSummaryScreen', Routes.Events),
  ...events('AddEventScreen', Routes.Events_Add),
  ...events('EventScreen', [Routes.Event_Details, Routes.Event_DraftDetails]),
  ...events('EditEventScreen', [Routes.Event_Edit, Routes.Event_DraftEdit]),
  ...events('EditEventScreen', Routes.Event_Duplicate, {isDuplicating: true}),
  ...events('EventChatScreen', '/events/:communityId/:threadId/chat'),
  ...events('EventMediaAlbumScreen', Routes.Event_MediaAlbum),
  ...events('CollabRequestScreen', Routes.Event_Collab_Request),

  ...feed('GroupFeedScreen', Routes.GroupFeed),
  ...feed('GroupFeed_EventScreen', Routes.GroupFeed_Event),
  ...feed('GroupFeed_ManageTopicScreen', Routes.GroupFeed_ManageTopic),
  ...feed('GroupFeed_TopicScreen', Routes.GroupFeed_Topic),

  ...group('GroupSettingsScreen', [
    Routes.GroupSettings,
    Routes.Benefits,
    '/groupSettings/:communityId/pages',
  ]),
  ...group('AddBenefitScreen', Routes.Benefits_Add),
  ...group('BenefitChatScreen', Routes.Benefits_Chat),
  ...group('BenefitDetailsScreen', Routes.Benefits_Details),
  ...group('ManageBenefitScreen', Routes.Benefits_Edit),
  ...group('CommunityPhotoAlbumScreen', [Routes.GroupSettings_Album, Routes.Content_Album]),
  ...group('SelectableAlbumScreen', [
    '/groupSettings/:communityId/album/:albumId/:mode',
    '/content/:communityId/album/:albumId/:mode',
  ]),
  ...group('DocumentAddScreen', Routes.GroupSettings_Page_Add),
  ...group('DocumentViewScreen', Routes.GroupSettings_Page),
  ...group('DocumentWriteScreen', Routes.GroupSettings_Page_Edit),
  ...group('WaiverViewScreen', Routes.GroupSettings_WaiverView),

  ...groupAdmin('GroupAdminScreen', Routes.GroupAdmin),
  ...groupAdmin('BankAccountSettingsScreen', Routes.GroupAdmin_BankAccountSettings),
  ...groupAdmin('CreateMembershipTierScreen', Routes.GroupAdmin_CreateMembershipTier),
  ...groupAdmin('EditMembershipTierScreen', Routes.GroupAdmin_EditMembershipTier),
  ...groupAdmin('EmailSettingsScreen', Routes.GroupAdmin_EmailNewsletter),
  ...groupAdmin('IcebreakersScreen', '/groupSettings/:communityId/profiles'),
  ...groupAdmin('LinkSettingsScreen', Routes.GroupAdmin_LinkSettings),
  ...groupAdmin('MemberRolesScreen', Routes.GroupAdmin_Roles),
  ...groupAdmin(
    'MembershipPlanMembersScreen',
    '/groupSettings/:communityId/membership/list/:planId',
  ),
  ...groupAdmin('MembershipTierEducationScreen', Routes.GroupAdmin_MembershipTierEducation),
  ...groupAdmin('PaidMembersDashboardScreen', Routes.GroupAdmin_Dashboard_PaidMembers),
  ...groupAdmin('PaidMembershipSettingsScreen', Routes.GroupAdmin_PaidMemberships),
  ...groupAdmin('PrivateMemberInfoScreen', Routes.GroupAdmin_PrivateMemberInfo),
  ...groupAdmin('RolePermissionsScreen', Routes.GroupAdmin_Permissions),
  ...groupAdmin('ViewFeedbackAdminScreen', Routes.GroupAdmin_ViewFeedback),
  ...groupAdmin('WaiverAdminScreen', Routes.GroupAdmin_WaiverEdit),
  ...groupAdmin('WelcomeMessageAdminScreen', Routes.GroupAdmin_WelcomeMessage),

  ...members('MembersScreen', [Routes.Members, Routes.Members_EmailInvite]),
  ...members('LeaderBoardScreen', Routes.Members_CheckinLeaderboard),
  ...members('ProfileDetail', '/members/:communityId/:userId'),

  ...topics('TopicsScreen', Routes.Topics),
  ...topics('CreateTopicScreen', Routes.Topics_Add),
  ...topics('ManageTopicScreen', Routes.Topics_Edit),
  ...topics('TopicsChatScreen', Routes.Topics_Thread),

  ...directChats('DirectChatSummaryScreen', Routes.DirectChats),
  ...directChats('DirectChatScreen', Routes.DirectChats_Chat),
  ...directChats('NewChatScreen', Routes.DirectChats_New),

  ...myAccount('MyAccountScreen', Routes.MyAccount),
  ...myAccount('AccountSettingsScreen', Routes.MyAccount_Auth),
  ...myAccount('ChangeLoginScreen', Routes.MyAccount_Auth_ChangeLogin),
  ...myAccount('ChangePasswordScreen', Routes.MyAccount_Auth_ChangePassword),
  ...myAccount('EditPrivateInfoScreen', [
    Routes.MyAccount_GroupSettings_PrivateInfo,
    '/userProfile/:communityId/editPrivateInfo',
  ]),
  ...myAccount('MyGroupProfileScreen', Routes.MyAccount_GroupSettings_Profile),
  ...myAccount('MyGroupSettingsScreen', Routes.MyAccount_GroupSettings),
  ...myAccount('MyMembershipScreen', Routes.MyAccount_GroupSettings_Membership),
  ...myAccount('MyPaymentsScreen', Routes.MyAccount_Payments),
  ...myAccount('MyProfileEditScreen', Routes.MyAccount_ProfileEdit),
  ...myAccount('MySettingsScreen', Routes.MyAccount_Settings),
  ...myAccount('NotificationSettingsScreen', Routes.MyAccount_Notifications),
  ...myAccount('PhoneNumberVerificationScreen', Routes.MyAccount_PhoneNumberVerification),
  ...myAccount('PhoneNumberVerificationCodeScreen', Routes.MyAccount_PhoneNumberVerificationCode),
  ...myAccount(
    'PhoneNumberVerificationConfirmScreen',
    Routes.MyAccount_PhoneNumberVerificationConfirm,
  ),

  ...myEvents('MyEventsScreen', Routes.MyEvents),
  ...myEvents('AddEventScreen', Routes.MyEvents_Event_Add),
  ...myEvents('EventScreen', Routes.MyEvents_Event_Details),
  ...myEvents('EditEventScreen', Routes.MyEvents_Event_Edit),
  ...myEvents('EditEventScreen', Routes.MyEvents_Event_Duplicate, {isDuplicating: true}),

  ...inbox('NotificationCenterScreen', [Routes.NotificationCenter, '/notificationCenter']),

  ...screensAt('InviteStack')('PersonalInvitationScreen', Routes.PersonalInvitationScreen),
  ...screensAt('NewGroupStack')('NewGroupFlowScreen', Routes.NewGroup),
  ...screensAt('ReferZorviStack')('ReferZorviScreen', Routes.ReferZorvi),
  // Whoever opens these has the app and is signed in.
  ...screensAt()('Home', [Routes.Home, Routes.GetTheApp, Routes.Login]),
]
