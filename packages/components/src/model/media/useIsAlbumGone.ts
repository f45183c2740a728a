import {useQuery} from '@tanstack/react-query'
import {databasePath} from '@/model/data/database/databasePath'
import {FirebaseDatabase} from '@/model/data/database/FirebaseDatabase'
import {readWhileConnected} from '@/model/data/database/writeWhileConnected'

/** Whether an album that is missing on the device was deleted, rather than not loaded yet. */
export const useIsAlbumGone = (communityId: string, albumId: string, isMissing: boolean) => {
  const {data} = useQuery({
    enabled: isMissing && communityId !== '',
    queryFn: async () => {
      const path = databasePath`/communityPhotoAlbums/${communityId}/${albumId}`
      const snapshot = await readWhileConnected(() => FirebaseDatabase().ref(path).once('value'))
      return snapshot.val() === null
    },
    queryKey: ['isAlbumGone', communityId, albumId],
    staleTime: 0,
  })
  return isMissing && data === true
}
