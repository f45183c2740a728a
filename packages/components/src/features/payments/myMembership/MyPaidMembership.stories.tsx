import {useState} from 'react'
import {PaidMembershipStatus} from '@/model/payments/membershipRecords'
import {DAY} from '@/model/time/durations'
import {ZorviCard} from '@/ui/cards/ZorviCard'
import type {StoryGroup} from '@/ui/gallery/storyGroup'
import {Variants} from '@/ui/gallery/Variants'
import {PureGroupPaidMembershipInfo} from './PureGroupPaidMembershipInfo'

const ignore = () => undefined
const succeed = async () => true

const membershipTier = {
  firstIntervalAdjustment: {amountInCents: 10_001},
  price: {amountInCents: 4999, interval: 'month' as const},
}

type PanelProps = {cancelAtPeriodEnd?: boolean; status: PaidMembershipStatus}

function Panel({cancelAtPeriodEnd = false, status}: PanelProps) {
  const [currentPeriodEndTimestamp] = useState(() => Date.now() + 10 * DAY)
  return (
    <ZorviCard>
      <PureGroupPaidMembershipInfo
        canUpgradeMembership={false}
        communityProfile={null}
        freeTrialEnd={currentPeriodEndTimestamp}
        membershipTier={membershipTier}
        nextMembershipTier={null}
        onCancelChanges={succeed}
        onCancelMembership={succeed}
        onChangeMembership={ignore}
        onRestoreMembership={succeed}
        onStartMembership={ignore}
        paidMembershipStatus={status}
        subscription={{cancelAtPeriodEnd, currentPeriodEndTimestamp}}
      />
    </ZorviCard>
  )
}

const variants: Record<string, PanelProps> = {
  active: {status: PaidMembershipStatus.ACTIVE},
  canceled: {cancelAtPeriodEnd: true, status: PaidMembershipStatus.CANCELED_USER},
  exempt: {status: PaidMembershipStatus.PAUSED},
  freeTrial: {status: PaidMembershipStatus.TRIALING},
  pastDue: {status: PaidMembershipStatus.PAST_DUE},
}

export const MyPaidMembershipStories: StoryGroup = {
  stories: {all: () => <Variants render={props => <Panel {...props} />} variants={variants} />},
  title: 'GroupSettings/MyPaidMembership',
}
