import {assign, type EventObject, fromCallback, fromPromise, setup} from 'xstate'

type AuthContext = {anonymousUserId: string; userId: string}

export type AuthEvent =
  | {type: 'AUTH_CHANGE_ANONYMOUS_USER'; userId: string}
  | {type: 'AUTH_CHANGE_NO_USER'}
  | {type: 'AUTH_CHANGE_USER'; userId: string}
  | {type: 'SESSION_READY'}
  | {type: 'SIGN_OUT_BEGIN'}

/** AuthGate provides the two services. Events that a state doesn't list are ignored. */
export const AuthMachine = setup({
  actions: {
    clearUsers: assign({anonymousUserId: '', userId: ''}),
    updateAnonymousUserId: assign(({event}) => ({
      anonymousUserId: event.type === 'AUTH_CHANGE_ANONYMOUS_USER' ? event.userId : '',
      userId: '',
    })),
    updateUserId: assign(({event}) => ({
      anonymousUserId: '',
      userId: event.type === 'AUTH_CHANGE_USER' ? event.userId : '',
    })),
  },
  actors: {
    signingInService: fromCallback<EventObject, {userId: string}>(() => undefined),
    signingOutService: fromPromise<void>(async () => undefined),
  },
  guards: {hasUser: ({context}) => context.userId !== ''},
  types: {context: {} as AuthContext, events: {} as AuthEvent},
}).createMachine({
  context: {anonymousUserId: '', userId: ''},
  id: 'authentication',
  initial: 'rehydrating',
  states: {
    rehydrating: {
      on: {
        AUTH_CHANGE_ANONYMOUS_USER: {actions: 'updateAnonymousUserId', target: 'signedOut'},
        AUTH_CHANGE_NO_USER: {actions: 'updateUserId', target: 'signedOut'},
        AUTH_CHANGE_USER: {actions: 'updateUserId', target: 'signingIn'},
      },
    },
    signedIn: {
      on: {
        AUTH_CHANGE_ANONYMOUS_USER: 'signingOut',
        AUTH_CHANGE_NO_USER: 'signingOut',
        SIGN_OUT_BEGIN: 'signingOut',
      },
    },
    signedOut: {
      on: {
        AUTH_CHANGE_ANONYMOUS_USER: {actions: 'updateAnonymousUserId'},
        AUTH_CHANGE_USER: {actions: 'updateUserId', target: 'signingIn'},
        SIGN_OUT_BEGIN: 'signingOut',
      },
    },
    signingIn: {
      // Session setup is synchronous. Screens never see this state, so the user can go on
      // undisturbed.
      invoke: {
        id: 'invokeSigningIn',
        input: ({context}) => ({userId: context.userId}),
        onError: 'signingOut',
        src: 'signingInService',
      },
      on: {SESSION_READY: 'signedIn'},
    },
    signingOut: {
      invoke: {
        id: 'invokeSigningOut',
        onDone: {actions: 'clearUsers', target: 'signedOut'},
        onError: [{guard: 'hasUser', target: 'signedIn'}, {target: 'signedOut'}],
        src: 'signingOutService',
      },
    },
  },
})
