import {emulatedServicesAddress} from '@/model/data/UseFirebaseEmulators'

/** Browsers can't send text messages. The local back end prints the message instead. */
export const composeTextMessage = async (phoneNumber: string, body: string): Promise<void> => {
  const address = emulatedServicesAddress()
  if (!address) throw new Error('Text messages are not supported here')
  await fetch(`${address}/texts`, {body: JSON.stringify({body, phoneNumber}), method: 'POST'})
}
