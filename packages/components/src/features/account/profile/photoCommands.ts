import {randomUuid} from '@/model/device/randomUuid'
import type {ProfilePhotoCommands} from '@/model/auth/settings/UserSettingsFirebase'
import type {ProfilePhotoRecord} from '@/model/auth/settings/userSettingsRecord'

export type Photos = Record<string, ProfilePhotoRecord>

export const photoPlaces = [1, 2, 3, 4, 5, 6] as const

export const findPhoto = (photos: Photos, place: number) =>
  Object.entries(photos).find(([, {order}]) => order === place)

/** Adds an uploaded photo at a place, and deletes the previous photo there. */
export const addPhoto = (
  photos: Photos,
  added: {id: string; place: number; url: string},
  avatar: string,
): ProfilePhotoCommands => {
  const {id, place, url} = added
  const replaced = findPhoto(photos, place)
  // Converts the single photo of an old account to a photo with an id.
  const hasOldAvatar = avatar !== '' && Object.keys(photos).length === 0 && place !== 1
  return {
    add: {
      [id]: {order: place, url},
      ...(hasOldAvatar && {[randomUuid()]: {order: 1, url: avatar}}),
    },
    ...(replaced && {delete: {[replaced[0]]: replaced[1]}}),
  }
}

/** Swaps the photo with the main one. */
export const makePrimary = (photos: Photos, photoId: string): ProfilePhotoCommands => {
  const photo = photos[photoId]
  const main = findPhoto(photos, 1)
  return {
    move: {
      [photoId]: {...photo, order: 1},
      ...(main && {[main[0]]: {...main[1], order: photo?.order}}),
    },
  }
}
