const {readFileSync, writeFileSync} = require('node:fs')
const {join} = require('node:path')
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
  if (!contents.includes(from)) throw new Error(`The native project no longer holds ${from}`)
  return contents.replace(from, to)
}

const windowLine = '  var window: UIWindow?\n'
const rootComponent = `${windowLine}\n  var reactNativeFactoryModuleName: String { "Zorvi" }\n`

// Firebase's own plugin looks for the place where the app delegate used to start the script, which
// the scene delegate does now. Remove once it finds its way.
const delegateLine = '    let delegate = ReactNativeDelegate()\n'
const firebase = `    RNFBAppCheckModule.sharedInstance()\n    FirebaseApp.configure()\n${delegateLine}`

// Android is told the same by "allowBackup".
const startLine = '  ) -> Bool {\n'
const withoutBackup = `${startLine}    // A backup would carry people's chats to wherever the owner keeps it.
    if var storage = FileManager.default.urls(for: .documentDirectory, in: .userDomainMask).first?
      .appendingPathComponent("mmkv", isDirectory: true) {
      var values = URLResourceValues()
      values.isExcludedFromBackup = true
      try? FileManager.default.createDirectory(at: storage, withIntermediateDirectories: true)
      try? storage.setResourceValues(values)
    }
`

const sceneLine = 'class SceneDelegate: ExpoAppSceneDelegate {\n'
const ownWindow = `${sceneLine}  /// What opened this window: React Native goes on naming the link that started the script.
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
    // React Native asks for light or dark before there is a window that knows.
    if let windowScene = scene as? UIWindowScene {
      UITraitCollection.current = windowScene.traitCollection
    }
    super.scene(scene, willConnectTo: session, options: connectionOptions)
  }

  /// Every start begins in the background, and draws nothing until the app is in front.
  override var initialProperties: [AnyHashable: Any]? {
    ["isHeadless": UIApplication.shared.applicationState == .background, "link": link]
  }

`

const usualLibrary = '    implementation("com.facebook.react:react-android")\n'
const materialLibrary = `${usualLibrary}    implementation("com.google.android.material:material:1.13.0")\n`

const createLine = '    super.onCreate(null)\n'
const withoutOldReason = `    // Android closes apps that rest, and starts them again with what once opened them: a link stands in
    // the intent's data, a notification in its extras.
    if (savedInstanceState != null ||
      intent.flags and Intent.FLAG_ACTIVITY_LAUNCHED_FROM_HISTORY != 0) {
      intent.data = null
      intent.replaceExtras(Bundle())
    }
${createLine}`

const classLine = 'class MainActivity : ReactActivity() {\n'
const withNewLink = `${classLine}  /** A link may come before the script is there to hear of it, which then asks for the intent. */
  override fun onNewIntent(intent: Intent) {
    super.onNewIntent(intent)
    setIntent(intent)
  }

`
const bundleImport = 'import android.os.Bundle\n'
const intentImport = `import android.content.Intent\n${bundleImport}`

/** The native shells start the root component by its name, and Firebase before it. */
const withRootComponent = config => {
  const withAndroid = withMainActivity(config, mod => {
    mod.modResults.contents = [
      ['"main"', '"Zorvi"'],
      [bundleImport, intentImport],
      [classLine, withNewLink],
      [createLine, withoutOldReason],
    ].reduce((contents, [from, to]) => replaceOnce(contents, from, to), mod.modResults.contents)
    return mod
  })
  return withAppDelegate(withAndroid, mod => {
    const named = replaceOnce(mod.modResults.contents, windowLine, rootComponent)
    const configured = replaceOnce(named, delegateLine, firebase)
    const kept = replaceOnce(configured, startLine, withoutBackup)
    mod.modResults.contents = kept.includes('import FirebaseCore')
      ? kept
      : kept.replace('import React\n', 'import FirebaseCore\nimport React\n')
    return mod
  })
}

/** Expo has no door of its own to the scene delegate. */
const withOwnWindow = config =>
  withDangerousMod(config, [
    'ios',
    mod => {
      const file = join(
        IOSConfig.Paths.getSourceRoot(mod.modRequest.projectRoot),
        'SceneDelegate.swift',
      )
      const text = replaceOnce(readFileSync(file, 'utf8'), sceneLine, ownWindow)
      writeFileSync(
        file,
        replaceOnce(text, 'internal import Expo\n', 'internal import Expo\nimport UIKit\n'),
      )
      return mod
    },
  ])

/**
 * Android's card form ends the app under any theme that lacks Material's attributes. The bridge adds
 * them and leaves all other controls as they are.
 */
const withMaterialTheme = config => {
  const withLibrary = withAppBuildGradle(config, mod => {
    mod.modResults.contents = replaceOnce(mod.modResults.contents, usualLibrary, materialLibrary)
    return mod
  })
  return withAndroidStyles(withLibrary, mod => {
    const theme = mod.modResults.resources.style?.find(({$}) => $.name === 'AppTheme')
    if (!theme) throw new Error('The native project no longer holds AppTheme')
    theme.$.parent = 'Theme.MaterialComponents.DayNight.NoActionBar.Bridge'
    return mod
  })
}

const projectPluginLine = 'apply plugin: "expo-root-project"\n'
const sameSdk = `${projectPluginLine}
// Some libraries name an older system than what they bring along asks for. This is the last moment to
// correct them.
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
 * Changes of the phone that the open screens follow by themselves. Any other takes the screens away and
 * draws them anew. Letters keep their old size after a change of the display's: that one isn't among them.
 */
const followed = ['colorMode', 'fontScale', 'navigation']

const withFollowedChanges = config =>
  withAndroidManifest(config, mod => {
    const {$: activity} = AndroidConfig.Manifest.getMainActivityOrThrow(mod.modResults)
    const usual = (activity['android:configChanges'] ?? '').split('|')
    activity['android:configChanges'] = [...new Set([...usual, ...followed])].join('|')
    return mod
  })

module.exports = config =>
  [withRootComponent, withOwnWindow, withMaterialTheme, withSameSdk, withFollowedChanges].reduce(
    (changed, change) => change(changed),
    config,
  )
