import {MediaTexts} from '../englishTexts'
import type {CommunityAlbumRecord} from '../mediaRecords'

export const GetAlbumName = (album?: CommunityAlbumRecord | null) =>
  MediaTexts.albumNames[album?.albumId ?? ''] ?? album?.albumName ?? ''
