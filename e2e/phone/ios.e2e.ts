import {registerPhoneTests} from './phoneTests.ts'

registerPhoneTests('ios')
