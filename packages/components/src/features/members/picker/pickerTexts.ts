import type {PickerEntityType} from './MemberAndRolePickerContext'

/** Translation keys for each list of members. */
export const pickerTexts = {
  roleMember: {add: 'shared:addMembers', explainer: null},
  threadModerator: {add: 'topics:addModerators', explainer: 'topics:addModeratorsExplainerText'},
  threadParticipant: {
    add: 'topics:addParticipants',
    explainer: 'topics:addParticipantsExplainerText',
  },
} as const satisfies Record<PickerEntityType, {add: string; explainer: string | null}>
