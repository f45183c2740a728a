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

const getPath = (communityId: string) => databasePath`/communityAdmin/${communityId}/mailchimp`

const load =
  (communityId: string): MailchimpThunk =>
  async dispatch => {
    const snapshot = await readWhileConnected(() =>
      FirebaseDatabase().ref(getPath(communityId)).once('value'),
    )
    const settings = snapshot.val<MailchimpSettingsRecord>()
    dispatch(MailchimpSettingsLoaded({communityId, settings}))
  }

type Changes = {[Field in keyof MailchimpSettingsRecord]: MailchimpSettingsRecord[Field]}

/** Deletes fields whose value is undefined. */
const save =
  (changes: Changes, groupId?: string): MailchimpThunk =>
  async (dispatch, getState) => {
    const communityId = groupId ?? selectActiveCommunityId(getState())
    if (!communityId) return
    const updates = Object.fromEntries(
      Object.entries(changes).map(([field, value]) => [field, value ?? null]),
    )
    const loaded = selectAdminSettings(getState())[communityId]?.mailchimp
    const fields = Object.keys(changes) as (keyof Changes)[]
    try {
      const baseValues = Object.fromEntries(fields.map(field => [field, loaded?.[field]]))
      await writeIfUnchanged(getPath(communityId), updates, baseValues)
    } catch (error) {
      // Another leader may have changed the settings. They have no listener, so they are loaded again.
      await dispatch(load(communityId)).catch(() => undefined)
      throw error
    }
    const settings = {...selectAdminSettings(getState())[communityId]?.mailchimp, ...changes}
    dispatch(MailchimpSettingsLoaded({communityId, settings}))
  }

/** The group's connection to its leader's Mailchimp account. */
export const MailchimpFirebase = {
  LoadMailchimpSettings: (): MailchimpThunk => async (dispatch, getState) => {
    const communityId = selectActiveCommunityId(getState())
    if (communityId) await dispatch(load(communityId))
  },

  /**
   * Saves for the active group by default. Pass `communityId` if the user may have switched groups while the
   * key was being tested.
   */
  SaveApiKey: (apiKey: string, communityId?: string) => save({apiKey}, communityId),

  SaveSyncedAudience: (syncedAudience: MailchimpAudience | undefined) => save({syncedAudience}),
}
