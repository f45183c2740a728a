import type {PickerEntityType} from './MemberAndRolePickerContext'

/** What each set of people is called where it is changed. */
export const pickerTexts = {
  roleMember: {add: 'shared:addMembers', explainer: null},
  threadModerator: {add: 'topics:addModerators', explainer: 'topics:addModeratorsExplainerText'},
  threadParticipant: {
    add: 'topics:addParticipants',
    explainer: 'topics:addParticipantsExplainerText',
  },
} as const satisfies Record<PickerEntityType, {add: string; explainer: string | null}>
