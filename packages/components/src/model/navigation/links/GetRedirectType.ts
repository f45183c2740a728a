type RedirectType =
  | {communityId: string; type: 'community'}
  | {communityId?: string; eventId: string; type: 'event'}
  | {inviteId: string; type: 'invite'}
  | {type: 'none'}

const groupAreas = ['g', 'content', 'events', 'groupSettings', 'members', 'topics']

const find = (path: string, pattern: RegExp) => pattern.exec(path)?.slice(1)

/** The kind of page that a visitor's link leads to. @public */
export const GetRedirectType = (path: string): RedirectType => {
  const [publicEventId] = find(path, /event\/([\w-]+)/) ?? []
  if (publicEventId) return {eventId: publicEventId, type: 'event'}

  const [linkInviteId] = find(path, /inviteId=([\w-]+)/) ?? []
  if (linkInviteId) return {inviteId: linkInviteId, type: 'invite'}

  const [eventGroupId, eventId] = find(path, /events\/([\w-]+)\/([\w-]+)/) ?? []
  if (eventId) return {communityId: eventGroupId, eventId, type: 'event'}

  const [communityId] = find(path, new RegExp(`(?:${groupAreas.join('|')})/([\\w-]+)`)) ?? []
  if (communityId) return {communityId, type: 'community'}

  const [inviteId] = find(path, /invite\/([\w-]+)/) ?? []
  return inviteId ? {inviteId, type: 'invite'} : {type: 'none'}
}
