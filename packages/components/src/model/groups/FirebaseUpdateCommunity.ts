import {databasePath} from '@/model/data/database/databasePath'
import {FirebaseDatabase} from '@/model/data/database/FirebaseDatabase'
import type {CommunityRecord} from './communityRecords'

/** @public */
export const FirebaseUpdateCommunity = async (communityId: string, fields: CommunityRecord) => {
  if (!communityId || !Object.keys(fields).length) return
  await FirebaseDatabase()
    .ref(databasePath`/communities/${communityId}`)
    .update(fields)
}
