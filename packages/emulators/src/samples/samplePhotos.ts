import {HOUR} from '../durations.ts'
import {addEntry} from '../media/mediaAlbums.ts'
import type {World} from '../World.ts'
import type {EventMotif} from './pictures/eventScenes.ts'
import {eventPhotoPath} from './pictures/sampleImages.ts'
import {neighbours, samplePeople} from './samplePeople.ts'

const groupId = 'sample-runners'
const motifs: readonly EventMotif[] = [
  'pier',
  'track',
  'coffee',
  'race',
  'yoga',
  'cleanup',
  'lantern',
  'picnic',
  'games',
  'planting',
]

const side = 1200

/** Adds photo albums of a group and of an event. */
export function addSamplePhotos(world: World) {
  const {leader, member} = samplePeople
  const owners = [leader.userId, member.userId, ...neighbours(1, 6)]
  const now = Date.now()

  const photoOf = (motif: EventMotif, index: number) => {
    const file = {
      contentType: 'image/png',
      dimensionsHeight: side,
      dimensionsWidth: side,
      url: world.storageOrigin + eventPhotoPath(motif),
    }
    return {
      creationTimestamp: now - (index + 1) * 9 * HOUR,
      imageHighRes: file,
      imageLowRes: file,
      imageMediumRes: file,
      imageOriginalRes: file,
      ownerId: owners[index % owners.length] ?? leader.userId,
    }
  }

  const photos = motifs.map((motif, index) => {
    const photoId = `sample-photo-${motif}`
    return {communityId: groupId, photoId, ...photoOf(motif, index)}
  })
  const album = (albumName: string, shown: typeof photos) => ({
    albumName,
    photos: Object.fromEntries(
      shown.map(({creationTimestamp, photoId}) => [photoId, creationTimestamp]),
    ),
  })
  world.database.write({
    [`communityPhotoAlbums/${groupId}`]: {
      all: album('All Photos', photos),
      'sample-mornings': album('Early mornings', photos.slice(0, 4)),
    },
    [`communityPhotos/${groupId}`]: Object.fromEntries(photos.map(photo => [photo.photoId, photo])),
  })

  for (const [index, motif] of motifs.slice(0, 5).entries()) {
    const photoId = `sample-media-${motif}`
    const media = {photoId, ...photoOf(motif, index)}
    addEntry(world, 'sample-now', {
      addedAt: media.creationTimestamp,
      file: {bucket: 'sample', name: photoId},
      media,
      order: media.creationTimestamp,
      uploadSource: 'MediaAlbum',
    })
  }
}
