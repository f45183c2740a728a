import {databasePath} from '@/model/data/database/databasePath'
import {FirebaseDatabase} from '@/model/data/database/FirebaseDatabase'
import {writeIfUnchanged} from '@/model/data/database/writeIfUnchanged'
import type {WelcomeMessageRecord} from './welcomeMessage'

const pathOf = (communityId: string) => databasePath`/welcomeMessages/${communityId}`

export const WelcomeMessageFirebase = {
  Fetch: async (communityId: string) =>
    (await FirebaseDatabase().ref(pathOf(communityId)).once('value')).val<WelcomeMessageRecord>(),

  Update: (communityId: string, fields: WelcomeMessageRecord, baseValues: WelcomeMessageRecord) =>
    writeIfUnchanged(pathOf(communityId), fields, baseValues),
}
