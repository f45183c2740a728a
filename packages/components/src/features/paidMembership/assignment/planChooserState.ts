import type {TextKey} from '@/translations/textKeys'

export const MembershipPlanChooserUiState = {ERROR: 2, IDLE: 0, SAVING: 1} as const
export type MembershipPlanChooserUiState =
  (typeof MembershipPlanChooserUiState)[keyof typeof MembershipPlanChooserUiState]

type PlanChooserState = {
  /** Why the back end rejected the change; undefined for other errors. */
  refusal?: TextKey
  saveState: MembershipPlanChooserUiState
  /** Remains set after saving, for the confirmation message. */
  savingPlanId: string
  showConfirmation: boolean
  showContextualMenu: boolean
}

type PlanChooserAction =
  | {planId: string; type: 'planChanged'}
  | {refusal: TextKey | undefined; type: 'saveError'}
  | {type: 'dismissConfirmation' | 'menuClosed' | 'menuOpened' | 'saveSuccess'}

export const initialPlanChooserState: PlanChooserState = {
  saveState: MembershipPlanChooserUiState.IDLE,
  savingPlanId: '',
  showConfirmation: false,
  showContextualMenu: false,
}

export const reducePlanChooser = (
  state: PlanChooserState,
  action: PlanChooserAction,
): PlanChooserState => {
  const {ERROR, IDLE, SAVING} = MembershipPlanChooserUiState
  switch (action.type) {
    case 'dismissConfirmation':
      return {...state, savingPlanId: '', showConfirmation: false}
    case 'menuClosed':
      return {...state, showContextualMenu: false}
    case 'menuOpened':
      return {...state, showContextualMenu: true}
    case 'planChanged':
      return {
        saveState: SAVING,
        savingPlanId: action.planId,
        showConfirmation: false,
        showContextualMenu: false,
      }
    case 'saveError':
      return {...state, refusal: action.refusal, saveState: ERROR, savingPlanId: ''}
    case 'saveSuccess':
      return {...state, saveState: IDLE, showConfirmation: true}
  }
}
