import {type ScreenTable} from '@/model/navigation/screenTable'
import {IntroductionScreen} from './screens/IntroductionScreen'
import {LoginScreen} from './screens/LoginScreen'
import {ResetAppScreen} from './screens/ResetAppScreen'
import {TestScreen} from './screens/TestScreen'

type LoginParams = {
  email?: string
  mode?: 'login' | 'registration'
  /** The path to open after signing in. */
  redirect?: string
}

declare global {
  namespace ReactNavigation {
    interface RootParamList {
      IntroductionScreen: undefined
      LoginScreen: LoginParams | undefined
      ResetAppScreen: undefined
      TestScreen: undefined
    }
  }
}

export const authScreens = {
  IntroductionScreen: {component: () => IntroductionScreen, stacks: ['SignedOutStack']},
  LoginScreen: {component: () => LoginScreen, stacks: ['SignedOutStack']},
  ResetAppScreen: {component: () => ResetAppScreen, stacks: []},
  TestScreen: {component: () => TestScreen, stacks: ['SignedOutStack']},
} satisfies ScreenTable
