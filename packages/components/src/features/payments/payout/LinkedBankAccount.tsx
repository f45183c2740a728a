import {Spinner} from '@/ui/buttons/Spinner'
import {PureLinkedBankAccount} from './PureLinkedBankAccount'
import {usePayoutAccount} from './usePayoutAccount'
import type {PayoutMode, PayoutPagesProps} from './usePayoutPages'

type LinkedBankAccountProps = Pick<PayoutPagesProps, 'resolveOAuthMetadata'> & {
  /** by default the active group */
  communityId?: string
  mode?: PayoutMode
}

/** The account through which a group is paid; whoever sees it may link one, or look after it. */
export function LinkedBankAccount({communityId, ...props}: LinkedBankAccountProps) {
  const {isKnown, view} = usePayoutAccount(communityId)
  // Offered too early, a second account would take the payouts from the first.
  return isKnown ? <PureLinkedBankAccount {...view} {...props} /> : <Spinner />
}
