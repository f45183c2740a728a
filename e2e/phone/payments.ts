/** The payment library's native half, in whose sheet everybody takes the same card. */
import type {Answers} from './turboModules.ts'

const card = {'card[cvc]': '123', 'card[exp_month]': '12', 'card[exp_year]': '2040'}
const typedCard = {...card, 'card[number]': '4242424242424242', type: 'card'}

type Choice = {paymentMethodData: {paymentMethodId: string}}

export const playPayments = (
  emit: (event: string, body: unknown) => void,
  port: number,
): Answers => {
  const post = async (path: string, fields: Record<string, string>) => {
    const body = new URLSearchParams(fields)
    const response = await fetch(`http://localhost:${port}/v1/${path}`, {body, method: 'POST'})
    return response.json()
  }
  let finish = (_: {error?: unknown}): void => undefined

  const confirm = async (secret: string, {paymentMethodData}: Choice) => {
    const [id = ''] = secret.split('_secret_')
    const kind = id.startsWith('seti_') ? 'setup_intents' : 'payment_intents'
    const {error} = await post(`${kind}/${id}/confirm`, {
      client_secret: secret,
      payment_method: paymentMethodData.paymentMethodId,
    })
    return error ? {error: {code: 'Failed', ...error}} : {paymentIntent: {id}, setupIntent: {id}}
  }

  return {
    StripeSdk: {
      confirmPayment: confirm,
      confirmPaymentSheetPayment: async () => {
        const {card: details, id} = await post('payment_methods', typedCard)
        const Card = {...details, expMonth: details.exp_month, expYear: details.exp_year}
        const finished = new Promise<{error?: unknown}>(resolve => {
          finish = resolve
        })
        emit('onConfirmHandlerCallback', {paymentMethod: {Card, id, paymentMethodType: 'Card'}})
        const {error} = await finished
        return error ? {error} : {}
      },
      confirmSetupIntent: confirm,
      initPaymentSheet: {},
      intentCreationCallback: async (result: {error?: unknown}) => finish(result),
      presentPaymentSheet: {paymentOption: {label: '4242'}},
    },
  }
}
