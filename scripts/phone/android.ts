/*
 * Rewrites an Android project in place with the app's version, permissions, description, splash
 * screen and icons. `declareOnAndroid` reads each existing file once, passes its text through the
 * changes in their order and writes it back, while small resource files are written whole. The
 * changes replace their own earlier output or recognise it, so runs can be repeated. A place that
 * `replace` can't find throws, which leaves the files before it already changed.
 */
import { writeFileSync } from 'node:fs'
import { description, version, versionCode } from '../../package.json'
import { addAfter, edit, replace } from './edit.ts'

const application = {
  description: '@string/app_description',
  // Android 10 alone keeps the public documents from apps that don't ask for this.
  requestLegacyExternalStorage: 'true',
  // A backup would put logins into the user's cloud.
  allowBackup: 'false',
}

const activity = {
  windowSoftInputMode: 'adjustResize',
  screenOrientation: 'portrait',
}

/**
 * Takes the whole space between the end of the application element and the end of the manifest.
 * Whatever stood there is dropped at each run, so a further permission belongs in this text, not
 * in the project's manifest.
 */
const declarations = `

    <uses-permission android:name="android.permission.INTERNET" />
    <uses-permission android:name="android.permission.CAMERA" />
    <uses-permission android:name="android.permission.ACCESS_COARSE_LOCATION" />
    <uses-permission android:name="android.permission.ACCESS_FINE_LOCATION" />
    <!-- Newer systems let the app read its documents without asking. -->
    <uses-permission android:name="android.permission.READ_EXTERNAL_STORAGE" android:maxSdkVersion="32" />
    <uses-feature android:name="android.hardware.camera" android:required="false" />
    <uses-feature android:name="android.hardware.location.gps" android:required="false" />

    <!-- From Android 11 on, the shell finds no camera that isn't named here, and opens the list of files instead. -->
    <queries>
        <intent><action android:name="android.media.action.IMAGE_CAPTURE" /></intent>
        <intent><action android:name="android.media.action.VIDEO_CAPTURE" /></intent>
    </queries>
`

const adaptiveIcon = `<?xml version="1.0" encoding="utf-8"?>
<adaptive-icon xmlns:android="http://schemas.android.com/apk/res/android">
    <background android:drawable="@mipmap/ic_launcher_background" />
    <foreground android:drawable="@mipmap/ic_launcher_foreground" />
</adaptive-icon>
`

/**
 * The background has the colour that capacitor.config.ts gives its splash screen, so one passes
 * into the other without a flash.
 */
const splash = `
        <item name="windowSplashScreenBackground">#dbe9ff</item>
        <item name="windowSplashScreenAnimatedIcon">@drawable/splash</item>
    `

/**
 * Changes the first opening tag of the element. XML allows an attribute only once in a tag, so
 * each old value is cut out before the new one is set right behind the element's name:
 * allowBackup="true" gives way to allowBackup="false", and attributes not named here stay. The
 * whitespace demanded after the name keeps "activity" from matching "activity-alias".
 */
const withAttributes = (element: string, attributes: Record<string, string>) =>
  replace(new RegExp(`<${element}\\s[^>]*>`), (tag) =>
    Object.entries(attributes).reduce(
      (changed, [name, value]) =>
        changed
          .replace(new RegExp(`\\s+android:${name}="[^"]*"`), '')
          .replace(`<${element}`, `$& android:${name}="${value}"`),
      tag,
    ),
  )

export function declareOnAndroid(folder: string) {
  const resources = `${folder}/app/src/main/res`
  edit(
    `${folder}/app/build.gradle`,
    replace(/versionCode .*/, `versionCode ${versionCode}`),
    replace(/versionName .*/, `versionName "${version}"`),
  )
  edit(
    `${folder}/app/src/main/AndroidManifest.xml`,
    withAttributes('application', application),
    withAttributes('activity', activity),
    replace(/(?<=<\/application>)[^]*(?=<\/manifest>)/, declarations),
  )
  // The manifest's description attribute refers to this string by its name, so the two must change
  // together.
  writeFileSync(
    `${resources}/values/app_description.xml`,
    `<resources><string name="app_description">${description}</string></resources>\n`,
  )
  edit(
    `${resources}/values/styles.xml`,
    // Otherwise Android 15 draws pages beneath the bar at the bottom too, whose height older web views don't tell.
    addAfter(
      '<style name="AppTheme.NoActionBar" .*>',
      '\n        <item name="android:windowOptOutEdgeToEdgeEnforcement">true</item>',
    ),
    replace(/(?<=<style name="AppTheme.NoActionBarLaunch" .*>)[^]*?(?=<\/style>)/, splash),
  )
  // The square and the round icon are built from the same two layers.
  for (const icon of ['ic_launcher', 'ic_launcher_round'])
    writeFileSync(`${resources}/mipmap-anydpi-v26/${icon}.xml`, adaptiveIcon)
}
