import {Spinner} from '@/ui/buttons/Spinner'
import {PureNewLinkedBankAccount} from './PureNewLinkedBankAccount'
import {usePayoutAccount} from './usePayoutAccount'

/** The active group's payout account, for the settings of its paid membership. */
export function NewLinkedBankAccount() {
  const {isKnown, view} = usePayoutAccount()
  return isKnown ? <PureNewLinkedBankAccount {...view} /> : <Spinner />
}
