import {useCallback, useState} from 'react'
import {useSelector} from 'react-redux'
import {useZorviConfig} from '@/config/ZorviConfigContext'
import {ExperimentConfig} from '@/model/analytics/experiments/ExperimentConfig'
import {Experiments} from '@/model/analytics/experiments/Experiments'
import {useLoggingService} from '@/model/analytics/LoggingContext'
import {randomUuid} from '@/model/device/randomUuid'
import {selectActiveUserId} from '@/model/auth/authSelectors'
import {
  selectActiveUserFullName,
  selectActiveUserProfilePhotoUri,
} from '@/model/auth/settings/userSettingsSelectors'
import {requireConnection} from '@/model/data/database/writeWhileConnected'
import {
  type DynamicLinkRequest,
  useDynamicLinksService,
} from '@/model/data/shortLinks/DynamicLinksService'
import type {EventRecord} from '@/model/events/eventRecords'
import type {CommunityProfileRecord} from '@/model/groups/profile/communityProfileRecord'
import {invitePreview} from '@/model/invites/invitePreview'
import {InvitesFirebase} from '@/model/invites/InvitesFirebase'
import type {InviteChannel} from '@/model/invites/personalInvite'
import {ZorviLinks} from '@/model/navigation/links/ZorviLinks'

type InviteTarget = {
  admin?: boolean
  communityProfile: CommunityProfileRecord | null | undefined
  /** If set, the link invites to the event instead of the group. */
  event?: EventRecord | null
  membershipTierId?: string
  roleId?: string
  /** The screen or flow that creates the invitation. */
  source: string
}

type InviteLink = {inviteId: string; inviteLink: string}

const noLink: InviteLink = {inviteId: '', inviteLink: ''}

const activeExperiments = () => {
  const diverted = Experiments.getState().getDivertedExperiments()
  const variants = ExperimentConfig.flatMap(({affectsInvites, name}) => {
    const variant = affectsInvites && diverted[name]
    return variant ? [[name, variant] as const] : []
  })
  return Object.fromEntries(variants)
}

/**
 * A link that invites to a group, an event, a role or a plan, and the database record behind it. When the
 * target or its preview changes, a new link is needed. Links that were already shared stay valid.
 */
export const usePersonalInviteLink = ({
  admin,
  communityProfile,
  event,
  membershipTierId = '',
  roleId = '',
  source,
}: InviteTarget) => {
  const logger = useLoggingService()
  const links = useDynamicLinksService()
  const zorviConfig = useZorviConfig()
  const userId = useSelector(selectActiveUserId)
  const userName = useSelector(selectActiveUserFullName)
  const profilePictureUrl = useSelector(selectActiveUserProfilePhotoUri)
  const communityId = event ? '' : (communityProfile?.communityId ?? '')
  const eventId = event?.eventId ?? ''
  const {description, imageUrl, title} = invitePreview(communityProfile, event)
  const preview = [title, description, imageUrl]
  const target = JSON.stringify([communityId, eventId, roleId, membershipTierId, ...preview])
  // Stored by target, so that a late response doesn't replace the link of another target.
  const [linksByTarget, setLinksByTarget] = useState<Record<string, InviteLink>>({})
  const storeLink = useCallback(
    (link: InviteLink) => setLinksByTarget(others => ({...others, [target]: link})),
    [target],
  )

  const buildRequest = useCallback(
    (inviteId: string): DynamicLinkRequest => ({
      path: `${ZorviLinks.PersonalInviteScreen(inviteId)}?fdl=1`,
      requireApp: false,
      social: {description, imageUrl, title},
      zorviConfig,
    }),
    [description, imageUrl, title, zorviConfig],
  )

  const generateLink = useCallback(async () => {
    const inviteId = randomUuid()
    try {
      const inviteLink = await links.generateShortLink(buildRequest(inviteId), logger)
      storeLink({inviteId, inviteLink})
      return {inviteId, inviteLink}
    } catch (error) {
      logger.logError(error, 'failed to generate invite short-link', {
        ...(communityId && {communityId}),
        eventId,
        source,
      })
      throw error
    }
  }, [communityId, eventId, storeLink, links, logger, buildRequest, source])

  const current = linksByTarget[target] ?? noLink

  /** If the link couldn't be shortened, for example offline, tries again. */
  const shorten = async ({inviteId, inviteLink}: InviteLink) => {
    const request = buildRequest(inviteId)
    if (inviteLink !== (await links.generateLink(request))) return inviteLink
    const shortLink = await links.generateShortLink(request, logger)
    storeLink({inviteId, inviteLink: shortLink})
    return shortLink
  }

  /** Returns the link to share. Throws if the record can't be stored, because the link wouldn't work then. */
  const saveInvite = async (type: InviteChannel, link: InviteLink = current) => {
    const {inviteId} = link
    if (!inviteId) throw new Error('There is no invitation to save')
    const deepLink = event
      ? ZorviLinks.Event_Details(event.communityId, event.eventId ?? '', inviteId)
      : ZorviLinks.GroupPage(communityId)
    await InvitesFirebase.CreatePersonalInvite(
      {
        admin,
        communityId,
        deepLink,
        eventId,
        experiments: activeExperiments(),
        inviteId,
        membershipTierId,
        profilePictureUrl,
        roleId,
        source,
        type,
        userId,
        userName,
      },
      logger,
    )
    return shorten(link)
  }

  return {
    generateLink,
    /** Returns the link after its record has been stored. */
    generateLinkAndSave: async (type: InviteChannel) => {
      const link = await generateLink()
      await saveInvite(type, link)
      return link
    },
    inviteId: current.inviteId,
    inviteLink: current.inviteLink,
    /** Returns the link before its record is stored. Throws while offline, because storing it would fail. */
    prepareLink: async () => {
      await requireConnection()
      return shorten(current)
    },
    saveInvite,
  }
}
