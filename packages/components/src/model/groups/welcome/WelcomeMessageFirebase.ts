import {databasePath} from '../../data/databasePath'
import {FirebaseDatabase} from '../../data/FirebaseDatabase'

/** The first words that a group has for its new members. */
export type WelcomeMessageRecord = {
  /** Off: new members are not greeted. */
  enabled?: boolean
  /** The member who says the message. */
  greeterUserId?: string
  message?: string
}

const messageOf = (communityId: string) =>
  FirebaseDatabase().ref(databasePath`/welcomeMessages/${communityId}`)

export const WelcomeMessageFirebase = {
  Fetch: async (communityId: string) =>
    (await messageOf(communityId).once('value')).val<WelcomeMessageRecord>(),

  Update: (communityId: string, fields: WelcomeMessageRecord) =>
    messageOf(communityId).update(fields),
}
