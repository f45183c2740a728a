import {databasePath} from '@/model/data/database/databasePath'
import {FirebaseDatabase} from '@/model/data/database/FirebaseDatabase'
import {readWhileConnected, writeWhileConnected} from '@/model/data/database/writeWhileConnected'
import {
  type CommunitiesRootState,
  selectActiveCommunityId,
  selectAdminSettings,
} from '@/model/groups/communitiesSelectors'
import type {MailchimpAudience, MailchimpSettingsRecord} from '@/model/groups/communityRecords'
import {MailchimpSettingsLoaded} from '@/model/groups/groupsActions'
import type {AppThunk} from '@/model/store/thunk'

type MailchimpThunk = AppThunk<Promise<void>, Pick<CommunitiesRootState, 'communities'>>

const settingsOf = (communityId: string) =>
  FirebaseDatabase().ref(databasePath`/communityAdmin/${communityId}/mailchimp`)

type Changes = {[Field in keyof MailchimpSettingsRecord]: MailchimpSettingsRecord[Field]}

/** Absent fields are removed. */
const save =
  (changes: Changes, givenId?: string): MailchimpThunk =>
  async (dispatch, getState) => {
    const communityId = givenId ?? selectActiveCommunityId(getState())
    if (!communityId) return
    const updates = Object.fromEntries(
      Object.entries(changes).map(([field, value]) => [field, value ?? null]),
    )
    await writeWhileConnected(() => settingsOf(communityId).update(updates))
    // Nothing follows this record.
    const settings = {...selectAdminSettings(getState())[communityId]?.mailchimp, ...changes}
    dispatch(MailchimpSettingsLoaded({communityId, settings}))
  }

/** The group's tie to its leader's own Mailchimp account. */
export const MailchimpFirebase = {
  LoadMailchimpSettings: (): MailchimpThunk => async (dispatch, getState) => {
    const communityId = selectActiveCommunityId(getState())
    if (!communityId) return
    const snapshot = await readWhileConnected(() => settingsOf(communityId).once('value'))
    const settings = snapshot.val<MailchimpSettingsRecord>()
    dispatch(MailchimpSettingsLoaded({communityId, settings}))
  },

  /** In the active group, unless another is named: the key may have been tested meanwhile. */
  SaveApiKey: (apiKey: string, communityId?: string) => save({apiKey}, communityId),

  SaveSyncedAudience: (syncedAudience: MailchimpAudience | undefined) => save({syncedAudience}),
}
