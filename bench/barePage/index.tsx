import {createDrawerNavigator} from '@react-navigation/drawer'
import {createBottomTabNavigator} from '@react-navigation/bottom-tabs'
import {NavigationContainer} from '@react-navigation/native'
import {createNativeStackNavigator} from '@react-navigation/native-stack'
import {configureStore, createSlice} from '@reduxjs/toolkit'
import {QueryClient, QueryClientProvider} from '@tanstack/react-query'
import {initializeApp} from 'firebase/app'
import {
  browserLocalPersistence,
  connectAuthEmulator,
  initializeAuth,
  onAuthStateChanged,
} from 'firebase/auth'
import {createInstance} from 'i18next'
import Users from 'lucide-react-native/icons/users'
import {useEffect, useState} from 'react'
import {initReactI18next, useTranslation} from 'react-i18next'
import {AppRegistry, type RootTag, Text, View} from 'react-native'
import {GestureHandlerRootView} from 'react-native-gesture-handler'
import {PaperProvider} from 'react-native-paper'
import {SafeAreaProvider} from 'react-native-safe-area-context'
import {Provider, useSelector} from 'react-redux'

/**
 * What a member's first screen costs before a line of ours runs: the libraries that the app draws
 * it with, set up as simply as their manuals do, and around one text the same frame of drawer, tabs
 * and stack. It knows who is signed in before it draws, as no screen of a member can do without.
 * It stores nothing, listens to nothing and has no look of its own.
 */
const engine = createInstance()
const resources = {en: {translation: {hello: 'Hello'}}}
void engine.use(initReactI18next).init({initAsync: false, lng: 'en', resources})

const user = createSlice({
  initialState: {id: ''},
  name: 'user',
  reducers: {signedIn: (_, {payload}: {payload: string}) => ({id: payload})},
})
const store = configureStore({reducer: {user: user.reducer}})
const queryClient = new QueryClient()

const auth = initializeAuth(initializeApp({apiKey: 'local', projectId: 'local'}), {
  persistence: browserLocalPersistence,
})
const {emulatorPortOffset} = Reflect.get(globalThis, 'launchArguments')
connectAuthEmulator(auth, `http://localhost:${9099 + emulatorPortOffset}`, {disableWarnings: true})

const Drawer = createDrawerNavigator()
const Tabs = createBottomTabNavigator()
const Stack = createNativeStackNavigator()

function Hello() {
  const {t} = useTranslation()
  const id = useSelector((state: ReturnType<typeof store.getState>) => state.user.id)
  return (
    <View>
      <Text>{`${t('hello')} ${id}`}</Text>
    </View>
  )
}

const HomeStack = () => (
  <Stack.Navigator>
    <Stack.Screen component={Hello} name="Hello" />
  </Stack.Navigator>
)

const icon = ({color}: {color: string}) => <Users color={color} />

const HomeTabs = () => (
  <Tabs.Navigator screenOptions={{headerShown: false, tabBarIcon: icon}}>
    {['Topics', 'Events', 'Chats', 'Members'].map(name => (
      <Tabs.Screen component={HomeStack} key={name} name={name} />
    ))}
  </Tabs.Navigator>
)

function BarePage() {
  const [isReady, setIsReady] = useState(false)
  useEffect(
    () =>
      onAuthStateChanged(auth, person => {
        store.dispatch(user.actions.signedIn(person?.uid ?? ''))
        setIsReady(true)
      }),
    [],
  )
  return (
    <QueryClientProvider client={queryClient}>
      <GestureHandlerRootView style={{flex: 1}}>
        <Provider store={store}>
          <SafeAreaProvider>
            <PaperProvider>
              {isReady && (
                <NavigationContainer>
                  <Drawer.Navigator screenOptions={{headerShown: false}}>
                    <Drawer.Screen component={HomeTabs} name="Home" />
                  </Drawer.Navigator>
                </NavigationContainer>
              )}
            </PaperProvider>
          </SafeAreaProvider>
        </Provider>
      </GestureHandlerRootView>
    </QueryClientProvider>
  )
}

AppRegistry.registerComponent('BarePage', () => BarePage)
const rootTag: unknown = document.getElementById('root')
AppRegistry.runApplication('BarePage', {initialProps: {}, rootTag: rootTag as RootTag})
