import {Addresses} from '@/config/settings'
import {GetZorviConfig} from '@/config/ZorviConfig'
import {randomUuid} from '@/model/device/randomUuid'
import {databasePath} from '@/model/data/database/databasePath'
import {FirebaseDatabase} from '@/model/data/database/FirebaseDatabase'
import {FirebaseServerTimestamp} from '@/model/data/database/serverValues'
import {writeWhileConnected} from '@/model/data/database/writeWhileConnected'
import {emulatedServicesAddress} from '@/model/data/UseFirebaseEmulators'

let runSecret: string | undefined

/** One for the whole run; the back end compares it when the provider sends the person back. */
const findSecret = () => (runSecret ??= randomUuid())

/**
 * Tells the back end what to compare. Belongs to the press that opens the provider's page: written any
 * earlier, it would take the place of the secret of another leader who is just filling that page in.
 */
export const SaveOAuthSecret = (communityId: string) =>
  writeWhileConnected(() =>
    FirebaseDatabase()
      .ref(databasePath`/stripe/oauth/${communityId}`)
      .set({secret: findSecret(), timestampCreation: FirebaseServerTimestamp()}),
  )

/** The provider's page on which a group's leader links the account that the group is paid through. */
export const GenerateOAuthUrl = ({
  build,
  communityId,
  communityName,
  platform,
  stripeConnectAccountId,
  userEmail,
  userFirstName,
  userLastName,
}: {
  build: string
  communityId: string
  communityName: string
  /** the name of the device's system */
  platform: string
  stripeConnectAccountId: string
  userEmail: string
  userFirstName: string
  userLastName: string
}) => {
  const parameters = {
    client_id: stripeConnectAccountId,
    state: [build, communityId, findSecret(), platform].join(':'),
    scope: 'read_write',
    response_type: 'code',
    'stripe_user[email]': userEmail,
    'stripe_user[business_name]': communityName,
    'stripe_user[first_name]': userFirstName,
    'stripe_user[last_name]': userLastName,
    'stripe_user[url]': `${GetZorviConfig('prod').WEB_APP_DOMAIN}/g/${communityId}`,
    'stripe_user[country]': 'US',
  }
  const query = Object.entries(parameters).map(
    ([name, value]) => `${name}=${encodeURIComponent(value)}`,
  )
  const host = emulatedServicesAddress() ?? Addresses.connect
  return `${host}/express/oauth/authorize?${query.join('&')}`
}
