import type {MembershipPlanRecord} from '@/model/payments/membershipRecords'
import {Scrolling} from '@/ui/gallery/Scrolling'
import type {StoryGroup} from '@/ui/gallery/storyGroup'
import {MemberFacingMembershipTier} from './MemberFacingMembershipTier'

const tier = (name: string, plan: MembershipPlanRecord) => () => (
  <MemberFacingMembershipTier plan={{active: true, description: name, name, ...plan}} />
)

export const MemberFacingMembershipTierStories: StoryGroup = {
  decorators: [Scrolling],
  stories: {
    Monthy: tier('Standard', {
      price: {amountInCents: 3000, interval: 'month'},
      requiresApproval: true,
    }),
    Yearly: tier('Yearly', {price: {amountInCents: 300_000}}),
    Exempt: tier('Exempt', {price: {amountInCents: 30_000}, userVisible: false}),
  },
  title: 'Membership Membership Tiers',
}
