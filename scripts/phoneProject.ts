/**
 * Declares in the phone projects what the app is and what it uses of the phone.
 * Runs by itself before each `npx cap sync`, the one of `npx cap add` included, and may run as often as one likes.
 */
import { existsSync, readFileSync, writeFileSync } from 'node:fs'

const { version, versionCode, description } = JSON.parse(readFileSync('package.json', 'utf8'))

/** The build's target in vite.config.ts says why. */
const oldestIos = '15.5'

const whereabouts = '用于查看同城内容和附近的地点'

const iosTexts = {
  NSCameraUsageDescription: '用于扫码、拍摄照片和视频',
  NSMicrophoneUsageDescription: '用于拍摄视频时录制声音',
  NSLocationWhenInUseUsageDescription: whereabouts,
  // Never shown, but the shop refuses an app that could ask and doesn't say why.
  NSLocationAlwaysAndWhenInUseUsageDescription: whereabouts,
  NSPhotoLibraryAddUsageDescription: '用于把图片和视频保存到相册',
  // The menus that the system shows inside the app speak its language.
  CFBundleDevelopmentRegion: 'zh_CN',
  UIUserInterfaceStyle: 'Light',
}

const androidDeclarations = [
  '<uses-permission android:name="android.permission.CAMERA" />',
  '<uses-permission android:name="android.permission.ACCESS_COARSE_LOCATION" />',
  '<uses-permission android:name="android.permission.ACCESS_FINE_LOCATION" />',
  // Newer systems let the app write its documents without asking.
  '<uses-permission android:name="android.permission.READ_EXTERNAL_STORAGE" android:maxSdkVersion="32" />',
  '<uses-permission android:name="android.permission.WRITE_EXTERNAL_STORAGE" android:maxSdkVersion="29" />',
  '<uses-feature android:name="android.hardware.camera" android:required="false" />',
  '<uses-feature android:name="android.hardware.location.gps" android:required="false" />',
  '<queries><intent><action android:name="android.intent.action.TTS_SERVICE" /></intent></queries>',
]

type Change = (content: string) => string

const edit = (path: string, ...changes: Change[]) =>
  writeFileSync(
    path,
    changes.reduce((content, change) => change(content), readFileSync(path, 'utf8')),
  )

const replace =
  (place: RegExp, text: string): Change =>
  (content) => {
    if (!place.test(content)) throw new Error(`The shell's template has changed: ${place} is not there`)
    return content.replace(place, text)
  }

const addAfter =
  (place: string, text: string): Change =>
  (content) =>
    content.includes(text) ? content : replace(new RegExp(place), `$&${text}`)(content)

const addBefore =
  (place: string, text: string): Change =>
  (content) =>
    content.includes(text) ? content : replace(new RegExp(place), `${text}$&`)(content)

function declareOnAndroid() {
  const app = 'android/app'
  edit(
    `${app}/build.gradle`,
    replace(/versionCode .*/, `versionCode ${versionCode}`),
    replace(/versionName .*/, `versionName "${version}"`),
  )
  edit(
    `${app}/src/main/AndroidManifest.xml`,
    addAfter('<application', ' android:description="@string/app_description"'),
    // Android 10 alone keeps the public documents from apps that don't ask for this.
    addAfter('<application', ' android:requestLegacyExternalStorage="true"'),
    addAfter('<activity', ' android:windowSoftInputMode="adjustResize"'),
    ...androidDeclarations.map((line) => addBefore('</manifest>', `    ${line}\n`)),
  )
  writeFileSync(
    `${app}/src/main/res/values/app_description.xml`,
    `<resources><string name="app_description">${description}</string></resources>\n`,
  )
  // Otherwise Android 15 draws pages beneath the bar at the bottom too, whose height older web views don't tell.
  edit(
    `${app}/src/main/res/values/styles.xml`,
    addAfter(
      '<style name="AppTheme.NoActionBar" .*>',
      '\n        <item name="android:windowOptOutEdgeToEdgeEnforcement">true</item>',
    ),
  )
}

const withIosText =
  (key: string, text: string): Change =>
  (content) => {
    const others = content.replace(new RegExp(`\\s*<key>${key}</key>\\s*<string>[^<]*</string>`), '')
    return addBefore('</dict>\\s*</plist>', `\t<key>${key}</key>\n\t<string>${text}</string>\n`)(others)
  }

function declareOnIos() {
  const app = 'ios/App'
  edit(`${app}/Podfile`, replace(/platform :ios, .*/, `platform :ios, '${oldestIos}'`))
  edit(
    `${app}/App.xcodeproj/project.pbxproj`,
    replace(/(?<=IPHONEOS_DEPLOYMENT_TARGET = ).*(?=;)/g, oldestIos),
    replace(/(?<=MARKETING_VERSION = ).*(?=;)/g, version),
    replace(/(?<=CURRENT_PROJECT_VERSION = ).*(?=;)/g, String(versionCode)),
  )
  edit(`${app}/App/Info.plist`, ...Object.entries(iosTexts).map(([key, text]) => withIosText(key, text)))
}

if (existsSync('android')) declareOnAndroid()
if (existsSync('ios')) declareOnIos()
