import type {UserCredential} from '@/model/data/firebaseClients'
import {signInInBrowser} from './browserSocialSignIn'

export const configureGoogleSignIn = (_webClientId: string): void => undefined

/** Null when the person changed their mind. */
export const signInOnGoogleDevice = (): Promise<UserCredential | null> => signInInBrowser('google')

/** The browser keeps its Google account to itself. */
export const signOutOfGoogle = async (): Promise<void> => undefined
