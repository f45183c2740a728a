/** Fills ids into a path; one that holds a slash or a percent sign stays one segment. */
const path = (words: TemplateStringsArray, ...ids: string[]) =>
  String.raw({raw: words}, ...ids.map(encodeURIComponent))

type EventIds = {communityId?: string; eventId: string}

/**
 * The paths that screens open, and that invitations and notifications carry. An event of no group
 * has paths of its own.
 */
export const ZorviLinks = {
  Benefits: (communityId: string) => path`/benefits/${communityId}`,
  Benefits_Add: (communityId: string) => path`/benefits/${communityId}/add`,
  Benefits_Chat: (communityId: string, benefitId: string) =>
    path`/benefits/${communityId}/${benefitId}/chat`,
  Benefits_Details: (communityId: string, benefitId: string) =>
    path`/benefits/${communityId}/${benefitId}`,
  Benefits_Edit: (communityId: string, benefitId: string) =>
    path`/benefits/${communityId}/${benefitId}/edit`,
  Content_Album: (communityId: string, albumId: string) =>
    path`/content/${communityId}/album/${albumId}`,
  Content_Album_RemovePhotos: (communityId: string, albumId: string) =>
    path`/content/${communityId}/album/${albumId}/remove`,
  DirectChats: () => '/directs',
  DirectChats_Chat: (threadId: string) => path`/directs/${threadId}`,
  DirectChats_New: () => '/directs/new',
  Events: (communityId: string) => path`/events/${communityId}`,
  Events_Add: (communityId?: string) =>
    communityId ? path`/events/${communityId}/add` : '/myEvents/add',
  Event_Attendance: (communityId: string, eventId: string) =>
    path`/events/${communityId}/${eventId}/attendance`,
  Event_Attendance_Search: (communityId: string, eventId: string) =>
    path`/events/${communityId}/${eventId}/attendance/search`,
  Event_Chat: (communityId: string | undefined, eventId: string) =>
    communityId ? path`/events/${communityId}/${eventId}/chat` : path`/event/${eventId}/chat`,
  Events_Collab_Request: ({communityId, eventId}: {communityId: string; eventId: string}) =>
    path`/events/${communityId}/${eventId}/collab`,
  Event_Details: (communityId: string | undefined, eventId: string, inviteId?: string) =>
    (communityId ? path`/events/${communityId}/${eventId}` : path`/event/${eventId}`) +
    (inviteId ? path`?inviteId=${inviteId}` : ''),
  Event_Duplicate: (communityId: string | undefined, eventId: string) =>
    communityId
      ? path`/events/${communityId}/${eventId}/duplicate`
      : path`/myEvents/${eventId}/duplicate`,
  Event_Edit: (communityId: string | undefined, eventId: string) =>
    communityId ? path`/events/${communityId}/${eventId}/edit` : path`/myEvents/${eventId}/edit`,
  Event_MediaAlbum: ({communityId, eventId}: EventIds) =>
    communityId ? path`/events/${communityId}/${eventId}/media` : path`/event/${eventId}/media`,
  FindGroups: () => '/g',
  GetTheApp: () => '/install',
  GroupAdmin: (communityId: string) => path`/groupSettings/${communityId}/admin`,
  GroupAdmin_BankAccountSettings: (communityId: string) =>
    path`/groupSettings/${communityId}/payments/bank`,
  GroupAdmin_EmailNewsletter: (communityId: string) =>
    path`/groupSettings/${communityId}/newsletter`,
  GroupAdmin_MembershipTierEducation: (communityId: string) =>
    path`/groupSettings/${communityId}/membership/education`,
  GroupAdmin_CreateMembershipTier: (communityId: string) =>
    path`/groupSettings/${communityId}/membership/new`,
  GroupAdmin_LinkSettings: (communityId: string) => path`/groupSettings/${communityId}/links`,
  GroupAdmin_Permissions: (communityId: string) => path`/groupSettings/${communityId}/permissions`,
  GroupAdmin_PrivateMemberInfo: (communityId: string) =>
    path`/groupSettings/${communityId}/privateMemberInfo`,
  GroupAdmin_Roles: (communityId: string) => path`/groupSettings/${communityId}/roles`,
  GroupAdmin_ViewFeedback: (communityId: string) =>
    path`/groupSettings/${communityId}/feedback/view`,
  GroupAdmin_WaiverEdit: (communityId: string) => path`/groupSettings/${communityId}/waiver/edit`,
  GroupAdmin_WelcomeMessage: (communityId: string) => path`/groupSettings/${communityId}/welcome`,
  GroupFeed: (communityId: string) => path`/feed/${communityId}`,
  GroupFeed_Event: (communityId: string, eventId: string) =>
    path`/feed/${communityId}/event/${eventId}`,
  GroupFeed_ManageTopic: (communityId: string, threadId: string) =>
    path`/feed/${communityId}/topic/${threadId}/edit`,
  GroupFeed_Topic: (communityId: string, threadId: string) =>
    path`/feed/${communityId}/topic/${threadId}`,
  GroupPage: (communityId: string) => path`/g/${communityId}`,
  GroupSettings: (communityId: string) => path`/groupSettings/${communityId}`,
  GroupSettings_Album: (communityId: string, albumId: string) =>
    path`/groupSettings/${communityId}/album/${albumId}`,
  GroupSettings_Album_RemovePhotos: (communityId: string, albumId: string) =>
    path`/groupSettings/${communityId}/album/${albumId}/remove`,
  GroupSettings_Page: (communityId: string, pageId: string) =>
    path`/groupSettings/${communityId}/pages/${pageId}`,
  GroupSettings_Page_Add: (communityId: string) => path`/groupSettings/${communityId}/pages/add`,
  GroupSettings_Page_Edit: (communityId: string, pageId: string) =>
    path`/groupSettings/${communityId}/pages/${pageId}/edit`,
  GroupSettings_Pages: (communityId: string) => path`/groupSettings/${communityId}/pages`,
  GroupSettings_WaiverView: (communityId: string) =>
    path`/groupSettings/${communityId}/waiver/view`,
  Home: () => '/home',
  Login: () => '/login',
  Members: (communityId: string) => path`/members/${communityId}`,
  Members_EmailInvite: (communityId: string) => path`/members/${communityId}/email`,
  Members_CheckinLeaderboard: (communityId: string) => path`/members/${communityId}/checkins`,
  MyAccount: () => '/account',
  MyAccount_Auth: () => '/account/auth',
  MyAccount_Auth_ChangeLogin: () => '/account/auth/login',
  MyAccount_Auth_ChangePassword: () => '/account/auth/password',
  MyAccount_GroupSettings: (communityId: string) => path`/account/groupSettings/${communityId}`,
  MyAccount_GroupSettings_Membership: (communityId: string) =>
    path`/account/groupSettings/${communityId}/membership`,
  MyAccount_GroupSettings_PrivateInfo: (communityId: string) =>
    path`/account/groupSettings/${communityId}/privateInfo`,
  MyAccount_GroupSettings_Profile: (communityId: string) =>
    path`/account/groupSettings/${communityId}/profile`,
  MyAccount_Notifications: () => '/account/notifications',
  MyAccount_Payments: () => '/account/payments',
  MyAccount_PhoneNumberVerification: () => '/account/phone/verify',
  MyAccount_PhoneNumberVerificationCode: (query?: Record<string, string>) =>
    `/account/phone/verify/code${query ? `?${new URLSearchParams(query)}` : ''}`,
  MyAccount_PhoneNumberVerificationConfirm: () => '/account/phone/verify/confirm',
  MyAccount_ProfileEdit: () => '/account/profile/edit',
  MyAccount_Settings: () => '/account/settings',
  MyEvents: () => '/myEvents',
  MyEvents_EventDetails: (eventId: string) => path`/myEvents/${eventId}`,
  NewGroup: (context?: string) => (context ? path`/newGroup?context=${context}` : '/newGroup'),
  NotificationCenter: () => '/inbox',
  PersonalInviteScreen: (inviteId: string) => path`/invite/${inviteId}`,
  ReferZorvi: () => '/referZorvi',
  Topics: (communityId: string) => path`/topics/${communityId}`,
  Topics_Add: (communityId: string) => path`/topics/${communityId}/add`,
  Topics_Edit: (communityId: string, threadId: string) =>
    path`/topics/${communityId}/${threadId}/edit`,
  Topics_OneTopic: (communityId: string, threadId: string) =>
    path`/topics/${communityId}/${threadId}`,
}
