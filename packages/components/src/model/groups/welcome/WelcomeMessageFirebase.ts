import {databasePath} from '@/model/data/database/databasePath'
import {FirebaseDatabase} from '@/model/data/database/FirebaseDatabase'
import type {WelcomeMessageRecord} from './welcomeMessage'

const messageOf = (communityId: string) =>
  FirebaseDatabase().ref(databasePath`/welcomeMessages/${communityId}`)

export const WelcomeMessageFirebase = {
  Fetch: async (communityId: string) =>
    (await messageOf(communityId).once('value')).val<WelcomeMessageRecord>(),

  Update: (communityId: string, fields: WelcomeMessageRecord) =>
    messageOf(communityId).update(fields),
}
