import {Experiments} from './Experiments'
import {BooleanFlag} from './flags'

const state = Experiments.getState()

export const ExperimentFlags = {
  /** A member's profile shows how many people the member has invited. */
  InviteCount_UserProfile: new BooleanFlag(state, 'InviteCount_UserProfile', false, true),
  /** Topics are created in steps instead of in one form. */
  Topics_CreateFlow: new BooleanFlag(state, 'Topics_CreateFlow', false),
}
