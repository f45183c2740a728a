import {registerAndroidTests, registerPhoneTests} from './phoneTests.ts'

registerPhoneTests('android')
registerAndroidTests()
