const {mkdirSync, readFileSync, writeFileSync} = require('node:fs')
const {dirname, join} = require('node:path')
const {
  AndroidConfig,
  IOSConfig,
  withAndroidManifest,
  withAndroidStyles,
  withAppBuildGradle,
  withAppDelegate,
  withDangerousMod,
  withMainActivity,
  withProjectBuildGradle,
} = require('expo/config-plugins')

const replaceOnce = (contents, from, to) => {
  if (contents.includes(to)) return contents
  if (!contents.includes(from)) throw new Error(`The native project doesn't contain ${from}`)
  return contents.replace(from, to)
}

const windowLine = '  var window: UIWindow?\n'
const rootComponent = `${windowLine}\n  var reactNativeFactoryModuleName: String { "Zorvi" }\n`

// The Firebase plugin expects React Native to start in the app delegate, but the scene delegate starts it.
// Remove when the plugin supports that.
const delegateLine = '    let delegate = ReactNativeDelegate()\n'
const firebase = `    RNFBAppCheckModule.sharedInstance()\n    FirebaseApp.configure()\n${delegateLine}`

// On Android, `allowBackup` does the same.
const startLine = '  ) -> Bool {\n'
const withoutBackup = `${startLine}    // Excludes stored chats from iCloud backups.
    if var storage = FileManager.default.urls(for: .documentDirectory, in: .userDomainMask).first?
      .appendingPathComponent("mmkv", isDirectory: true) {
      var values = URLResourceValues()
      values.isExcludedFromBackup = true
      try? FileManager.default.createDirectory(at: storage, withIntermediateDirectories: true)
      try? storage.setResourceValues(values)
    }
`

const providerImport = 'import ReactAppDependencyProvider\n'
const factoryLine = '    reactNativeFactory = factory\n'
const withTextPresses = `${factoryLine}
    // VoiceOver presses a text at its start. React Native stores that point when the text is first read, so after
    // scrolling, the press would reach something else (RCTParagraphComponentAccessibilityProvider.mm). Links within
    // a text have a frame of their own, and are pressed in their centre.
    if let text = NSClassFromString("RCTAccessibilityElement") {
      let point: @convention(block) (UIAccessibilityElement) -> CGPoint = { element in
        let frame = element.accessibilityFrame
        // React Native calculates the frame of a whole text in the same way (RCTAccessibilityElement.mm).
        if let view = element.accessibilityContainer as? UIView,
          frame == UIAccessibility.convertToScreenCoordinates(view.bounds, in: view) {
          return CGPoint(x: frame.minX + 1, y: frame.minY + 1)
        }
        return CGPoint(x: frame.midX, y: frame.midY)
      }
      class_addMethod(
        text,
        NSSelectorFromString("accessibilityActivationPoint"),
        imp_implementationWithBlock(point),
        "{CGPoint=dd}@:"
      )
    }
`

const sceneLine = 'class SceneDelegate: ExpoAppSceneDelegate {\n'
const withWindowLink = `${sceneLine}  /// The link that opened this window. React Native only knows the one that started the script.
  private var link = ""

  override func scene(
    _ scene: UIScene,
    willConnectTo session: UISceneSession,
    options connectionOptions: UIScene.ConnectionOptions
  ) {
    let page = connectionOptions.userActivities.first {
      $0.activityType == NSUserActivityTypeBrowsingWeb
    }
    link = (connectionOptions.urlContexts.first?.url ?? page?.webpageURL)?.absoluteString ?? ""
    // React Native reads the colour scheme before the window exists.
    if let windowScene = scene as? UIWindowScene {
      UITraitCollection.current = windowScene.traitCollection
    }
    super.scene(scene, willConnectTo: session, options: connectionOptions)
  }

  /// The app always starts in the background, and renders nothing until it is active.
  override var initialProperties: [AnyHashable: Any]? {
    ["isHeadless": UIApplication.shared.applicationState == .background, "link": link]
  }

`

const reactAndroidLine = '    implementation("com.facebook.react:react-android")\n'
const withMaterialLibrary = `${reactAndroidLine}    implementation("com.google.android.material:material:1.13.0")\n`

const createLine = '    super.onCreate(null)\n'
const withoutOldIntent = `    // When Android restarts an app that it closed in the background, it repeats the original intent. Removes
    // the link from its data and the notification from its extras, which would open again.
    if (savedInstanceState != null ||
      intent.flags and Intent.FLAG_ACTIVITY_LAUNCHED_FROM_HISTORY != 0) {
      intent.data = null
      intent.replaceExtras(Bundle())
    }
${createLine}`

const classLine = 'class MainActivity : ReactActivity() {\n'
const withNewLink = `${classLine}  /** Stores a link that arrives before JavaScript can listen for it; React Native reads it from the intent. */
  override fun onNewIntent(intent: Intent) {
    super.onNewIntent(intent)
    setIntent(intent)
  }

`

const backLine = '  override fun invokeDefaultOnBackPressed() {\n'
const withOpenScreens = `${backLine}      // Android S only does this itself for the activity that the icon opens.
      if (moveTaskToBack(false)) return
`

const bundleImport = 'import android.os.Bundle\n'
const intentImport = `import android.content.Intent\n${bundleImport}`

/** Renames the root component in the native projects, and starts Firebase before React Native. */
const withRootComponent = config => {
  const withAndroid = withMainActivity(config, mod => {
    mod.modResults.contents = [
      ['"main"', '"Zorvi"'],
      [bundleImport, intentImport],
      [classLine, withNewLink],
      [createLine, withoutOldIntent],
      [backLine, withOpenScreens],
    ].reduce((contents, [from, to]) => replaceOnce(contents, from, to), mod.modResults.contents)
    return mod
  })
  return withAppDelegate(withAndroid, mod => {
    const named = replaceOnce(mod.modResults.contents, windowLine, rootComponent)
    const configured = replaceOnce(named, delegateLine, firebase)
    const withoutBackups = replaceOnce(configured, startLine, withoutBackup)
    const pressable = replaceOnce(withoutBackups, factoryLine, withTextPresses)
    const withUIKit = replaceOnce(pressable, providerImport, `${providerImport}import UIKit\n`)
    mod.modResults.contents = withUIKit.includes('import FirebaseCore')
      ? withUIKit
      : withUIKit.replace('import React\n', 'import FirebaseCore\nimport React\n')
    return mod
  })
}

/** Expo has no config plugin for the scene delegate. */
const withSceneDelegate = config =>
  withDangerousMod(config, [
    'ios',
    mod => {
      const file = join(
        IOSConfig.Paths.getSourceRoot(mod.modRequest.projectRoot),
        'SceneDelegate.swift',
      )
      const text = replaceOnce(readFileSync(file, 'utf8'), sceneLine, withWindowLink)
      writeFileSync(
        file,
        replaceOnce(text, 'internal import Expo\n', 'internal import Expo\nimport UIKit\n'),
      )
      return mod
    },
  ])

/**
 * Stripe's card form crashes on Android if the theme lacks Material attributes. The "Bridge" theme adds them
 * without changing other controls.
 */
const withMaterialTheme = config => {
  const withLibrary = withAppBuildGradle(config, mod => {
    mod.modResults.contents = replaceOnce(
      mod.modResults.contents,
      reactAndroidLine,
      withMaterialLibrary,
    )
    return mod
  })
  return withAndroidStyles(withLibrary, mod => {
    const theme = mod.modResults.resources.style?.find(({$}) => $.name === 'AppTheme')
    if (!theme) throw new Error("The native project doesn't contain AppTheme")
    theme.$.parent = 'Theme.MaterialComponents.DayNight.NoActionBar.Bridge'
    return mod
  })
}

const projectPluginLine = 'apply plugin: "expo-root-project"\n'
const sameSdk = `${projectPluginLine}
// Some libraries have a lower compileSdk than their dependencies require. finalizeDsl is the last chance to
// change it.
subprojects { library ->
  library.pluginManager.withPlugin('com.android.library') {
    library.androidComponents.finalizeDsl { it.compileSdk = rootProject.ext.compileSdkVersion }
  }
}
`

const withSameSdk = config =>
  withProjectBuildGradle(config, mod => {
    mod.modResults.contents = replaceOnce(mod.modResults.contents, projectPluginLine, sameSdk)
    return mod
  })

/**
 * Configuration changes that React Native handles itself. Without this, Android recreates the activity, which
 * resets the open screens. `density` isn't included, because text would keep its old size.
 */
const handledChanges = ['colorMode', 'fontScale', 'navigation']

const withHandledConfigChanges = config =>
  withAndroidManifest(config, mod => {
    const {$: activity} = AndroidConfig.Manifest.getMainActivityOrThrow(mod.modResults)
    const usual = (activity['android:configChanges'] ?? '').split('|')
    activity['android:configChanges'] = [...new Set([...usual, ...handledChanges])].join('|')
    return mod
  })

const transferRules = `<data-extraction-rules>
  <device-transfer>
    <exclude domain="database" />
    <exclude domain="external" />
    <exclude domain="file" />
    <exclude domain="root" />
    <exclude domain="sharedpref" />
  </device-transfer>
</data-extraction-rules>
`

/**
 * Android copies the app's data to a user's new phone, even without `allowBackup`. Firebase Auth can't decrypt its
 * part, because the key remains on the old phone. Nor do all versions store the next sign-in then, so that users
 * have to sign in at every start (firebase-android-sdk issues 7651 and 8392).
 */
const withoutDeviceTransfer = config => {
  const withRules = withDangerousMod(config, [
    'android',
    mod => {
      const {platformProjectRoot} = mod.modRequest
      const file = join(platformProjectRoot, 'app/src/main/res/xml/device_transfer.xml')
      mkdirSync(dirname(file), {recursive: true})
      writeFileSync(file, transferRules)
      return mod
    },
  ])
  return withAndroidManifest(withRules, mod => {
    const {$: application} = AndroidConfig.Manifest.getMainApplicationOrThrow(mod.modResults)
    application['android:dataExtractionRules'] = '@xml/device_transfer'
    return mod
  })
}

const launcherActivity = `
/** The app's icon opens this activity. If the app is already open, it stays as the user left it. */
class LauncherActivity : android.app.Activity() {
  override fun onCreate(savedInstanceState: Bundle?) {
    super.onCreate(savedInstanceState)
    if (isTaskRoot) startActivity(Intent(this, MainActivity::class.java))
    finish()
  }
}
`

/**
 * When Android opens MainActivity, it closes everything above it, such as the bank's page, Apple's sign-in page and
 * the camera. Users leave these for a moment, to approve a payment or to look up a code, and return by the app's
 * icon. So the icon opens another activity.
 */
const withLauncherActivity = config => {
  const withClass = withMainActivity(config, mod => {
    if (!mod.modResults.contents.includes(launcherActivity)) {
      mod.modResults.contents += launcherActivity
    }
    return mod
  })
  return withAndroidManifest(withClass, mod => {
    const {getMainActivityOrThrow, getMainApplicationOrThrow, getRunnableActivity} =
      AndroidConfig.Manifest
    const activity = getMainActivityOrThrow(mod.modResults)
    if (getRunnableActivity(mod.modResults) !== activity) return mod
    const start = activity['intent-filter'].find(
      ({action}) => action[0].$['android:name'] === 'android.intent.action.MAIN',
    )
    getMainApplicationOrThrow(mod.modResults).activity.push({
      $: {
        'android:name': '.LauncherActivity',
        'android:exported': 'true',
        // Its splash screen stays until MainActivity is ready.
        'android:theme': activity.$['android:theme'],
      },
      'intent-filter': [{...start}],
    })
    // Pressed notifications open the activity with this category, and only without one the icon's.
    start.category = [{$: {'android:name': 'android.intent.category.INFO'}}]
    return mod
  })
}

module.exports = config =>
  [
    withRootComponent,
    withLauncherActivity,
    withSceneDelegate,
    withMaterialTheme,
    withSameSdk,
    withHandledConfigChanges,
    withoutDeviceTransfer,
  ].reduce((changed, change) => change(changed), config)
