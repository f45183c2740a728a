import {databasePath} from '../data/database/databasePath'
import {FirebaseDatabase} from '../data/database/FirebaseDatabase'
import type {CommunityRecord} from './communityRecords'

export const FirebaseUpdateCommunity = async (communityId: string, fields: CommunityRecord) => {
  if (!communityId || !Object.keys(fields).length) return
  await FirebaseDatabase()
    .ref(databasePath`/communities/${communityId}`)
    .update(fields)
}
