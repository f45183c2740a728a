import type {LoggingService} from '@/model/analytics/LoggingService'
import {type AuthRootState, selectActiveUserId} from '@/model/auth/authSelectors'
import {
  selectActiveUserEmail,
  selectActiveUserFullName,
  type UserSettingsRootState,
} from '@/model/auth/settings/userSettingsSelectors'
import {FirebaseFunctions} from '@/model/data/calls/FirebaseFunctions'
import {FirebaseFunctionsCallable} from '@/model/data/calls/FirebaseFunctionsCallable'
import {attachListener} from '@/model/data/database/attachListener'
import {databasePath} from '@/model/data/database/databasePath'
import {FirebaseDatabase} from '@/model/data/database/FirebaseDatabase'
import {Listeners} from '@/model/data/database/Listeners'
import {loadAndSubscribe} from '@/model/data/database/loadAndSubscribe'
import {RetriableFirebaseListener} from '@/model/data/database/RetriableFirebaseListener'
import type {AppThunk} from '@/model/store/thunk'
import {GenerateOAuthUrl, SaveOAuthSecret} from './GenerateOAuthUrl'
import type {
  ExternalAccountRecord,
  IncompletePaymentRecord,
  PaymentRecord,
  StripeAccountRecord,
  StripeUserRecord,
} from './paymentRecords'
import {
  StripeAccountMappingUpdated,
  StripeAccountUpdated,
  StripeGroupPaymentsLoaded,
  StripeIncompletePaymentsLoaded,
  StripePayoutPlacesLoaded,
  StripeRemovePaymentMethod,
  StripeUserPaymentsLoaded,
  StripeUserUpdated,
} from './stripeActions'
import {selectStripeGroupPayments, type StripeRootState} from './stripeSelectors'

const database = FirebaseDatabase

/**
 * Users whose Stripe customer is being created. Without this, each update of their record would
 * start another request.
 */
const customerRequests = new Set<string>()

const createCustomer =
  (userId: string, logger: LoggingService): AppThunk<Promise<void>, UserSettingsRootState> =>
  async (_, getState) => {
    if (customerRequests.has(userId)) return
    customerRequests.add(userId)
    const email = selectActiveUserEmail(getState())
    const name = selectActiveUserFullName(getState())
    try {
      await FirebaseFunctionsCallable({
        logger,
        name: 'stripe-createCustomer',
        payload: {email, name, userId},
      })
    } catch {
      // Retried when the next record without a customer arrives.
    }
    customerRequests.delete(userId)
  }

/** Customers, payments and the groups' payout accounts. */
export const StripeFirebase = {
  AccountListener:
    (accountId: string): AppThunk =>
    dispatch =>
      attachListener(
        Listeners,
        'STRIPE_ACCOUNTS',
        accountId,
        () => database().ref(databasePath`/stripe/accounts/${accountId}`),
        {
          value: snapshot => {
            const account = snapshot.val<StripeAccountRecord>() ?? {}
            dispatch(StripeAccountUpdated({account, accountId}))
          },
        },
      ),

  /** Listens to the group's account id, and to that account. */
  CommunityMetadataListener:
    (communityId: string): AppThunk =>
    dispatch =>
      RetriableFirebaseListener(shouldRetry =>
        attachListener(
          Listeners,
          'STRIPE_COMMUNITY_METADATA',
          communityId,
          () => database().ref(databasePath`/stripe/communityToAccountMap/${communityId}`),
          {
            value: snapshot => {
              const accountId = snapshot.val<string>() ?? ''
              dispatch(StripeAccountMappingUpdated({accountId, communityId}))
              dispatch(StripeFirebase.AccountListener(accountId))
            },
          },
          shouldRetry,
        ),
      ),

  /** Loads only payments newer than those in the store. */
  CommunityPaymentsListener:
    (communityId: string): AppThunk<Promise<void>, StripeRootState> =>
    (dispatch, getState) => {
      const store = (payments: Record<string, PaymentRecord>) =>
        dispatch(StripeGroupPaymentsLoaded({communityId, payments}))
      return loadAndSubscribe<PaymentRecord>('STRIPE_COMMUNITY_PAYMENTS', communityId, {
        list: () => database().ref(databasePath`/stripe/communityPayments/${communityId}`),
        onAdded: (paymentId, payment) => store({[paymentId]: payment}),
        onLoaded: store,
        orderedBy: 'timestampPayment',
        // Includes the newest stored time, because another payment may have the same timestamp.
        start: () => {
          const storedPayments = Object.values(
            selectStripeGroupPayments(getState())[communityId] ?? {},
          )
          return storedPayments.reduce(
            (newest, one) => Math.max(newest, one.timestampPayment ?? 0),
            0,
          )
        },
      })
    },

  /** The platform's fee on a group's payments, in percent. */
  FetchCommunityZorviPlatformFeePct: async (communityId: string, logger: LoggingService) => {
    const {data} = await FirebaseFunctionsCallable({
      logger,
      name: 'stripe-zorviPlatformFee',
      payload: {communityId},
    })
    return data
  },

  GenerateOAuthUrl,

  IncompletePaymentsListener:
    (userId: string): AppThunk =>
    dispatch =>
      attachListener(
        Listeners,
        'STRIPE_INCOMPLETE_PAYMENTS',
        userId,
        () => database().ref(databasePath`/stripe/incompletePayments/${userId}`),
        {
          value: snapshot =>
            dispatch(
              StripeIncompletePaymentsLoaded(
                snapshot.val<Record<string, IncompletePaymentRecord>>() ?? {},
              ),
            ),
        },
      ),

  /** Removes the card from the store at once, even if the write fails. */
  RemovePaymentMethod: (): AppThunk<Promise<void>, AuthRootState> => async (dispatch, getState) => {
    const userId = selectActiveUserId(getState())
    if (!userId) return
    dispatch(StripeRemovePaymentMethod())
    await database()
      .ref(databasePath`/stripe/users/${userId}/paymentMethod`)
      .set(null)
  },

  /**
   * The bank accounts and cards that receive a group's money. Only the group's leaders may read
   * them.
   */
  PayoutPlacesListener:
    (accountId: string): AppThunk =>
    dispatch =>
      attachListener(
        Listeners,
        'STRIPE_PAYOUT_PLACES',
        accountId,
        () => database().ref(databasePath`/stripe/payoutPlaces/${accountId}`),
        {
          value: snapshot => {
            const places = snapshot.val<Record<string, ExternalAccountRecord>>() ?? {}
            dispatch(StripePayoutPlacesLoaded({accountId, places}))
          },
        },
      ),

  /** Disputes a payment. Throws the back end's error code if the dispute is rejected. */
  SaveDisputedPayment: async (dispute: {paymentId: string; rationale: string}) => {
    const send = FirebaseFunctions().httpsCallable<{errorCode?: string} | null>(
      'stripe-saveDisputedPayment',
    )
    const {data} = await send(dispute)
    if (!data) throw new Error('No response to the dispute')
    if (data.errorCode) throw new Error(data.errorCode)
  },

  SaveOAuthSecret,

  UserListener:
    (userId: string, logger: LoggingService): AppThunk =>
    dispatch =>
      attachListener(
        Listeners,
        'STRIPE_USER',
        userId,
        () => database().ref(databasePath`/stripe/users/${userId}`),
        {
          value: snapshot => {
            const customer = snapshot.val<StripeUserRecord>()
            dispatch(StripeUserUpdated(customer))
            if (!customer?.customerId) void dispatch(createCustomer(userId, logger))
          },
        },
      ),

  UserPaymentsListener:
    (userId: string): AppThunk =>
    dispatch =>
      attachListener(
        Listeners,
        'STRIPE_USER_PAYMENTS',
        userId,
        () => database().ref(databasePath`/stripe/userPayments/${userId}`),
        {
          value: snapshot =>
            dispatch(StripeUserPaymentsLoaded(snapshot.val<Record<string, PaymentRecord>>() ?? {})),
        },
      ),
}
