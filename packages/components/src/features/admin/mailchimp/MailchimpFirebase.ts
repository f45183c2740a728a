import {databasePath} from '@/model/data/database/databasePath'
import {FirebaseDatabase} from '@/model/data/database/FirebaseDatabase'
import {writeIfUnchanged} from '@/model/data/database/writeIfUnchanged'
import {readWhileConnected} from '@/model/data/database/writeWhileConnected'
import {
  type CommunitiesRootState,
  selectActiveCommunityId,
  selectAdminSettings,
} from '@/model/groups/communitiesSelectors'
import type {MailchimpAudience, MailchimpSettingsRecord} from '@/model/groups/communityRecords'
import {MailchimpSettingsLoaded} from '@/model/groups/groupsActions'
import type {AppThunk} from '@/model/store/thunk'

type MailchimpThunk = AppThunk<Promise<void>, Pick<CommunitiesRootState, 'communities'>>

const pathOf = (communityId: string) => databasePath`/communityAdmin/${communityId}/mailchimp`

const load =
  (communityId: string): MailchimpThunk =>
  async dispatch => {
    const snapshot = await readWhileConnected(() =>
      FirebaseDatabase().ref(pathOf(communityId)).once('value'),
    )
    const settings = snapshot.val<MailchimpSettingsRecord>()
    dispatch(MailchimpSettingsLoaded({communityId, settings}))
  }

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
    const known = selectAdminSettings(getState())[communityId]?.mailchimp
    const fields = Object.keys(changes) as (keyof Changes)[]
    try {
      const asRead = Object.fromEntries(fields.map(field => [field, known?.[field]]))
      await writeIfUnchanged(pathOf(communityId), updates, asRead)
    } catch (error) {
      // Another leader may have been quicker. Nothing follows this record.
      await dispatch(load(communityId)).catch(() => undefined)
      throw error
    }
    const settings = {...selectAdminSettings(getState())[communityId]?.mailchimp, ...changes}
    dispatch(MailchimpSettingsLoaded({communityId, settings}))
  }

/** The group's tie to its leader's own Mailchimp account. */
export const MailchimpFirebase = {
  LoadMailchimpSettings: (): MailchimpThunk => async (dispatch, getState) => {
    const communityId = selectActiveCommunityId(getState())
    if (communityId) await dispatch(load(communityId))
  },

  /** In the active group, unless another is named: the key may have been tested meanwhile. */
  SaveApiKey: (apiKey: string, communityId?: string) => save({apiKey}, communityId),

  SaveSyncedAudience: (syncedAudience: MailchimpAudience | undefined) => save({syncedAudience}),
}
