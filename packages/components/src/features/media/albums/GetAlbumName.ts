import {AllPhotosAlbumId, type CommunityAlbumRecord} from '../mediaRecords'

const fixedNames: Readonly<Record<string, string>> = {
  [AllPhotosAlbumId]: 'All Photos',
  bestOf2019: "2019: It's a wrap!",
}

export const GetAlbumName = (album?: CommunityAlbumRecord | null) =>
  fixedNames[album?.albumId ?? ''] ?? album?.albumName ?? ''
