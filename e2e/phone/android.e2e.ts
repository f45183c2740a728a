import {walkAndroidRoads, walkEverydayRoads} from './everydayRoads.ts'

walkEverydayRoads('android')
walkAndroidRoads()
