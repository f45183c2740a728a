import {databasePath} from '../../data/databasePath'
import {FirebaseDatabase} from '../../data/FirebaseDatabase'
import {readWhileConnected, writeWhileConnected} from '../../data/writeWhileConnected'
import {
  type CommunitiesRootState,
  selectActiveCommunityId,
  selectActiveGroupAdminSettings,
} from '../../groups/communitiesSelectors'
import type {MailchimpAudience, MailchimpSettingsRecord} from '../../groups/communityRecords'
import {MailchimpSettingsLoaded} from '../../groups/groupsActions'
import type {AppThunk} from '../../store/thunk'

type MailchimpThunk = AppThunk<Promise<void>, Pick<CommunitiesRootState, 'communities'>>

const settingsOf = (communityId: string) =>
  FirebaseDatabase().ref(databasePath`/communityAdmin/${communityId}/mailchimp`)

/** Absent fields are removed. */
const save =
  (changes: {
    [Field in keyof MailchimpSettingsRecord]: MailchimpSettingsRecord[Field]
  }): MailchimpThunk =>
  async (dispatch, getState) => {
    const communityId = selectActiveCommunityId(getState())
    if (!communityId) return
    const updates = Object.fromEntries(
      Object.entries(changes).map(([field, value]) => [field, value ?? null]),
    )
    await writeWhileConnected(() => settingsOf(communityId).update(updates))
    // Nothing follows this record.
    const settings = {...selectActiveGroupAdminSettings(getState()).mailchimp, ...changes}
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

  SaveApiKey: (apiKey: string) => save({apiKey}),

  SaveSyncedAudience: (syncedAudience: MailchimpAudience | undefined) => save({syncedAudience}),
}
