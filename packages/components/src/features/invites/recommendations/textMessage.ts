import {emulatedServicesAddress} from '@/model/data/UseFirebaseEmulators'

/** Browsers send no texts; the local back end prints what a phone would send. */
export const composeTextMessage = async (phoneNumber: string, body: string): Promise<void> => {
  const address = emulatedServicesAddress()
  if (!address) throw new Error('There is no app for text messages')
  await fetch(`${address}/texts`, {body: JSON.stringify({body, phoneNumber}), method: 'POST'})
}
