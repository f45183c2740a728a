import type {CommunityProfileRecord} from '../groups/communityProfileRecord'

/**
 * What the bars, the gates and the links ask of areas that are not built yet. Each answer is that
 * of a person for whom there is nothing to tell, and goes when its area lands.
 */

// Waits for the group content area.
export const useShouldShowWaiver = (_profile: CommunityProfileRecord, _isEnabled: boolean) => false
