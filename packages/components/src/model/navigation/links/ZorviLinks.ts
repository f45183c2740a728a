import {ZorviRoutes as Routes} from './ZorviRoutes.ts'

/** One string per id in the pattern. */
type Ids<Pattern extends string> = Pattern extends `${string}/:${string}/${infer Rest}`
  ? [id: string, ...Ids<`/${Rest}`>]
  : Pattern extends `${string}/:${string}`
    ? [id: string]
    : []

/**
 * Fills ids into a pattern in order, encoded so that an id with a slash or percent sign stays one
 * segment. Throws on a missing id, as the path would lead elsewhere.
 */
const linkTo =
  <Pattern extends string>(pattern: Pattern) =>
  (...ids: Ids<Pattern>) => {
    const values: string[] = [...ids]
    return pattern.replace(/:\w+/g, name => {
      const id = values.shift()
      if (!id) throw new Error(`A link to ${pattern} needs ${name}`)
      return encodeURIComponent(id)
    })
  }

const linksOfRoutes = Object.fromEntries(
  Object.entries(Routes).map(([name, pattern]) => [name, linkTo(pattern)]),
) as {[Name in keyof typeof Routes]: (...ids: Ids<(typeof Routes)[Name]>) => string}

/** Events without a group have their own paths. */
const linkToEvent =
  (
    ofGroup: (communityId: string, eventId: string) => string,
    personal: (eventId: string) => string,
  ) =>
  (communityId: string | undefined, eventId: string) =>
    communityId ? ofGroup(communityId, eventId) : personal(eventId)

const eventDetails = linkToEvent(linksOfRoutes.Event_Details, linksOfRoutes.Event_PublicDetails)
const eventMediaAlbum = linkToEvent(
  linksOfRoutes.Event_MediaAlbum,
  linksOfRoutes.Event_MediaAlbum_PersonalEvent,
)

/**
 * Builds the paths that screens, invitations and notifications link to, one per route. The back end
 * uses it too.
 */
export const ZorviLinks = {
  ...linksOfRoutes,
  Event_Attendance: linkTo('/events/:communityId/:eventId/attendance'),
  Event_Attendance_Search: linkTo('/events/:communityId/:eventId/attendance/search'),
  Event_Chat: linkToEvent(linksOfRoutes.Event_Chat, linksOfRoutes.Event_PublicDetails_Chat),
  Event_Details: (communityId: string | undefined, eventId: string, inviteId?: string) =>
    eventDetails(communityId, eventId) +
    (inviteId ? `?inviteId=${encodeURIComponent(inviteId)}` : ''),
  Event_Duplicate: linkToEvent(
    linksOfRoutes.Event_Duplicate,
    linksOfRoutes.MyEvents_Event_Duplicate,
  ),
  Event_Edit: linkToEvent(linksOfRoutes.Event_Edit, linksOfRoutes.MyEvents_Event_Edit),
  Event_MediaAlbum: ({communityId, eventId}: {communityId?: string; eventId: string}) =>
    eventMediaAlbum(communityId, eventId),
  Events_Add: (communityId?: string) =>
    communityId ? linksOfRoutes.Events_Add(communityId) : linksOfRoutes.MyEvents_Event_Add(),
  Events_Collab_Request: ({communityId, eventId}: {communityId: string; eventId: string}) =>
    linksOfRoutes.Event_Collab_Request(communityId, eventId),
  GroupSettings_Pages: linkTo('/groupSettings/:communityId/pages'),
  MyAccount_PhoneNumberVerificationCode: (query?: Record<string, string>) =>
    linksOfRoutes.MyAccount_PhoneNumberVerificationCode() +
    (query ? `?${new URLSearchParams(query)}` : ''),
  MyEvents_EventDetails: linksOfRoutes.MyEvents_Event_Details,
  NewGroup: (context?: string) =>
    linksOfRoutes.NewGroup() + (context ? `?context=${encodeURIComponent(context)}` : ''),
  PersonalInviteScreen: linksOfRoutes.PersonalInvitationScreen,
  Topics_OneTopic: linksOfRoutes.Topics_Thread,
}
