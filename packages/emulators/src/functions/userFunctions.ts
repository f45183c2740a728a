import {isValidKey} from '../database/values.ts'
import {isRecord, readText, requirePerson} from './callable.ts'
import type {Call, Callables, Payload} from './callable.ts'
import {FunctionError} from './FunctionError.ts'
import {leaveGroup} from '../records/groups.ts'
import {readSettings} from '../records/people.ts'

const editableFields = ['bio', 'email', 'firstName', 'fullName', 'goals', 'lastName', 'profileLink']

const readPhotos = (commands: unknown, command: string) => {
  const photos = isRecord(commands) ? commands[command] : undefined
  if (!isRecord(photos)) return []
  return Object.entries(photos).map(([id, photo]) => {
    if (!isValidKey(id) || !isRecord(photo)) {
      throw new FunctionError('invalid-argument', 'A profile photo is invalid')
    }
    return {id, photo: {order: Number(photo.order) || 0, url: readText(photo, 'url')}}
  })
}

const requireSelf = (payload: Payload, call: Call) => {
  const {userId} = requirePerson(call)
  if ('userId' in payload && readText(payload, 'userId') !== userId) {
    throw new FunctionError('permission-denied', 'Only your own settings')
  }
  return userId
}

export const userFunctions: Callables = {
  'user-deleteAccount': (payload, call) => {
    const userId = requireSelf(payload, call)
    const {accounts, database} = call.world
    const {communities = {}, prospectiveCommunities = {}} = readSettings(database, userId)
    for (const groupId of Object.keys(communities)) leaveGroup(database, groupId, userId)
    for (const groupId of Object.keys(prospectiveCommunities)) {
      database.write({[`communityProspects/${groupId}/${userId}`]: null})
    }
    const records = [
      'answers',
      'dismissedRecommendations',
      'inAppBadges',
      'uploadedContacts',
      'userDevices',
      'userImpressions',
      'userImpressionsByCommunity',
      'userInteractions',
      'userInteractionsByCommunity',
      'userProfiles',
      'userSettings',
    ]
    database.write(Object.fromEntries(records.map(record => [`${record}/${userId}`, null])))
    accounts.remove(userId)
    return null
  },

  'user-updateUserSettings': (payload, call) => {
    const userId = requireSelf(payload, call)
    const {database} = call.world
    const settings = isRecord(payload.settings) ? payload.settings : {}
    const path = `userSettings/${userId}`
    const changes: Record<string, unknown> = {}
    for (const [field, value] of Object.entries(settings)) {
      if (!editableFields.includes(field) || (typeof value !== 'string' && value !== null)) {
        throw new FunctionError('invalid-argument', `The setting "${field}" can't be changed`)
      }
      changes[`${path}/${field}`] = value
    }
    const {profilePhotos = {}} = readSettings(database, userId)
    const photos = new Map(Object.entries(profilePhotos))
    const commands = payload.profilePhotoCommands
    for (const {id} of readPhotos(commands, 'delete')) photos.delete(id)
    const placed = [...readPhotos(commands, 'move'), ...readPhotos(commands, 'add')]
    for (const {id, photo} of placed) {
      // A place is held by one photo: whoever held it before moves behind the others.
      for (const [otherId, other] of photos) {
        if (
          otherId !== id &&
          other.order === photo.order &&
          !placed.some(({id: p}) => p === otherId)
        ) {
          photos.set(otherId, {...other, order: photos.size + 1})
        }
      }
      photos.set(id, photo)
    }
    changes[`${path}/profilePhotos`] = Object.fromEntries(photos)
    database.write(changes)
    return null
  },
}

export const userUpdateTypes: Callables = {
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
}
