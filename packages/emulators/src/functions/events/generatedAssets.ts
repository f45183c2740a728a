import {isRecord} from '../../checks.ts'
import {drawMilestoneCard, drawPhotoCard} from '../../events/drawCards.ts'
import {hostingGroupIds} from '../../events/eventRecords.ts'
import {FunctionError} from '../../FunctionError.ts'
import {canSeeAlbum} from '../../media/albumRights.ts'
import {readEntry} from '../../media/mediaAlbums.ts'
import {readId, readText, requirePerson} from '../callable.ts'
import type {Call, Callables, Payload} from '../callable.ts'
import {requireEvent} from './requireEvent.ts'

const checkInCounts: Readonly<Record<string, number>> = {firstCheckIn: 1, tenthCheckIn: 10}

/** Draws the card for a milestone that the caller has reached. */
function drawMilestone(payload: Payload, call: Call) {
  const {userId} = requirePerson(call)
  const {event, eventId} = requireEvent(payload, call)
  const variant = readId(payload, 'variant')
  const count = checkInCounts[variant]
  // Each group that hosts an event counts its members' check-ins separately.
  const groupId = hostingGroupIds(event).find(id => {
    const milestones = `userSettings/${userId}/groupSettings/${id}/checkInMilestoneByVariant`
    return call.world.database.read(`${milestones}/${variant}/eventId`) === eventId
  })
  if (!count || !groupId) throw new FunctionError('not-found', 'There is no such milestone')
  return drawMilestoneCard(call.world, event, {count, groupId, userId})
}

type Photo = {imageHighRes?: {url?: string}; url?: string}

function findPhotoUrl(payload: Payload, {world}: Call, eventId: string) {
  const mediaId = readId(payload, 'mediaId')
  const photo: Photo | null =
    readText(payload, 'mediaSource') === 'ChatMessage'
      ? world.database.read(
          `chatMessages/${eventId}/${readId(payload, 'messageId')}/media/${mediaId}`,
        )
      : ((readEntry(world, eventId, mediaId)?.media ?? null) as Photo | null)
  return photo?.imageHighRes?.url ?? photo?.url ?? ''
}

function drawPhoto(payload: Payload, call: Call) {
  const person = requirePerson(call)
  const {event, eventId} = requireEvent(payload, call)
  const {world} = call
  if (!canSeeAlbum(world.database, eventId, event, person)) {
    throw new FunctionError('permission-denied', 'Only for users with access to the event')
  }
  return drawPhotoCard(world, event, findPhotoUrl(payload, call, eventId))
}

const drawFunctions: Callables = {CheckInMilestone: drawMilestone, PostEventPhoto: drawPhoto}

export const assetCreateTypes = {
  generatedAsset: async ({payload}, call) => {
    const request = isRecord(payload) ? payload : {}
    const type = readText(request, 'type')
    const draw = Object.hasOwn(drawFunctions, type) ? drawFunctions[type] : undefined
    const picture = (await draw?.(request, call)) as Awaited<ReturnType<typeof drawPhoto>>
    if (!picture) throw new FunctionError('not-found', 'The image can’t be generated')
    const {bytes, contentType} = picture
    return {rawAsset: {base64Str: bytes.toString('base64'), contentType}}
  },
} satisfies Callables
