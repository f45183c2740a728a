import {createNativeStackNavigator} from '@react-navigation/native-stack'
import {useZorviConfig} from '@/config/ZorviConfigContext'
import {HiddenWhenCovered} from '../stacks/HiddenWhenCovered'
import {StackScreenOptions} from '../stacks/stackScreenOptions'
import {GalleryList} from './GalleryList'
import type {GalleryParams} from './galleryParams'
import {GalleryPiece} from './GalleryPiece'

const Stack = createNativeStackNavigator<GalleryParams>()

/** Shows every component in all its states, for developers and designers. */
export function GalleryScreens() {
  return (
    <Stack.Navigator
      initialRouteName="GalleryList"
      screenLayout={({children}) => <HiddenWhenCovered>{children}</HiddenWhenCovered>}
      screenOptions={StackScreenOptions(useZorviConfig())}
    >
      <Stack.Screen component={GalleryList} name="GalleryList" />
      <Stack.Screen component={GalleryPiece} name="GalleryPiece" />
    </Stack.Navigator>
  )
}
