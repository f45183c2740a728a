import {selectActiveGroupAllMembershipPlanUserIds, selectGroupPaymentPlans} from './planSelectors'
import {SortMembershipTiers} from './SortMembershipTiers'

type State = Parameters<typeof selectActiveGroupAllMembershipPlanUserIds>[0]

it('counts each member once, and prefers an assigned plan over a subscription', () => {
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

it('offers the plan of an invitation first, even if it is hidden', () => {
  const plan = (id: string, userVisible: boolean, active = true) => ({active, id, userVisible})
  const offered = (invited?: string) => {
    const state = {
      auth: {},
      communityProfiles: {
        FIELD_COMMUNITY_PROFILES: {
          choir: {
            membershipPlans: {
              basic: plan('basic', true),
              old: plan('old', true, false),
              patron: plan('patron', false),
            },
          },
        },
      },
      stripe: {user: {invitedPlanIds: {choir: invited}}},
    } as unknown as Parameters<typeof selectGroupPaymentPlans>[0]
    return selectGroupPaymentPlans(state, 'choir').map(({id}) => id)
  }
  expect(offered()).toEqual(['basic'])
  expect(offered('patron')).toEqual(['patron', 'basic'])
  expect(offered('old')).toEqual(['basic'])
})

it('sorts the primary plan first, then by price, then plans that need approval and hidden ones', () => {
  const costs = (amountInCents: number) => ({price: {amountInCents}})
  const plans = [
    {id: 'hidden', userVisible: false, ...costs(100)},
    {id: 'approved', requiresApproval: true},
    {id: 'ten', ...costs(1000)},
    {id: 'third', order: 5, ...costs(90_000)},
    {id: 'free', ...costs(0)},
    {id: 'primary', primary: true, ...costs(5000)},
  ]
  expect(SortMembershipTiers(plans).map(({id}) => id)).toEqual([
    'primary',
    'free',
    'third',
    'ten',
    'approved',
    'hidden',
  ])
})
