import {Spinner} from '@/ui/buttons/Spinner'
import {PureLinkedBankAccount} from './PureLinkedBankAccount'
import {usePayoutAccount} from './usePayoutAccount'
import type {PayoutMode, PayoutPagesProps} from './usePayoutPages'

type LinkedBankAccountProps = Pick<PayoutPagesProps, 'resolveOAuthMetadata'> & {
  /** by default the active group */
  communityId?: string
  mode?: PayoutMode
}

/** A group's payout account, with buttons to link one or to open its dashboard. */
export function LinkedBankAccount({communityId, ...props}: LinkedBankAccountProps) {
  const {isKnown, view} = usePayoutAccount(communityId)
  // Not shown before the account has loaded: linking a second one would replace the first.
  return isKnown ? <PureLinkedBankAccount {...view} {...props} /> : <Spinner />
}
