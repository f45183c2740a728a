import {attachListener} from '@/model/data/database/attachListener'
import {databasePath} from '@/model/data/database/databasePath'
import {FirebaseDatabase} from '@/model/data/database/FirebaseDatabase'
import {Listeners} from '@/model/data/database/Listeners'
import type {AppThunk} from '@/model/store/thunk'
import type {CommunityRecord} from './communityRecords'
import {CommunityUpdated} from './groupsActions'

/** The group's record that only members can read. */
export const CommunitiesFirebase = {
  AttachListener:
    (communityId: string): AppThunk =>
    dispatch =>
      attachListener(
        Listeners,
        'COMMUNITIES',
        communityId,
        () => FirebaseDatabase().ref(databasePath`/communities/${communityId}`),
        {
          value: snapshot => {
            const community = snapshot.val<CommunityRecord>()
            if (community) dispatch(CommunityUpdated({community, communityId}))
          },
        },
      ),
}
