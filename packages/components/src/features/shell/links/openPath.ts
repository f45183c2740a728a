import {AnalyticsEvent} from '@/model/analytics/AnalyticsEvent'
import type {LoggingService} from '@/model/analytics/LoggingService'
import {matchPattern, readPath, readQuery} from '@/model/navigation/links/pathSegments'
import type {ScreenState} from '@/model/navigation/routeState'
import {decodeOauthState} from '@/model/payments/decodeOauthState'
import {publicEventQuery} from '@/features/eventPage/eventPageScreens'
import {isBehindPaywall} from '../memberGates'
import {resolveOAuthSuccessDirective} from './resolveOAuthSuccessDirective'
import {notFoundState, stateFromPath, stateOfScreen} from './screenState'

/** Who opens the path: the resulting screens depend on it. */
export type LinkSession = {
  communityIds: readonly string[]
  hasDeveloperPages: boolean
  isSignedIn: boolean
  /** The app uses the local emulators, where tests can sign in with a link. */
  isTest: boolean
}

type OpenedPath =
  | {communityId?: string; eventId?: string; state: ScreenState; type: 'screen'}
  | {query: Record<string, string>; type: 'testSignIn'}
  | {type: 'nothing'}
  | {type: 'signOut'}

const nothing: OpenedPath = {type: 'nothing'}

const screen = (state: ScreenState): OpenedPath => ({state, type: 'screen'})

const groupPage = (discoveryCommunityId: string) =>
  screen(stateOfScreen(['DiscoveryStack', 'GroupPageScreen'], {discoveryCommunityId}))

/** An event of a group that the user hasn't joined, on top of the group's page. */
const publicEvent = (
  ids: {communityId: string; eventId: string},
  query: Record<string, string>,
  isChat: boolean,
) => {
  const {communityId: discoveryCommunityId, eventId} = ids
  const accepted = readQuery(query, publicEventQuery)
  const routes: ScreenState['routes'] = [
    {name: 'GroupDiscoveryScreen'},
    {name: 'GroupPageScreen', params: {discoveryCommunityId}},
    {name: 'PublicEventScreen', params: {...accepted, discoveryCommunityId, eventId}},
  ]
  if (isChat) routes.push({name: 'PublicEventChatScreen', params: {threadId: eventId}})
  return screen({
    routes: [{name: 'DiscoveryStack', state: {index: routes.length - 1, routes}}],
  })
}

/**
 * The path to open after the user has connected a payout account; '' to stay on the current screen.
 */
const resolveOAuthRedirect = (stateText: string | undefined, logger: LoggingService) => {
  if (!stateText) return ''
  const state = decodeOauthState({logger, state: stateText})
  const oauthDirective = resolveOAuthSuccessDirective({logger, state})
  if (!oauthDirective) return ''
  logger.logEvent(AnalyticsEvent.StripeOauth_ProcessingRedirectTarget, {
    oauthDirective: JSON.stringify(oauthDirective),
  })
  return oauthDirective.redirectTo
}

/** The id of the group whose pages a path leads to; '' if there is none. */
export const groupOfPath = (path: string) => {
  const communityId = stateFromPath(readPath(path), true)?.params.communityId
  return typeof communityId === 'string' ? communityId : ''
}

/** Resolves what a path opens, without side effects. The caller has to act on the result. */
export const openPath = (
  path: string,
  session: LinkSession,
  logger: LoggingService,
): OpenedPath => {
  const {communityIds, isSignedIn} = session
  const link = readPath(path)
  const {query, segments} = link
  if (!segments) return screen(notFoundState)
  const wholePath = segments.join('/')

  if (session.isTest && wholePath === 'reset') return screen(stateOfScreen(['ResetAppScreen']))
  if (session.isTest && wholePath === 'test') {
    return screen(stateOfScreen(['SignedOutStack', 'TestScreen']))
  }
  if (session.isTest && wholePath === 'signin') return {query, type: 'testSignIn'}
  if (session.hasDeveloperPages && wholePath === 'developer/controls') {
    // The gallery has its own navigator, whose list stays below the linked item (`initial: false`).
    const piece = query.group && {initial: false, params: query, screen: 'GalleryPiece'}
    return screen(stateOfScreen(['ControlsScreen'], piece || undefined))
  }
  if (wholePath === 'stripe/oauth/success') {
    const redirectPath = resolveOAuthRedirect(query.state, logger)
    return redirectPath ? openPath(redirectPath, session, logger) : nothing
  }
  if (wholePath === 'signout') return isSignedIn ? {type: 'signOut'} : nothing

  const invitation = matchPattern('/invite/:inviteId', segments)
  if (invitation)
    return screen(stateOfScreen(['InviteStack', 'PersonalInvitationScreen'], invitation))
  const invitingGroup = query.inviteId && matchPattern('/g/:communityId', segments)
  if (invitingGroup) {
    const params = {...invitingGroup, inviteId: query.inviteId}
    return screen(stateOfScreen(['InviteStack', 'PersonalInvitationScreen'], params))
  }

  if (!isSignedIn) {
    const {email} = query
    const redirect = path.replace(/^\/+/, '')
    return screen(
      stateOfScreen(['SignedOutStack', 'LoginScreen'], {
        ...(email && {email}),
        mode: email || wholePath === 'login' ? 'login' : 'registration',
        // The login link has nothing to open after the sign-in.
        ...(redirect && wholePath !== 'login' && {redirect}),
      }),
    )
  }

  const hasGroups = communityIds.length > 0
  if (wholePath === 'home' && hasGroups) {
    return screen(stateOfScreen(['Home', 'TopicsStack', 'TopicsScreen']))
  }
  const target = stateFromPath(link, hasGroups)
  if (!target) return screen(wholePath ? notFoundState : stateOfScreen(['Home']))

  const {communityId, eventId} = target.params
  if (typeof communityId === 'string') {
    const [section, , ownEventId] = segments
    const isMember = communityIds.includes(communityId)
    const isEvent = section === 'events' && ownEventId && ownEventId !== 'add'
    if (isEvent && (!isMember || isBehindPaywall(communityId))) {
      return publicEvent({communityId, eventId: ownEventId}, query, segments[3] === 'chat')
    }
    if (!isMember) return groupPage(communityId)
  }
  return {
    ...(typeof communityId === 'string' && {communityId}),
    ...(typeof eventId === 'string' && {eventId}),
    state: target.state,
    type: 'screen',
  }
}
