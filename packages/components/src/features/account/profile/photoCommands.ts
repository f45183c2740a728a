import {randomUuid} from '@/model/device/randomUuid'
import type {ProfilePhotoCommands} from '@/model/auth/settings/UserSettingsFirebase'
import type {ProfilePhotoRecord} from '@/model/auth/settings/userSettingsRecord'

export type Photos = Record<string, ProfilePhotoRecord>

export const photoPlaces = [1, 2, 3, 4, 5, 6] as const

export const findPhoto = (photos: Photos, place: number) =>
  Object.entries(photos).find(([, {order}]) => order === place)

/** Puts an uploaded photo into a place; whatever stood there goes. */
export const addPhoto = (
  photos: Photos,
  added: {id: string; place: number; url: string},
  avatar: string,
): ProfilePhotoCommands => {
  const {id, place, url} = added
  const replaced = findPhoto(photos, place)
  // A picture from before there were several becomes a photo like the others.
  const hasOldAvatar = avatar !== '' && Object.keys(photos).length === 0 && place !== 1
  return {
    add: {
      [id]: {order: place, url},
      ...(hasOldAvatar && {[randomUuid()]: {order: 1, url: avatar}}),
    },
    ...(replaced && {delete: {[replaced[0]]: replaced[1]}}),
  }
}

/** The two photos trade places, so that none is left without one. */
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
