import {AllPhotosAlbumId} from './mediaRecords'

const countPhotos = (count: number) => `${count} photo${count === 1 ? '' : 's'}`

/** What the media area says in English in every language. */
export const MediaTexts = {
  addFailed: 'Could not add photo(s)',
  addFromAllPhotos: 'Add from "All Photos"',
  addPhoto: 'Add photo',
  addPhotos: (count: number) => `Add ${countPhotos(count)}`,
  albumNames: {[AllPhotosAlbumId]: 'All Photos', bestOf2019: "2019: It's a wrap!"} as Readonly<
    Record<string, string>
  >,
  albumOptions: 'Album options',
  cancel: 'Cancel',
  delete: 'Delete',
  deleteEverywhere: 'Delete everywhere?',
  deleteEverywhereBody: 'Removing a photo from "All Photos" will remove it everywhere in Zorvi',
  dismiss: 'Dismiss',
  downloadFailed: 'Could not download photo',
  downloadFailedBody: 'Ensure Zorvi has permissions to save photos',
  play: 'Play',
  removeFailed: 'Could not remove photo(s)',
  removePhotos: 'Remove photos',
  removePhotosCount: (count: number) => `Remove ${countPhotos(count)}`,
  settings: 'Settings',
  tryAgain: 'Please try again or contact Zorvi Support',
}
