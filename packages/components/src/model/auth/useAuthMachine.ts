import {useEffect, useEffectEvent, useRef, useState} from 'react'
import {type Actor, createActor, fromCallback, fromPromise, type SnapshotFrom} from 'xstate'
import {type AuthEvent, AuthMachine} from './AuthMachine'
import type {AuthState} from './authSlice'

export type AuthMachineState = Pick<SnapshotFrom<typeof AuthMachine>, 'context' | 'value'>

type AuthMachineInputs = {
  authState: AuthState
  /** Whether the Firebase client has reported who is signed in. */
  firebaseAuthLoaded: boolean
  firebaseUserId: string
  isAnonymous: boolean
  /** Whether the last reported user is still the Firebase client's current user. */
  isReportCurrent: () => boolean
  /** Called synchronously for every state, including those that end before the next render. */
  onStateChanged: (state: AuthMachineState) => void
  /** Throws if the setup fails. */
  signingInService: (userId: string) => void
  signingOutService: () => Promise<void>
}

const firstState: AuthMachineState = {
  context: {anonymousUserId: '', userId: ''},
  value: 'rehydrating',
}

export const useAuthMachine = ({
  authState,
  firebaseAuthLoaded,
  firebaseUserId,
  isAnonymous,
  isReportCurrent,
  onStateChanged,
  signingInService,
  signingOutService,
}: AuthMachineInputs): AuthMachineState => {
  const machine = useRef<Actor<typeof AuthMachine>>(null)
  const [state, setState] = useState(firstState)
  const signIn = useEffectEvent(signingInService)
  const signOut = useEffectEvent(signingOutService)
  const handleState = useEffectEvent((next: AuthMachineState) => {
    setState(next)
    onStateChanged(next)
  })

  useEffect(() => {
    const actor = createActor(
      AuthMachine.provide({
        actors: {
          signingInService: fromCallback(({input, sendBack}) => {
            signIn(input.userId)
            sendBack({type: 'SESSION_READY'})
          }),
          signingOutService: fromPromise(() => signOut()),
        },
      }),
    )
    let last = actor.getSnapshot()
    actor.subscribe(next => {
      // XState also notifies subscribers of ignored events.
      if (next === last) return
      last = next
      handleState(next)
    })
    actor.start()
    machine.current = actor
    return () => {
      actor.stop()
    }
  }, [])

  useEffect(() => {
    if (authState === 'USER_INITIATED_SIGN_OUT') machine.current?.send({type: 'SIGN_OUT_BEGIN'})
  }, [authState])

  const sendReport = useEffectEvent(() => {
    if (!firebaseAuthLoaded) return
    const userType = isAnonymous ? 'AUTH_CHANGE_ANONYMOUS_USER' : 'AUTH_CHANGE_USER'
    const report: AuthEvent = firebaseUserId
      ? {type: userType, userId: firebaseUserId}
      : {type: 'AUTH_CHANGE_NO_USER'}
    const current = machine.current?.getSnapshot()
    // Another user has signed in from another browser tab: end this session first.
    const isReplaced = current?.value === 'signedIn' && current.context.userId !== firebaseUserId
    machine.current?.send(isReplaced ? {type: 'AUTH_CHANGE_NO_USER'} : report)
  })
  useEffect(() => sendReport(), [firebaseAuthLoaded, firebaseUserId, isAnonymous])

  // The machine ignores events while signing out, so the latest user is reported again afterwards.
  const resendReport = useEffectEvent(() => {
    if (isReportCurrent()) sendReport()
  })
  useEffect(() => {
    if (state.value === 'signedOut') resendReport()
  }, [state.value])

  return state
}
