import {selectActiveGroupAllMembershipPlanUserIds} from './planSelectors'

type State = Parameters<typeof selectActiveGroupAllMembershipPlanUserIds>[0]

it('counts each member once, by an admin’s word before their own choice', () => {
  const pays = (priceId: string, status = 'active') => ({priceId, status})
  const state = {
    communities: {
      FIELD_ACTIVE_COMMUNITY_ID: 'choir',
      FIELD_COMMUNITY_MEMBERS: {choir: {ann: {}, ben: {}, cho: {}, dee: {}}},
    },
    stripe: {
      membershipPlanAssignments: {choir: {ann: 'gold', ben: '', gone: 'gold'}},
      subscriptionsForGroup: {
        choir: {ann: pays('basic'), ben: pays('basic'), cho: pays('basic', 'canceled')},
      },
    },
  } as unknown as State
  expect(selectActiveGroupAllMembershipPlanUserIds(state)).toEqual(
    new Map([
      ['basic', new Set(['ben'])],
      ['gold', new Set(['ann'])],
    ]),
  )
})
