import type {ProfilePhotoRecord} from '../../../components/src/model/auth/settings/userSettingsRecord.ts'
import {isRecord} from '../checks.ts'
import {isValidKey} from '../database/values.ts'
import {FunctionError} from '../FunctionError.ts'
import {deleteUserData} from '../leaving/deleteUserData.ts'
import {isValidSettingChange, readSettings} from '../records/people.ts'
import {readNumber, readText, requirePerson} from './callable.ts'
import type {Call, Callables, Payload} from './callable.ts'

const photoPositions = [1, 2, 3, 4, 5, 6]

const readPhotos = (commands: unknown, command: string) => {
  const photos = isRecord(commands) ? commands[command] : undefined
  if (!isRecord(photos)) return []
  return Object.entries(photos).map(([id, photo]) => {
    if (!isValidKey(id) || !isRecord(photo)) {
      throw new FunctionError('invalid-argument', 'A profile photo is invalid')
    }
    const order = readNumber(photo, 'order')
    if (command !== 'delete' && !photoPositions.includes(order)) {
      throw new FunctionError('invalid-argument', 'The position of a photo is not between 1 and 6')
    }
    return {id, photo: {order, url: readText(photo, 'url')}}
  })
}

type PlacedPhoto = ReturnType<typeof readPhotos>[number]

/** Limits the number of photos on a profile, because everybody who opens it loads them all. */
function requireDistinctPositions(photos: readonly PlacedPhoto[]) {
  if (new Set(photos.map(({photo}) => photo.order)).size < photos.length) {
    throw new FunctionError('invalid-argument', 'Two photos have the same position')
  }
}

/** Each position holds one photo: moving a photo swaps it with the one there, adding a photo replaces it. */
function placePhotos(
  photos: Map<string, ProfilePhotoRecord>,
  moved: readonly PlacedPhoto[],
  added: readonly PlacedPhoto[],
) {
  const chosen = new Set([...moved, ...added].map(({id}) => id))
  const photoAt = (position: number) =>
    [...photos].find(([id, {order}]) => order === position && !chosen.has(id))
  for (const {id, photo} of moved) {
    const currentPhoto = photoAt(photo.order)
    const formerPosition = photos.get(id)?.order
    if (currentPhoto && formerPosition)
      photos.set(currentPhoto[0], {...currentPhoto[1], order: formerPosition})
    photos.set(id, photo)
  }
  for (const {id, photo} of added) {
    const currentPhoto = photoAt(photo.order)
    if (currentPhoto) photos.delete(currentPhoto[0])
    photos.set(id, photo)
  }
}

const requireSelf = (payload: Payload, call: Call) => {
  const {userId} = requirePerson(call)
  if ('userId' in payload && readText(payload, 'userId') !== userId) {
    throw new FunctionError('permission-denied', 'The settings belong to another user')
  }
  return userId
}

export const userFunctions = {
  'user-deleteAccount': (payload, call) => {
    deleteUserData(call.world, requireSelf(payload, call))
    return null
  },

  'user-updateUserSettings': (payload, call) => {
    const userId = requireSelf(payload, call)
    const {database} = call.world
    const settings = isRecord(payload.settings) ? payload.settings : {}
    const path = `userSettings/${userId}`
    const changes: Record<string, unknown> = {}
    for (const [field, value] of Object.entries(settings)) {
      if (!isValidSettingChange(field, value, database.read(`${path}/${field}`))) {
        throw new FunctionError('invalid-argument', `The setting "${field}" can't be changed`)
      }
      changes[`${path}/${field}`] = value
    }
    const {profilePhotos = {}} = readSettings(database, userId)
    const photos = new Map(Object.entries(profilePhotos))
    const commands = payload.profilePhotoCommands
    for (const {id} of readPhotos(commands, 'delete')) photos.delete(id)
    const [moved, added] = [readPhotos(commands, 'move'), readPhotos(commands, 'add')]
    requireDistinctPositions([...moved, ...added])
    placePhotos(photos, moved, added)
    changes[`${path}/profilePhotos`] = Object.fromEntries(photos)
    const hadMainPhoto = Object.values(profilePhotos).some(({order}) => order === 1)
    // The single photo of an old account would be shown again once the new main photo is deleted.
    if (hadMainPhoto) changes[`${path}/avatar`] = null
    database.write(changes)
    return null
  },
} satisfies Callables

export const userUpdateTypes = {
  userSettings: (payload, call) => {
    const {userId} = requirePerson(call)
    const phoneNumber = readText(payload, 'phoneNumber')
    const verified = call.world.accounts.get(userId)?.phoneNumber ?? ''
    if (phoneNumber !== '' && phoneNumber !== verified) {
      throw new FunctionError('permission-denied', 'The phone number is not verified')
    }
    call.world.database.write({[`userSettings/${userId}/phoneNumber`]: verified || null})
    return null
  },
} satisfies Callables
