import type {UserCredential} from '@/model/data/firebaseClients'
import {signInInBrowser} from './browserSocialSignIn'

export const configureGoogleSignIn = (_webClientId: string): void => undefined

/** Returns null if the user cancels. */
export const signInOnGoogleDevice = (): Promise<UserCredential | null> => signInInBrowser('google')

/** Nothing to do: the browser manages its own Google session. */
export const signOutOfGoogle = async (): Promise<void> => undefined
