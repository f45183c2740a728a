import type {ExternalAccountRecord, StripeAccountRecord} from '@/model/payments/paymentRecords'
import {startTranslations} from '@/translations/startTranslations'
import {describeExternalAccount, findCapabilityWarning} from './accountDescription'

beforeAll(() => startTranslations())

const withDefaultAccount = (externalAccount: ExternalAccountRecord): StripeAccountRecord => ({
  externalAccounts: {
    other: {last4: '0000', type: 'card'},
    externalAccount: {...externalAccount, isDefault: true},
  },
})

it.each([
  [
    {bankName: 'Harbour Bank', last4: '6789', routingNumber: '110', type: 'bank_account'},
    'Harbour Bank',
    '⑆ 110 ⑆ •••• 6789',
  ],
  [{type: 'bank_account'}, 'Bank account', '⑆  ⑆ •••• '],
  [
    {cardBrand: 'Visa', expiresMonth: 8, expiresYear: 2030, last4: '4242', type: 'card'},
    'Visa',
    '•••• 4242 Exp 8/2030',
  ],
  [{type: 'card'}, 'Debit card', '•••• ???? Exp ??/??'],
] as const)('describes %j', (externalAccount, name, number) =>
  expect(
    describeExternalAccount(withDefaultAccount(externalAccount), 'Bank account'),
  ).toMatchObject({name, number}),
)

it('describes nothing without a default account', () =>
  expect(describeExternalAccount({externalAccounts: {one: {type: 'card'}}}, '')).toBeNull())

it.each([
  [undefined, 'pending'],
  [{cardPayments: 'active', transfers: 'active'}, null],
  [{cardPayments: 'active'}, 'pending'],
  [{cardPayments: 'active', transfers: 'inactive'}, 'attention'],
  [{cardPayments: 'inactive', transfers: 'pending'}, 'attention'],
] as const)('for the capabilities %j, the warning is %s', (capabilities, warning) =>
  expect(findCapabilityWarning({capabilities})).toBe(warning),
)
