import type {CommunityProfileRecord} from '../groups/communityProfileRecord'
import type {AppThunk} from '../store/thunk'

/**
 * What the bars, the gates and the links ask of areas that are not built yet. Each answer is that
 * of a person for whom there is nothing to tell, and goes when its area lands.
 */

// Waits for the chat area.
export const LoadOneUserChatState =
  (_threadType: string, _threadId: string, _userId: string): AppThunk<Promise<void>> =>
  async () =>
    undefined

// Waits for the group content area.
export const useShouldShowWaiver = (_profile: CommunityProfileRecord, _isEnabled: boolean) => false

// Waits for the account area.
export const usePrivateInfo = () => ({isLoading: false, userHasCompletedPrivateInfo: true})
