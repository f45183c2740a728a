import type {LoggingService} from '@/model/analytics/LoggingService'
import type {NamedCallable} from '@/model/data/calls/callableNames'
import {FirebaseFunctionsCallable} from '@/model/data/calls/FirebaseFunctionsCallable'
import {JoinAction} from './joinRules'

type Invitation = {communityId: string; inviteId: string; logger: LoggingService}

/** These callables may return an error instead of failing. */
const callForGroup = async (name: NamedCallable, {communityId, inviteId, logger}: Invitation) => {
  const {data} = await FirebaseFunctionsCallable<{error?: string} | null>({
    logger,
    name,
    payload: {communityId, inviteId},
  })
  if (data?.error) throw new Error(data.error)
}

export const joinByInvite = (invitation: Invitation) =>
  callForGroup('members-joinCommunity', invitation)

export const requestToJoin = (invitation: Invitation) =>
  callForGroup('members-requestToJoin', invitation)

export const acceptInvite = async (inviteId: string, logger: LoggingService) => {
  await FirebaseFunctionsCallable({
    logger,
    name: 'invites-acceptInvite',
    payload: {inviteId},
  })
}

/** The callable that the button of a join action needs. */
export const callableForJoinAction = (action: JoinAction, inviteId: string) => {
  switch (action) {
    case JoinAction.ACCEPT_INVITE:
    case JoinAction.JOIN_NOW:
      return 'members-joinCommunity'
    case JoinAction.REQUEST_TO_JOIN:
      return 'members-requestToJoin'
    case JoinAction.START_MEMBERSHIP:
      return inviteId && 'invites-acceptInvite'
    default:
      return ''
  }
}
