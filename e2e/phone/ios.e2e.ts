import {registerIosTests, registerPhoneTests} from './phoneTests.ts'

registerPhoneTests('ios')
registerIosTests()
