import {NavigationContainer} from '@react-navigation/native'
import {StyleSheet} from 'react-native'
import {GestureHandlerRootView} from 'react-native-gesture-handler'
import {withStore, WithOverlays} from '@/features/gallery/addAllDecorators'
import {KeyboardProvider} from '@/ui/keyboard/KeyboardProvider'
import {ContentDimensionsProvider} from '@/ui/layout/ContentDimensions'
import {GalleryScreens} from './GalleryScreens'

const WithStore = withStore()

/** Runs the gallery without the app, inside the providers that the app would provide. */
export function GalleryRoot() {
  return (
    <GestureHandlerRootView style={styles.fill}>
      <ContentDimensionsProvider>
        <KeyboardProvider>
          <NavigationContainer>
            <WithStore>
              <WithOverlays>
                <GalleryScreens />
              </WithOverlays>
            </WithStore>
          </NavigationContainer>
        </KeyboardProvider>
      </ContentDimensionsProvider>
    </GestureHandlerRootView>
  )
}

const styles = StyleSheet.create({fill: {flex: 1}})
