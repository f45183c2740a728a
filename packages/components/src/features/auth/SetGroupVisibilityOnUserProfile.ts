import {databasePath} from '../data/databasePath'
import {FirebaseDatabase} from '../data/FirebaseDatabase'

/** Shows a group on the person's public profile, or hides it. Nobody waits for it. */
export const SetGroupVisibilityOnUserProfile = (
  userId: string,
  communityId: string,
  isVisible: boolean,
) => {
  FirebaseDatabase()
    .ref(databasePath`/userProfiles/${userId}/groups/${communityId}`)
    .set(isVisible || null)
    .catch(() => undefined)
}
