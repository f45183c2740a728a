import {Addresses} from '@/config/settings'
import {GetZorviConfig} from '@/config/ZorviConfig'
import {randomUuid} from '@/model/device/randomUuid'
import {databasePath} from '@/model/data/database/databasePath'
import {FirebaseDatabase} from '@/model/data/database/FirebaseDatabase'
import {FirebaseServerTimestamp} from '@/model/data/database/serverValues'
import {writeWhileConnected} from '@/model/data/database/writeWhileConnected'
import {emulatedServicesAddress} from '@/model/data/UseFirebaseEmulators'

let oauthSecret: string | undefined

/**
 * Used until the app restarts. The back end compares it when the payment provider redirects the
 * user back.
 */
const getOAuthSecret = () => (oauthSecret ??= randomUuid())

/**
 * Stores the secret that the back end compares. Call it only when the user opens the provider's
 * page: each group has one secret, so an earlier call could replace that of another leader who is
 * filling in the page.
 */
export const SaveOAuthSecret = (communityId: string) =>
  writeWhileConnected(() =>
    FirebaseDatabase()
      .ref(databasePath`/stripe/oauth/${communityId}`)
      .set({secret: getOAuthSecret(), timestampCreation: FirebaseServerTimestamp()}),
  )

/** The URL of the payment provider's page on which a leader connects the group's payout account. */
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
  /** the device's operating system */
  platform: string
  stripeConnectAccountId: string
  userEmail: string
  userFirstName: string
  userLastName: string
}) => {
  const parameters = {
    client_id: stripeConnectAccountId,
    state: [build, communityId, getOAuthSecret(), platform].join(':'),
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
