import {useEffect, useEffectEvent, useRef, useState} from 'react'
import {type Actor, createActor, fromCallback, fromPromise, type SnapshotFrom} from 'xstate'
import {AuthMachine} from './AuthMachine'
import type {AuthStateName} from './authSlice'

export type AuthMachineState = Pick<SnapshotFrom<typeof AuthMachine>, 'context' | 'value'>

type AuthMachineInputs = {
  authState: AuthStateName
  /** Whether the client has told who is signed in. */
  firebaseAuthLoaded: boolean
  firebaseUserId: string
  isAnonymous: boolean
  /** Hears of every state at once, also of those that pass before anything is drawn. */
  onStateChanged: (state: AuthMachineState) => void
  /** Fails by throwing. */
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
            sendBack({type: 'SESSION_IS_SET_UP'})
          }),
          signingOutService: fromPromise(() => signOut()),
        },
      }),
    )
    let last = actor.getSnapshot()
    actor.subscribe(next => {
      // A dropped event is reported as well.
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

  useEffect(() => {
    if (!firebaseAuthLoaded) return
    if (!firebaseUserId) machine.current?.send({type: 'AUTH_CHANGE_NO_USER'})
    else {
      const type = isAnonymous ? 'AUTH_CHANGE_ANONYMOUS_USER' : 'AUTH_CHANGE_USER'
      machine.current?.send({type, userId: firebaseUserId})
    }
  }, [firebaseAuthLoaded, firebaseUserId, isAnonymous])

  return state
}
